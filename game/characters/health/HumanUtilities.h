#pragma once

class HumanGameData;

namespace HumanUtilities
{

// Returns false for nullptr.
bool CheckIfCop(const HumanGameData* inHuman);
// Whether the local player is a police officer.
bool LocalIsCop();

} // namespace HumanUtilities
