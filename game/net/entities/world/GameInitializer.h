#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"

// Sets up a level that was loaded without players: without a network it creates the only player, and on a server a free
// camera. The players of a network match are created with their entities.
class GameInitializer final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	engine::Task CreatePlayer();
	engine::Task CreateServerFreeCamera();

	engine::Template m_DefaultPlayer;
	engine::Template m_ServerFreeCamera;
};
