#pragma once

#include "service/matchmaking/Matchmaker.h"

namespace service
{

struct Backend;

// A player who left a match and did not return has lost it once it is over.
void RecordDefeat(Backend& inBackend, const Matchmaker::Defeat& inDefeat);

} // namespace service
