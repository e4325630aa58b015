#pragma once

#include <string>
#include <vector>

// The names and pictures of the bots: eight of each, the same in the lobby and in the match. In the lobby they change
// as soon as other players come together.
class BotDataHolder
{
public:
	static constexpr const char* BotNamesResource = "BotNames"; // with semicolons between them
	static constexpr std::size_t BotCount = 8;

	// Another one for each server. It serves one match and is always young, and would choose the same bots each
	// evening.
	static void SetServerNumber(int inNumber) { s_ServerNumber = inNumber; }
	// Takes notice of who is in the roster.
	static void UpdateInstance();
	// Whoever comes or goes after the lobby renames nobody.
	static void KeepInstance();
	// All there are.
	static std::vector<std::string> LoadNames();

	// Without an instance, or without names, nothing but a line in the log.
	static int RandomSeed();
	static const std::vector<std::string>& NameList();
	static const std::vector<int>& IconIDList();
	// Draws both again, with the same result.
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
