#pragma once

#include <string>

// Lets menus show something where nobody serves accounts, for pictures and tests: a backend inside this process, and a
// player who has won some matches there. What he does is gone with the process.
namespace SampleAccount
{

// Logs him in and loads what the menus need, with frames running meanwhile. False, and a logged error, when that fails.
// He may own an item more.
bool Load(const std::string& inItem = {});
// From now on whoever searches for a match waits, in place of hearing at once that there is no such service.
void LetSearchesWait();

// Only what a server takes from the backend: figures of weapons, armour and abilities. The backend is gone afterwards.
bool LoadTitle();

} // namespace SampleAccount
