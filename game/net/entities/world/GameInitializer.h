#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"

// Starts a level that no match starts: without a network it makes the one player, and a server gets a camera to fly
// about with. The players of a match come with their entities.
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
