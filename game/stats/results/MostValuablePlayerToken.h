/*
 * Holds the award as it travels from the server to the clients: a list of players with their
 * achievements, icon and equipment. The order of the list is kept by Write and Read, so a player's
 * index is also the rank.
 */
#pragma once

#include "engine/net/ProtocolToken.h"
#include "game/defs/characters/ClassBuild.h"

#include <array>
#include <string>
#include <vector>

// The best players of a match, best first.
struct MostValuablePlayerToken final : engine::ProtocolToken
{
	struct Player
	{
		// The values are sent as bytes and used as indices of the text keys, so a new one goes at
		// the end, together with its key.
		enum class AchievementType : int
		{
			None = 0,
			BestPlayer = 1,
			TopScore = 2,
			MostKills = 3,
			MostDamageDone = 4,
			MostEffectiveKiller = 5,
			BestSuccessiveKills = 6,
			MostDrillsStarted = 7,
			MostDrillsJammed = 8,
			LeastDeaths = 9,
			FirstBlood = 10
		};

		std::string m_Name;
		std::vector<AchievementType> m_AchievementList;
		int m_SpriteIndex = 0;
		std::array<std::string, ClassBuild::SLOT_COUNT> m_Build; // item names
		ClassBuild::Slots m_BuildSkinIDs{};
	};

	MostValuablePlayerToken() = default;
	explicit MostValuablePlayerToken(std::vector<Player> inPlayers) : m_CharacterBuilds(std::move(inPlayers)) {}

	// The text key of an achievement.
	static const char* AchievmentName(Player::AchievementType inType);

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	std::vector<Player> m_CharacterBuilds;
};
