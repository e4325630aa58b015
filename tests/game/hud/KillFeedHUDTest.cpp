#include "engine/core/ClockOverrides.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/hud/feed/LogLineHUD.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/MessageEvents.h"
#include "game/stats/feed/MessageManager.h"

#include "tests/game/stats/StatsMatch.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/OwnData.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <tuple>

using engine::SceneObject;
using engine::UiManager;
using MultiplayerDefs::Side;
using WeaponDefs::WeaponID;

class KillFeedHUDTest : public testing::Test
{
protected:
	KillFeedHUDTest()
	{
		engine::ClockOverrides::UseFrameTimeForRealSeconds();
		// Without a network, this is the local player.
		auto& player = SceneObject::Create("Anna").AddComponent<PlayerGameData>();
		player.SetPlayerName("Anna");
		player.SetMultiplayerSide(Side::SideBlue);
		player.SetSpriteIndex(1);
		SetUpNetwork();
		engine::Network::StartServer({}, 1);
		RunFrame();
		Messages = SceneObject::Create("Messages").AddComponent<MessageManager>();
		Feed = engine::Template::Load("HUD/KillFeed").Instantiate();
		RunSeconds(0.1);
	}
	~KillFeedHUDTest() override
	{
		engine::Time::SetScale(1.0f);
		EndNetwork();
	}

	void SendKill(const std::string& inKiller, const std::string& inVictim)
	{
		const auto event = G_MessageSystemEvent::Create();
		event->SetSource(inKiller);
		event->SetSourceSide(static_cast<int>(Side::SideBlue));
		event->SetTarget(inVictim);
		event->SetTargetSide(static_cast<int>(Side::SideRed));
		event->SetWeaponID(static_cast<int>(WeaponID::M16));
		Messages->OnEvent(*event);
	}
	void SendPersonalKill(const std::string& inName, bool inIsVictim, float inSecondsOfRespawn = 0.0f)
	{
		const auto event = G_MessagePersonalEvent::Create();
		event->SetName(inName);
		event->SetIsNameVictim(inIsVictim);
		event->SetSide(static_cast<int>(Side::SideRed));
		event->SetWeaponID(static_cast<int>(WeaponID::M16));
		event->SetSpriteIndex(1);
		event->SetSecondsOfRespawn(inSecondsOfRespawn);
		Messages->OnEvent(*event);
	}

	std::string TextOf(const char* inPath) const { return Feed->Find(inPath)->GetComponent<engine::Label>()->Text(); }
	std::string Victims() const
	{
		return TextOf("Log/Line1/Victim") + "|" + TextOf("Log/Line2/Victim") + "|" + TextOf("Log/Line3/Victim");
	}
	static std::string Red(const std::string& inName) { return "<color=#ff7480>" + inName + "</color>"; }
	static std::string Blue(const std::string& inName) { return "<color=#5fd0f5>" + inName + "</color>"; }

	engine::Ref<MessageManager> Messages;
	engine::Ref<SceneObject> Feed;
};

TEST_F(KillFeedHUDTest, ShowsTheLastThreeKillsForSomeSeconds)
{
	for (const char* name : {"Boris", "Carla", "David", "Elena"})
	{
		SendKill("Anna", name);
	}
	EXPECT_EQ(Victims(), Red("Carla") + "|" + Red("David") + "|" + Red("Elena"));
	RunSeconds(5.0);
	SendKill("Felix", "Felix");
	EXPECT_EQ(Victims(), Red("David") + "|" + Red("Elena") + "|own goal");
	RunSeconds(3.5);
	EXPECT_EQ(Victims(), "own goal||");
	RunSeconds(5.0);
	EXPECT_TRUE(UiManager::IsVisible("Log"));
	RunSeconds(1.0);
	EXPECT_FALSE(UiManager::IsVisible("Log"));
}

TEST_F(KillFeedHUDTest, LongNamesDoNotCoverScoresAndClock)
{
	constexpr float WIDTH = 1920.0f; // of the narrowest screen, in canvas units
	SceneObject& stage = SceneObject::Create("Stage");
	stage.SetActive(false);
	const SceneObject& display = *engine::Template::Load("HUD/Round").Instantiate(&stage);
	const auto rectOf = [](const SceneObject& inObject) -> engine::UiRect& {
		return *inObject.GetComponent<engine::UiRect>();
	};
	const float fromEdge = -rectOf(*Feed->Find("Log")).AnchoredPosition().X;
	const float room = (WIDTH - rectOf(*display.Find("HUD/Scores")).Size().X) / 2.0f - fromEdge;
	SendKill("Longfellow_Blackwood", "Montgomery_Armstrong");
	EXPECT_LT(engine::Layout::PreferredSize(rectOf(*Feed->Find("Log/Line1"))).X, room);
}

TEST_F(KillFeedHUDTest, QueuesNotificationsOfOwnKillsAndDeaths)
{
	RunSeconds(4.0);
	SendPersonalKill("Boris", true);
	RunSeconds(1.0);
	SendPersonalKill("Carla", false);
	EXPECT_EQ(TextOf("Notification/Killer") + TextOf("Notification/Victim"), Blue("Anna") + Red("Boris"));
	RunSeconds(2.5);
	EXPECT_EQ(TextOf("Notification/Killer") + TextOf("Notification/Victim"), Red("Carla") + Blue("Anna"));
	RunSeconds(4.0); // the first notification has expired
	EXPECT_TRUE(UiManager::IsVisible("Notification"));
	RunSeconds(3.0);
	EXPECT_FALSE(UiManager::IsVisible("Notification"));
}

TEST_F(KillFeedHUDTest, PortraitOfThePreviousVictimIsCleared)
{
	auto& face = *Feed->Find("Notification/VictimIcon")->GetComponent<engine::RawImage>();
	face.SetTexture(engine::Texture::White());
	RunSeconds(4.0);
	SendPersonalKill("Boris", true);
	EXPECT_NE(face.Texture(), engine::Texture::White());
}

TEST_F(KillFeedHUDTest, DeathNotificationEndsAtTheRespawn)
{
	struct Case
	{
		const char* Name;
		bool IsVictim;
		bool HasJustKilled; // and sees that notification first
		bool IsToldLonger;
	};
	for (const auto& [name, isVictim, hasJustKilled, isToldLonger] :
	     {Case{"Boris", false, false, false}, Case{"Boris", false, true, false}, Case{"Boris", true, false, true},
	      Case{"Boris", true, true, true}, Case{MessageManager::YOURSELF, true, false, false}})
	{
		RunSeconds(4.0);
		if (hasJustKilled)
		{
			SendPersonalKill("Carla", true);
			RunSeconds(1.0);
		}
		SendPersonalKill(name, isVictim, 5.0f);
		RunSeconds(3.5);
		EXPECT_TRUE(UiManager::IsVisible("Notification"));
		RunSeconds(1.5);
		EXPECT_EQ(UiManager::IsVisible("Notification"), isToldLonger);
		RunSeconds(2.0);
	}
}

TEST_F(KillFeedHUDTest, MessagesExpireInRealTimeOnSlowClients)
{
	RunSeconds(4.0);
	engine::Time::SetScale(0.1f);
	SendKill("Anna", "Boris");
	SendPersonalKill("Boris", true);
	RunSeconds(5.0);
	EXPECT_TRUE(UiManager::IsVisible("Notification"));
	RunSeconds(1.5);
	EXPECT_FALSE(UiManager::IsVisible("Notification"));
	RunSeconds(3.0);
	EXPECT_FALSE(UiManager::IsVisible("Log"));
}

TEST_F(KillFeedHUDTest, HidingTheFeedClearsItsNotifications)
{
	RunSeconds(4.0);
	SendKill("Anna", "Boris");
	SendPersonalKill("Boris", true);
	RunSeconds(1.0);
	Feed->SetActive(false);
	Feed->SetActive(true);
	EXPECT_FALSE(UiManager::IsVisible("Notification"));
	EXPECT_FALSE(UiManager::IsVisible("Log"));
}

TEST_F(KillFeedHUDTest, KillStreakCountsAfterADeathAtTheEndOfTheLastRound)
{
	const engine::Registration<ClockOfAMatch> clock("ClockOfAMatch");
	ReplaceData(
	    "templates/Tests/Match.xml",
	    R"(<Object name="Match"><GameManager m_GameModeBase="Mode"/><Object name="Mode"><ClockOfAMatch/></Object></Object>)");
	engine::Template::Load("Tests/Match").Instantiate();
	SceneObject::Create("Voices").AddComponent<PlayerChatterManager>();
	const auto takeBody = []() -> PlayerStatus& {
		auto& status = SceneObject::Create("Body").AddComponent<PlayerStatus>();
		PlayerGameData::CurrentClient()->SetPlayerState(engine::Ref(&status));
		RunSeconds(1.0);
		return status;
	};
	const auto hurt = [](const PlayerStatus& inBody, float inHealthLeft) {
		inBody.OnDamageReceived(10.0f, 0.0f, inHealthLeft, DestructionDefs::DamageType::ShotBig, nullptr, false);
	};
	hurt(takeBody(), 0.0f);
	const PlayerStatus& body = takeBody();
	const LogLines log;
	SendPersonalKill("Boris", true);
	SendPersonalKill("Carla", true);
	hurt(body, 90.0f);
	SendPersonalKill("David", true);
	// Servers play no voice lines, but log the request.
	EXPECT_TRUE(log.Has("Calling PlayOnSelf() on the server!!! KillStreak"));
}
