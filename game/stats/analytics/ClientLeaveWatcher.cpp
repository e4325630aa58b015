#include "game/stats/analytics/ClientLeaveWatcher.h"

#include "engine/core/ComponentType.h"

namespace
{

const engine::Registration<ClientLeaveWatcher> CLIENT_LEAVE_WATCHER_REGISTRATION("ClientLeaveWatcher");

} // namespace
