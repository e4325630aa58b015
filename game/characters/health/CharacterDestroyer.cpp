#include "game/characters/health/CharacterDestroyer.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<CharacterDestroyer> CHARACTER_DESTROYER_REGISTRATION("CharacterDestroyer");
} // namespace

void CharacterDestroyer::MoveUpAndDestroy()
{
	if (!IsRunning())
	{
		// An inactive component can't run tasks. A respawning bot is inactive for a frame, and would go on without its
		// entity.
		Holder().Destroy();
		return;
	}
	StartTask(Remove());
}

engine::Task CharacterDestroyer::Remove()
{
	// Moves the body out of all triggers first, so that they report that it has left.
	Holder().SetPosition({0.0f, 1000.0f, 0.0f});
	co_await engine::NextFrame();
	Holder().Destroy();
}
