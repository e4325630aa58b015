#pragma once

namespace service
{

struct Backend;

// Does what is due by itself, each second: matches, parties and sessions end, and defeats are booked. What fails keeps
// nothing else from its turn.
void DoUpkeep(Backend& inBackend, bool inAlsoSessions);

} // namespace service
