#pragma once

#include <string>
#include <vector>

// Names and icons of the bots: eight of each, the same in the lobby and in the match. In the lobby they change whenever
// the group of players changes.
class BotDataHolder
{
public:
	static constexpr const char* BotNamesResource = "BotNames"; // separated by semicolons
	static constexpr std::size_t BotCount = 8;

	// Part of the random seed. Every server runs one match and starts at time 0, so without this number all would
	// choose the same bots.
	static void SetServerNumber(int inNumber) { s_ServerNumber = inNumber; }
	// Draws new bots if the players in the roster have changed.
	static void UpdateInstance();
	// For the time after the lobby: players who join or leave no longer rename the bots.
	static void KeepInstance();
	// Returns all available names.
	static std::vector<std::string> LoadNames();

	// Without an instance these return 0 or an empty list.
	static int RandomSeed();
	static const std::vector<std::string>& NameList();
	static const std::vector<int>& IconIDList();
	// Draws both again from the same seed, with the same result.
	static void Initialize();

private:
	BotDataHolder(std::string inHashBase, int inRandomSeed);
	void Draw();

	std::string m_HashBase; // the players' names
	int m_RandomSeed;
	std::vector<std::string> m_NameList;
	std::vector<int> m_IconIDList;

	static inline int s_ServerNumber = 0;
	static BotDataHolder* Instance();
};
