#pragma once

#include <string>
#include <vector>

// Checks what a player saw and heard during a whole match of two rounds against the rules. The lines are those of the
// player's diary, such as "Diary RoundOne 60 says Marlow/OneMinLeft_1", and the scores received after each round.
void ExpectDiaryToFollowTheRules(const std::vector<std::string>& inDiary, const std::vector<std::string>& inRounds);
