#pragma once

#include "engine/core/Trackable.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

namespace engine
{
class NetEntity;
}

// Server-side rate limit for throwing knives, against cheating clients.
class ThrowingKnifeManager final : public Singletons::ComponentSingleton<ThrowingKnifeManager>
{
public:
	// `inThrower` is a client's player. A refused throw doesn't extend the wait.
	bool CanThrow(const engine::NetEntity& inThrower);

private:
	struct KnifeHolder
	{
		engine::Ref<const engine::NetEntity> m_Thrower;
		double m_NextThrow = 0.0; // game time
	};

	std::vector<KnifeHolder> m_KnifeHolders; // players that have just thrown
};
