/*
 * Turns the award into network data and back, and gives each achievement its text key. The token's
 * Write sends the number of players and then one player after the other, and its Read takes them
 * in the same order; the two local functions do this for a single player. Nothing in the data
 * marks where a field begins, so writer and reader must agree on the order and width of each
 * field.
 */
#include "game/stats/results/MostValuablePlayerToken.h"

#include "engine/net/BitStream.h"

#include <iterator>

namespace
{

void Write(engine::BitWriter& outPacket, const MostValuablePlayerToken::Player& inPlayer)
{
	outPacket.WriteUtf8(inPlayer.m_Name);
	outPacket.WriteInt(static_cast<int>(inPlayer.m_AchievementList.size()));
	for (const auto achievement : inPlayer.m_AchievementList)
	{
		outPacket.WriteByte(static_cast<int>(achievement));
	}
	outPacket.WriteByte(inPlayer.m_SpriteIndex);
	// The number of slots is not sent, because both ends loop over the same fixed arrays. A change
	// of SLOT_COUNT therefore changes the format.
	for (const std::string& item : inPlayer.m_Build)
	{
		outPacket.WriteUtf8(item);
	}
	for (const int skin : inPlayer.m_BuildSkinIDs)
	{
		outPacket.WriteByte(skin);
	}
}

void Read(engine::BitReader& inPacket, MostValuablePlayerToken::Player& outPlayer)
{
	outPlayer.m_Name = inPacket.ReadUtf8();
	// 8 is the size of one achievement in bits, as each is written as one byte.
	outPlayer.m_AchievementList.resize(static_cast<std::size_t>(inPacket.ReadCount(8)));
	for (auto& achievement : outPlayer.m_AchievementList)
	{
		achievement = static_cast<MostValuablePlayerToken::Player::AchievementType>(inPacket.ReadByte());
	}
	outPlayer.m_SpriteIndex = inPacket.ReadByte();
	for (std::string& item : outPlayer.m_Build)
	{
		item = inPacket.ReadUtf8();
	}
	for (int& skin : outPlayer.m_BuildSkinIDs)
	{
		skin = inPacket.ReadByte();
	}
}

} // namespace

const char* MostValuablePlayerToken::AchievmentName(Player::AchievementType inType)
{
	// The keys stand in the order of the enum values, 0 to 10, because the value is the index.
	static constexpr const char* KEYS[] = {
	    "MostValuablePlayer_None",
	    "MostValuablePlayer_BestPlayer",
	    "MostValuablePlayer_Score",
	    "MostValuablePlayer_Kills",
	    "MostValuablePlayer_MostDamageDone",
	    "MostValuablePlayer_MostEffectiveKiller",
	    "MostValuablePlayer_BestSuccessiveKills",
	    "MostValuablePlayer_DrillsStarted",
	    "MostValuablePlayer_DrillsJammed",
	    "MostValuablePlayer_LeastDeaths",
	    "MostValuablePlayer_FirstBlood",
	};
	// Check the range, because the value comes from the network.
	const auto index = static_cast<std::size_t>(inType);
	// A negative value becomes a huge unsigned one, so a single comparison covers both ends: 10
	// gives the key of FirstBlood, while 11 and -1 give that of None.
	return KEYS[index < std::size(KEYS) ? index : 0];
}

void MostValuablePlayerToken::Write(engine::BitWriter& outPacket) const
{
	outPacket.WriteInt(static_cast<int>(m_CharacterBuilds.size()));
	for (const Player& player : m_CharacterBuilds)
	{
		::Write(outPacket, player);
	}
}

void MostValuablePlayerToken::Read(engine::BitReader& inPacket)
{
	// The minimum size of a player: eight empty texts, a count, an icon and the skins.
	constexpr int PLAYER_BITS = 8 * 16 + 32 + 8 + 7 * 8;
	// The sum is 128 + 32 + 8 + 56 = 224 bits, where the eight texts are the name and seven items.
	// A new field or slot must be added to it as well.
	m_CharacterBuilds.resize(static_cast<std::size_t>(inPacket.ReadCount(PLAYER_BITS)));
	for (Player& player : m_CharacterBuilds)
	{
		::Read(inPacket, player);
	}
}
