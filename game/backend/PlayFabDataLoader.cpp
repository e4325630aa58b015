/*
 * Registers the component type under its text name through a namespace-scope constant.
 */
#include "game/backend/PlayFabDataLoader.h"

#include "engine/core/ComponentType.h"

namespace
{

const engine::Registration<PlayFabDataLoader> REGISTRATION("PlayFabDataLoader");

} // namespace
