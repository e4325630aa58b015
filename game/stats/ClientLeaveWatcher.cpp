/*
 * Registers the component with the engine by name during static initialisation.
 */
#include "game/stats/ClientLeaveWatcher.h"

#include "engine/core/ComponentType.h"

namespace
{

const engine::Registration<ClientLeaveWatcher> REGISTRATION("ClientLeaveWatcher");

} // namespace
