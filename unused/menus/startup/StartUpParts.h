#pragma once

#include "engine/core/Component.h"
#include "game/menus/startup/LevelLoaderData.h"

#include <vector>

// Small components that run when scenes of the menu start.

// Loads additional scenes together with its own. Does nothing on a server.
class SceneLoaderManager final : public engine::Component
{
public:
	void HandleCreated() override;
	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<LevelLoaderData::Levels> m_LevelsToLoad;
};

// Asks a new player for a name when its scene starts.
class NewPlayerHandler final : public engine::Component
{
public:
	static bool IsNewPlayer() { return s_IsNewPlayer; }
	static void SetIsNewPlayer(bool inIsNew) { s_IsNewPlayer = inIsNew; }

	void HandleStarted() override;

private:
	static inline bool s_IsNewPlayer = false;
};

// Placeholder: no menu starts a match automatically.
class AutomaticGameStarter final : public engine::Component
{
public:
	void HandleStarted() override;
};
