#pragma once

#include "engine/core/Trackable.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

namespace engine
{
class NetEntity;
}

// On the server: sees to it that no client throws knives faster than a hand can.
class ThrowingKnifeManager final : public Singletons::ComponentSingleton<ThrowingKnifeManager>
{
public:
	// The thrower is a client's player. A refused throw does not lengthen the wait.
	bool CanThrow(const engine::NetEntity& inThrower);

private:
	struct KnifeHolder
	{
		engine::Ref<const engine::NetEntity> m_Thrower;
		double m_NextThrow = 0.0; // game time
	};

	std::vector<KnifeHolder> m_KnifeHolders; // who has thrown a moment ago
};
