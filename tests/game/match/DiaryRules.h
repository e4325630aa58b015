#pragma once

#include <string>
#include <vector>

// Compares what a player has seen and heard of a whole match of two rounds with what the rules say. The lines are those
// of his diary, "Diary RoundOne 60 says Marlow/OneMinLeft_1", and of the scores that he was told after each round.
void ExpectTrueDiary(const std::vector<std::string>& inDiary, const std::vector<std::string>& inRounds);
