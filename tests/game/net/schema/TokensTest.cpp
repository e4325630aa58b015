#include "engine/core/Random.h"
#include "engine/net/BitStream.h"
#include "engine/net/Network.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/TokenRegister.h"
#include "game/net/schema/TokenForm.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "game/net/schema/tokens/DeveloperMenuToken.h"
#include "game/net/schema/tokens/GlassStatusToken.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/net/schema/tokens/ProjectileStateToken.h"
#include "game/stats/analytics/MetricsCommonToken.h"
#include "game/stats/records/MatchStatsToken.h"

#include <gtest/gtest.h>

#include <memory>
#include <span>

using engine::BitReader;
using engine::BitWriter;
using engine::TokenHandle;
using engine::TokenRegistry;

namespace
{

class TokensTest : public testing::Test
{
protected:
	TokensTest() { TokenRegister().StartBegin(); }

	// Returns the token as the other end receives it.
	template <class Token>
	static std::shared_ptr<const Token> Travel(const Token& inToken)
	{
		BitWriter packet;
		TokenRegistry::Write(packet, std::make_shared<Token>(inToken));
		BitReader reader(packet.Bytes());
		const TokenHandle arrived = TokenRegistry::Read(reader);
		EXPECT_LT(reader.BitsLeft(), 8u);
		return std::dynamic_pointer_cast<const Token>(arrived);
	}

	template <class Token>
	static int BitsOf(const Token& inToken)
	{
		BitWriter packet;
		inToken.Write(packet);
		return packet.BitCount();
	}

	static PlayerToken APlayer()
	{
		return {PlayerDefs::PlayerCharacter::Rigby,
		        MultiplayerDefs::Team::Team2,
		        {{WeaponDefs::WeaponID::AK5, 3, "", 30, 210, 0.5f}, {WeaponDefs::WeaponID::Glock, 1, "", 15, 60, 1.0f}},
		        static_cast<ArmorDefs::ArmorID>(4),
		        static_cast<MaskDefs::MaskID>(150),
		        AbilityType::Jammer,
		        "Somebody with a name that is too long",
		        300,
		        {1, 2, 3, 4, 5, 6, 7},
		        {-1, 0, 256, 0, 0, 0, 9}};
	}

	static MatchStatsToken SomeStats()
	{
		MatchStatsToken stats;
		stats.IndividualStats.m_Kills = 7;
		stats.IndividualStats.m_IsFirstBlood = true;
		stats.IndividualStats.m_SafesStartedAllRounds = -3;
		stats.IndividualStats.m_MatchDuration = 99;
		stats.RoundTime = 179.5f;
		stats.GameStats.resize(2);
		stats.GameStats[0].m_SafesScore = {0, 0, 200};
		stats.GameStats[1].m_TeamScoreInPreviousRound = 410;
		stats.m_RoundWinner = true;
		stats.m_AchievementList = {MatchStatsToken::AchievementType::FirstBlood};
		return stats;
	}
};

} // namespace

TEST_F(TokensTest, TokenClassesHaveStableIds)
{
	EXPECT_EQ(TokenRegistry::NumberOf(typeid(NetConnectToken)), 1);
	EXPECT_EQ(TokenRegistry::NumberOf(typeid(ChosenBuildToken)), 6);
	EXPECT_EQ(TokenRegistry::NumberOf(typeid(MostValuablePlayerToken)), 9);
	EXPECT_EQ(TokenRegistry::NumberOf(typeid(MetricsCommonToken)), 12);
}

TEST_F(TokensTest, ConnectTokenTruncatesAndReplacesNames)
{
	const struct
	{
		const char* Name;
		const char* Arrives;
	} cases[] = {
	    {"", "Error"},
	    {"exactly twenty chars", "exactly twenty chars"},
	    {"a name of twenty-five ch.", "a name of twenty-fiv"},
	    // The emoji takes two UTF-16 units, and only the first one would fit.
	    {"nineteen characters\xF0\x9F\x8E\xAD!", "nineteen characters"},
	};
	for (const auto& name : cases)
	{
		EXPECT_EQ(Travel(NetConnectToken("id", name.Name, 3, 5, 70000, "A-ticket", "hash"))->PlayerName, name.Arrives);
	}

	NetConnectToken token("id", "name", 3, -5, 70000, "A-ticket", "hash");
	token.LobbyId = "lobby";
	const auto arrived = Travel(token);
	EXPECT_EQ(arrived->PlayFabId, "id");
	EXPECT_EQ(arrived->RankId, 3);
	EXPECT_EQ(arrived->ElitePosition, -5);
	EXPECT_EQ(arrived->IconId, 4464);
	EXPECT_EQ(arrived->MatchmakingTicket, "A-ticket");
	EXPECT_EQ(arrived->NetHash, "hash");
	EXPECT_EQ(arrived->LobbyId, "lobby");
	// A token that was never sent has no valid hash either.
	EXPECT_EQ(NetConnectToken().NetHash, "Invalid");
	EXPECT_EQ(Travel(NetConnectToken("id", "name", ""))->NetHash, "");
}

TEST_F(TokensTest, UnsetDeveloperValueAdmitsNoClient)
{
	EXPECT_FALSE(NetConnectToken::IsDeveloperValue(""));
	NetConnectToken::SetDeveloperValue("let me in");
	EXPECT_TRUE(NetConnectToken::IsDeveloperValue("let me in"));
	EXPECT_FALSE(NetConnectToken::IsDeveloperValue(""));
}

TEST_F(TokensTest, DeveloperTokenIsAConnectToken)
{
	DeveloperMenuToken token("id", "name", "hash");
	token.Holder.Side = MultiplayerDefs::Side::SideRed;
	token.Holder.LevelName = "Strip Mall";
	token.Holder.GodMode = true;
	token.Holder.InactivityTimeout = true;
	token.Holder.ForcedMatchMaking = true;
	token.Holder.Scaling = DeveloperMenuHolder::ScalingMode::RenderTexture360;

	const auto arrived = Travel(token);
	EXPECT_EQ(arrived->NetHash, "hash");
	EXPECT_EQ(arrived->Holder.Side, MultiplayerDefs::Side::SideRed);
	EXPECT_EQ(arrived->Holder.LevelName, "Strip Mall");
	EXPECT_TRUE(arrived->Holder.GodMode);
	EXPECT_TRUE(arrived->Holder.InactivityTimeout);
	EXPECT_FALSE(arrived->Holder.InfiniteTime);
	EXPECT_FALSE(arrived->Holder.ForcedMatchMaking);
	EXPECT_EQ(arrived->Holder.Scaling, DeveloperMenuHolder::ScalingMode::Disabled);
}

TEST_F(TokensTest, PlayerTokenCarriesTheCharacter)
{
	const auto arrived = Travel(APlayer());
	EXPECT_EQ(arrived->PlayerCharacter, PlayerDefs::PlayerCharacter::Rigby);
	EXPECT_EQ(arrived->Team, MultiplayerDefs::Team::Team2);
	ASSERT_EQ(arrived->WeaponData.size(), 2u);
	EXPECT_EQ(arrived->WeaponData[0].m_MagazineCapacity, 30);
	EXPECT_EQ(arrived->WeaponData[0].m_MaxAmmoCapacity, 210);
	EXPECT_EQ(arrived->WeaponData[1].m_ID, WeaponDefs::WeaponID::Glock);
	EXPECT_EQ(arrived->PlayerName, "Somebody with a name");
	EXPECT_EQ(arrived->PlayerIconID, 44);
	EXPECT_EQ(arrived->Ability, AbilityType::Jammer);
	EXPECT_EQ(arrived->ItemLevels, (ClassBuild::Slots{1, 2, 3, 4, 5, 6, 7}));
	EXPECT_EQ(arrived->SkinIDs, (ClassBuild::Slots{255, 0, 0, 0, 0, 0, 9}));
	EXPECT_EQ(Travel(PlayerToken())->PlayerName, "???");
}

TEST_F(TokensTest, PlayerIndexMinusOneArrivesAs255)
{
	ClassBuild build;
	build.AbilityType = AbilityType::Heal;
	build.SecondaryID = WeaponDefs::WeaponID::Beretta;
	build.Levels[6] = 12;
	const auto arrived = Travel(ChosenBuildToken(-1, "id", "A name that is not cut at all", 3, true, build));
	EXPECT_EQ(arrived->PlayerIndex, 255);
	EXPECT_EQ(arrived->Name, "A name that is not cut at all");
	EXPECT_TRUE(arrived->IsReady);
	EXPECT_EQ(arrived->ClassBuild.SecondaryID, WeaponDefs::WeaponID::Beretta);
	EXPECT_EQ(arrived->ClassBuild.AbilityType, AbilityType::Heal);
	EXPECT_EQ(arrived->ClassBuild.Levels[6], 12);
}

TEST_F(TokensTest, ProjectileTokensSendOnlySetFields)
{
	EXPECT_EQ(BitsOf(ProjectileStateToken()), 3);
	EXPECT_EQ(BitsOf(ProjectileStateToken(engine::EntityRef(), 1.0f, 2.0f)), 3 + 64 + 1);
	const GrenadeProjectileStateToken grenade(engine::EntityRef(5), 1.5f, 2.5f, {1, 2, 3}, {}, {4, 5, 6},
	                                          WeaponDefs::WeaponID::ThrowingKnife);
	EXPECT_EQ(BitsOf(grenade), BitsOf(ProjectileStateToken(engine::EntityRef(5), 1.5f, 2.5f)) + 10 * 32 + 8);
	const auto arrived = Travel(grenade);
	EXPECT_EQ(arrived->Owner.Id(), 5u);
	EXPECT_EQ(arrived->RelativeForce, 2.5f);
	EXPECT_EQ(arrived->Velocity, engine::Vector3(4, 5, 6));
	EXPECT_EQ(arrived->BulletWeaponID, WeaponDefs::WeaponID::ThrowingKnife);
}

TEST_F(TokensTest, ListsArriveCompletely)
{
	const auto glass = Travel(GlassStatusToken({GlassState::Original, GlassState::Broken}));
	EXPECT_EQ(glass->Statuses, (std::vector{GlassState::Original, GlassState::Broken}));
	EXPECT_EQ(BitsOf(GlassStatusToken()), 8);

	const auto stats = Travel(SomeStats());
	EXPECT_EQ(stats->IndividualStats.m_Kills, 7);
	EXPECT_TRUE(stats->IndividualStats.m_IsFirstBlood);
	EXPECT_EQ(stats->IndividualStats.m_SafesStartedAllRounds, -3);
	EXPECT_EQ(stats->IndividualStats.m_MatchDuration, 0);
	EXPECT_EQ(stats->RoundTime, 179.5f);
	ASSERT_EQ(stats->GameStats.size(), 2u);
	EXPECT_EQ(stats->GameStats[0].m_SafesScore, (std::vector{0, 0, 200}));
	EXPECT_EQ(stats->GameStats[1].m_TeamScoreInPreviousRound, 410);
	EXPECT_TRUE(stats->m_RoundWinner);
	EXPECT_EQ(stats->m_AchievementList, SomeStats().m_AchievementList);
	EXPECT_EQ(BitsOf(SomeStats()), 1202 + 32 * (3 + 1)); // three safes, one achievement

	MostValuablePlayerToken::Player player;
	player.m_Name = "Best";
	player.m_AchievementList = {MatchStatsToken::AchievementType::TopScore,
	                            MatchStatsToken::AchievementType::BestPlayer};
	player.m_SpriteIndex = 3;
	player.m_Build[4] = "AK5";
	player.m_BuildSkinIDs[6] = 300;
	const auto best = Travel(MostValuablePlayerToken({player}));
	ASSERT_EQ(best->m_CharacterBuilds.size(), 1u);
	EXPECT_EQ(best->m_CharacterBuilds[0].m_AchievementList, player.m_AchievementList);
	EXPECT_EQ(best->m_CharacterBuilds[0].m_Build[4], "AK5");
	EXPECT_EQ(best->m_CharacterBuilds[0].m_BuildSkinIDs[6], 44);

	const auto metrics = Travel(MetricsCommonToken({"a", ""}, {-1}, {}));
	EXPECT_EQ(metrics->m_StringList, (std::vector<std::string>{"a", ""}));
	EXPECT_EQ(metrics->m_IntList, std::vector{-1});
	EXPECT_TRUE(metrics->m_FloatList.empty());
}

// Otherwise the hash of the build would not cover the elements of lists.
TEST_F(TokensTest, HashedFormsHaveAnElementInEveryList)
{
	for (const TokenRegister::TokenClass& token : TokenRegister::Classes())
	{
		EXPECT_FALSE(FormOfToken(token.Make).empty()) << token.Class.name() << " must take zeros";
	}
	const auto fill = [](engine::ProtocolToken& outToken, const std::vector<std::uint8_t>& inForm) {
		BitReader reader(inForm);
		outToken.Read(reader);
	};
	const auto formOf = []<class Token>(const Token&) {
		return FormOfToken([]() -> std::shared_ptr<engine::ProtocolToken> { return std::make_shared<Token>(); });
	};

	MatchStatsToken stats;
	fill(stats, formOf(stats));
	ASSERT_EQ(stats.GameStats.size(), 1u);
	EXPECT_EQ(stats.GameStats[0].m_SafesScore.size(), 1u);
	EXPECT_EQ(stats.m_AchievementList.size(), 1u);

	MostValuablePlayerToken best;
	fill(best, formOf(best));
	ASSERT_EQ(best.m_CharacterBuilds.size(), 1u);
	EXPECT_EQ(best.m_CharacterBuilds[0].m_AchievementList.size(), 1u);
	EXPECT_EQ(best.m_CharacterBuilds[0].m_Build.back().size(), 1u);

	MetricsCommonToken metrics;
	fill(metrics, formOf(metrics));
	EXPECT_EQ(metrics.m_StringList.size() * metrics.m_IntList.size() * metrics.m_FloatList.size(), 1u);

	ProjectileStateToken projectile;
	fill(projectile, formOf(projectile));
	EXPECT_TRUE(projectile.ContainsDamage && projectile.ContainsForce && projectile.ContainsOwner);
}

// Untrusted input yields a token or a PacketError, at a cost proportional to the size of the packet.
TEST_F(TokensTest, MalformedTokensAreRefused)
{
	const auto read = [](std::span<const std::uint8_t> inBytes) {
		BitReader reader(inBytes);
		return TokenRegistry::Read(reader);
	};

	for (const TokenHandle& whole : std::initializer_list<TokenHandle>{
	         std::make_shared<PlayerToken>(APlayer()), std::make_shared<MatchStatsToken>(SomeStats()),
	         std::make_shared<NetConnectToken>("id", "name", "hash"),
	         std::make_shared<GrenadeProjectileStateToken>(engine::EntityRef(5), 1.0f, 1.0f, engine::Vector3(),
	                                                       engine::Quaternion(), engine::Vector3(),
	                                                       WeaponDefs::WeaponID::FragGrenade)})
	{
		BitWriter packet;
		TokenRegistry::Write(packet, whole);
		std::vector<std::uint8_t> bytes(packet.Bytes().begin(), packet.Bytes().end());
		while (bytes.size() > 1)
		{
			bytes.pop_back();
			EXPECT_THROW(read(bytes), engine::PacketError) << bytes.size();
		}
	}

	EXPECT_THROW(read(std::vector<std::uint8_t>{0xFF, 0xFF}), engine::PacketError); // class 255
	BitWriter hugeList;
	hugeList.WriteBool(true);
	hugeList.WriteByte(9);
	hugeList.WriteInt(0x7FFFFFFF);
	EXPECT_THROW(read(hugeList.Bytes()), engine::PacketError);

	engine::RandomSource random(1);
	int tokens = 0;
	for (int i = 0; i < 20000; ++i)
	{
		std::vector<std::uint8_t> bytes(static_cast<std::size_t>(random.Range(2, 300)));
		for (std::uint8_t& byte : bytes)
		{
			byte = static_cast<std::uint8_t>(random.Range(0, 256));
		}
		bytes[0] = static_cast<std::uint8_t>(1 + 2 * random.Range(1, 13));
		bytes[1] &= 0xFE;
		try
		{
			tokens += read(bytes) != nullptr ? 1 : 0;
		}
		catch (const engine::PacketError&)
		{
		}
	}
	EXPECT_GT(tokens, 0);
}
