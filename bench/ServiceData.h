#pragma once

#include "service/accounts/PlayerId.h"

#include <string>

// What lies in the folders of backends that are measured.

// Gone when the program ends.
std::string NewServiceFolder();

// As after years: copies of somebody who has played there, with ids that follow one another and "P" and the id for a
// name. One in a hundred is among the elite, for few come so far in a season.
void AddAccounts(const std::string& inFolder, service::PlayerId inPlayed, service::PlayerId inFirst, int inCount);
