#pragma once

#include "engine/core/Trackable.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

namespace engine
{
class NetEntity;
}

struct ClientHolder;

// On the server: sees to it that no client throws knives faster than a hand can.
class ThrowingKnifeManager final : public Singletons::ComponentSingleton<ThrowingKnifeManager>
{
public:
	// The thrower is a client's player. A refused throw does not lengthen the wait.
	bool CanThrow(const engine::NetEntity* inThrower);

	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	struct KnifeHolder
	{
		engine::Ref<ClientHolder> m_ClientHolder;
		double m_Timestamp = 0.0; // game time of the next throw
	};

	void OnClientJoined(ClientHolder& inClient);
	void OnClientLeaved(ClientHolder& inClient);

	std::vector<KnifeHolder> m_KnifeHolders;
};
