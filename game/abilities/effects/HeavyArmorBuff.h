#pragma once

#include "engine/core/Trackable.h"

#include <optional>

class HumanGameData;
class HumanStatus;

// Buff (status effect) of heavy armour, for players and bots: a large shield, and slower movement. Ends with this
// object.
class HeavyArmorBuff
{
public:
	// Without a status, there is no shield.
	HeavyArmorBuff(HumanStatus* inStatus, HumanGameData* inData, float inShield);
	~HeavyArmorBuff();
	HeavyArmorBuff(const HeavyArmorBuff&) = delete;
	HeavyArmorBuff& operator=(const HeavyArmorBuff&) = delete;

	// The largest shield that any heavy unit in this process has had; 0 before the first one.
	static int MaximumSP() { return s_MaximumSP; }
	static void UpdateMaximumShield(float inShield);

private:
	struct Shield
	{
		float Actual;
		float Maximum;
	};

	engine::Ref<HumanStatus> m_Status;
	engine::Ref<HumanGameData> m_Data;
	std::optional<Shield> m_Shield; // previous values; only with authority

	static inline int s_MaximumSP = 0;
};
