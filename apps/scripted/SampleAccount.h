#pragma once

#include <string>

// Sample account for screenshots and tests of the menus: a backend inside this process, with a player who has won some
// matches. It is lost when the process ends.
namespace SampleAccount
{

// Logs the player in and loads what the menus need, running frames meanwhile. Returns false and logs an error if that
// fails. inItem is an additional item for the player.
bool Load(const std::string& inItem = {});
// Gives the player enough casual victories for this week's safe. The client has to load the account again.
void WinWeeklySafe();
// From now on, match searches wait instead of failing at once because there is no matchmaking.
void LetSearchesWait();
// From now on, responses arrive that much later, in the order of their requests.
void DelayResponses(double inSeconds);

// Loads only the data that a server takes from the backend: stats of weapons, armour and abilities. Stops the backend
// afterwards.
bool LoadTitle();

} // namespace SampleAccount
