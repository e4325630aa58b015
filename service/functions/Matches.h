#pragma once

#include "service/matchmaking/Matchmaker.h"

namespace service
{

struct Backend;

// Whoever left a match and did not come back has lost it once it is over.
void RecordDefeat(Backend& inBackend, const Matchmaker::Defeat& inDefeat);

} // namespace service
