#include "game/match/GameManager.h"

#include "engine/core/ComponentType.h"

namespace
{

const engine::Registration<GameManager> REGISTRATION("GameManager");

} // namespace
