#pragma once

#include "service/accounts/PlayerId.h"

#include <string>

// Database folders for benchmarks of the backend.

// Returns a new folder, which is deleted when the program ends.
std::string NewServiceFolder();

// Fills the database as after years: adds copies of an account that has played, with consecutive IDs, and "P" and the
// ID as names. One in a hundred is on the elite leaderboard.
void AddAccounts(const std::string& inFolder, service::PlayerId inPlayed, service::PlayerId inFirst, int inCount);
