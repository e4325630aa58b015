#pragma once

#include "engine/core/Trackable.h"

#include <optional>

class HumanGameData;
class HumanStatus;

// What heavy armour does to whoever wears it, player or bot: a large shield, and slow legs. Ends with this object.
class HeavyArmorBuff
{
public:
	// None without a status.
	HeavyArmorBuff(HumanStatus* inStatus, HumanGameData* inData, float inShield);
	~HeavyArmorBuff();
	HeavyArmorBuff(const HeavyArmorBuff&) = delete;
	HeavyArmorBuff& operator=(const HeavyArmorBuff&) = delete;

	// The largest shield that any heavy unit here has had; 0 before there was one.
	static int MaximumSP() { return s_MaximumSP; }
	static void NoteShield(float inShield);

private:
	struct Shield
	{
		float Actual;
		float Maximum;
	};

	engine::Ref<HumanStatus> m_Status;
	engine::Ref<HumanGameData> m_Data;
	std::optional<Shield> m_Shield; // as it was; the server's alone

	static inline int s_MaximumSP = 0;
};
