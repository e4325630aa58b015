#include "game/match/GameModeAIManager.h"

#include "engine/core/ComponentType.h"

namespace
{

const engine::Registration<GameModeAIManager> REGISTRATION("GameModeAIManager");

} // namespace
