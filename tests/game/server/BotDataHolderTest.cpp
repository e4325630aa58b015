#include "game/server/builds/BotDataHolder.h"

#include "tests/support/Processes.h"

#include <gtest/gtest.h>

// Each match has a server of its own, which starts at time 0, often with the same player. So the seed must depend on
// the server's number.
TEST(BotDataHolderTest, BotsDifferBetweenServersButAreReproducible)
{
	const auto drawWith = [](int inNumber) {
		return [inNumber](Board& outBoard) {
			BotDataHolder::SetServerNumber(inNumber);
			BotDataHolder::KeepInstance();
			std::string all;
			for (const std::string& name : BotDataHolder::NameList())
			{
				all += name + ' ';
			}
			outBoard.Write(std::to_string(inNumber), all);
		};
	};
	Processes processes;
	processes.Add("Monday", drawWith(1));
	processes.Add("Tuesday", drawWith(2));
	const Board& board = processes.Run();
	EXPECT_FALSE(board.Read("1").empty());
	EXPECT_NE(board.Read("1"), board.Read("2"));
	Processes repeated;
	repeated.Add("Monday", drawWith(1));
	EXPECT_EQ(repeated.Run().Read("1"), board.Read("1")) << "the same seed gives the same bots";
}
