#pragma once

class HumanGameData;

namespace HumanUtilities
{

// Nobody is no policeman.
bool CheckIfCop(const HumanGameData* inHuman);
// The player at this machine.
bool LocalIsCop();

} // namespace HumanUtilities
