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
		// No task would run on it. A bot that returns to life is off for a frame, and would go on without its entity.
		Holder().Destroy();
		return;
	}
	StartTask(Remove());
}

engine::Task CharacterDestroyer::Remove()
{
	// Out of every trigger first, so that whoever waits in one hears that the body left.
	Holder().SetPosition({0.0f, 1000.0f, 0.0f});
	co_await engine::NextFrame();
	Holder().Destroy();
}
