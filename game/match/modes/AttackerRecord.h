#pragma once

#include "engine/core/Event.h"

#include <vector>

class BasicBrain;
class HumanStatus;
struct HitInfo;

// On the server: who has damaged the character of a player or a bot since its last respawn. They get assists.
struct AttackerRecord : engine::Trackable
{
	using Brains = std::vector<engine::Ref<BasicBrain>>;

	Brains m_AttackersBrains;

	// Watches the character as long as this record exists. inOnDied receives the fatal hit, which can be nullptr.
	void Watch(HumanStatus& inStatus, engine::Callback<void(const HitInfo*)> inOnDied);

private:
	void AddAttacker(const HitInfo* inHit);
	void RemoveInvalidBrains();
};
