#pragma once

namespace service
{

struct Backend;

// Maintenance that runs every second: ends matches, parties and sessions, and records defeats. A failed step doesn't
// stop the others.
void DoUpkeep(Backend& inBackend, bool inAlsoSessions);

} // namespace service
