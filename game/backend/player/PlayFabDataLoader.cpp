#include "game/backend/player/PlayFabDataLoader.h"

#include "engine/core/ComponentType.h"

namespace
{

const engine::Registration<PlayFabDataLoader> PLAY_FAB_DATA_LOADER_REGISTRATION("PlayFabDataLoader");

} // namespace
