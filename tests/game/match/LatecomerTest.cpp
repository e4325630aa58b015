// Join in progress: a player who rejoins in the middle of a round sees the same as a teammate who was there all the
// time.

#include "apps/scripted/ScriptedClient.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/net/Hitbox.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/assets/loading/AssetManager.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/title/TitleFields.h"
#include "game/backend/title/TitleRecords.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/models/CharacterAttachments.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/SpeechSoundSource.h"
#include "game/defs/items/CharacterInventory.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/fx/weapons/MuzzleFlash.h"
#include "game/hud/markers/HealthCellHUD.h"
#include "game/hud/markers/PlayerIndicatorHUD.h"
#include "game/hud/selection/TeamPlayerCards.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/GlassStatus.h"
#include "game/match/heist/Van.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/triggers/MovingDoor.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/weapons/bots/AIAbilities.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "tests/support/GameServer.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <functional>
#include <numeric>
#include <set>

using engine::SceneObject;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetManager;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;
using Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader;
using MultiplayerDefs::Side;
using MultiplayerDefs::Team;
using PlacedMatch::ALLEY;
using testing::HasSubstr;

namespace
{

// --- On the server ---

void LayMine(const Vector3& inPlace, Side inSide)
{
	static const engine::Template MINE = engine::Template::Load("Entities/Tripmine");
	SceneObject& mine = AbilityBase::InstantiateWithMultiplayer(MINE, {MultiplayerDefs::GetTeam(inSide), inSide});
	mine.SetPosition(inPlace);
	mine.GetComponent<TripMineProjectile>()->SetAutoExplodeAfter(600.0f);
}

void TurnHeavy(SceneObject& outBot)
{
	auto& ability =
	    *engine::Template::Load("Abilities/AI_Bulldozer").Instantiate(&outBot)->GetComponent<AIAbilityBase>();
	ability.SetupAbility(AbilityType::Bulldozer);
	ability.Holder().SetActive(true);
	ability.Execute();
}

// Keeps the bots still: the bot that replaces a player wakes the others, which would change the scene.
void KeepStillFor(double inSeconds, const Board& inBoard, const char* inEnd = "done")
{
	const auto isOver = [&] {
		PlacedMatch::StopBotBrains();
		return inBoard.Has(inEnd);
	};
	RunFramesUntil(isOver, inSeconds);
}

// Leaves one drill under repair, one that is being placed, and one that has finished.
void TouchDrills()
{
	std::vector<Drill*> drills = engine::FindComponents<Drill>(true);
	std::sort(drills.begin(), drills.end(),
	          [](const Drill* inA, const Drill* inB) { return inA->Index() < inB->Index(); });
	ASSERT_GE(drills.size(), 3u);
	drills[0]->SetState(Drill::DrillState::Drilling);
	RunFrames(2.0);
	drills[0]->SetState(Drill::DrillState::Jammed);
	drills[0]->OnTargetStartedUsing("somebody");
	drills[1]->OnTargetStartedUsing("somebody");
	drills[2]->SetState(Drill::DrillState::Finished);
}

void SetTheStage(Board& outBoard)
{
	WritableAccount::Title.AbilityCustomData.Set("Bulldozer", {.Duration = 300, .Cooldown = 2, .Amount = 500});
	PlacedMatch::RunUntilPlaced(outBoard, 2);
	outBoard.Write("Clara may go", "");
	ASSERT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 20.0));
	KeepStillFor(1.5, outBoard);
	std::vector<SceneObject*> police;
	const auto areThere = [&] {
		police.clear();
		for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
		{
			if (bot->m_Side == Side::SideBlue && bot->m_AICharacterSceneObject)
			{
				police.push_back(bot->m_AICharacterSceneObject.Get());
			}
		}
		return police.size() == 4;
	};
	ASSERT_TRUE(RunFramesUntil(areThere, 20.0));
	TouchDrills();
	LayMine(ALLEY + Vector3(0.0f, 0.0f, 20.0f), Side::SideRed);
	LayMine(ALLEY + Vector3(0.0f, 0.0f, 24.0f), Side::SideBlue);
	engine::FindComponent<MovingDoor>()->OpendDoor();
	engine::FindComponent<Van>()->SetContentCount(1);
	GlassStatus& pane = *engine::FindComponent<GlassStatus>();
	pane.GetComponent<ObjectStatus>()->DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	TurnHeavy(*police[0]);
	HumanStatus& wounded = *police[1]->GetComponent<HumanStatus>();
	wounded.SetActualSP(0.0f);
	wounded.SetActualHP(wounded.MaximumHP() * 0.3f);
	// A client that joins then sees one of the bots dead only briefly, and another one long enough to see it dissolve.
	const auto kill = [](const SceneObject& inBot) {
		inBot.GetComponent<HumanStatus>()->DoDamage(10000.0f, DestructionDefs::DamageType::Script, nullptr);
	};
	kill(*police[2]);
	KeepStillFor(2.0, outBoard);
	kill(*police[3]);
	KeepStillFor(1.0, outBoard);
	outBoard.Write("stands", "");
	KeepStillFor(100.0, outBoard, "Clara has seen the heavy unit");
	police[0]->GetComponent<Weapon3PVManipulatorWithLoader>()->TakeMainWeapon();
	KeepStillFor(100.0, outBoard);
	const ClientHolder* clara = ClientManager::GetClient("Clara");
	ASSERT_TRUE(clara != nullptr && clara->m_PlayerSceneObject);
	const auto gun = clara->m_PlayerSceneObject->GetComponent<PlayerData>()->CharacterInventory()->GetWeapon(
	    clara->m_PlayerData->m_BigWeapon.m_ID, false);
	EXPECT_LT(gun->AmmoCount(), gun->MagazineCapacity) << "the server counted her shots";
}

// --- What a client sees ---

std::string DescribeDrills()
{
	std::string text;
	std::vector<Drill*> drills = engine::FindComponents<Drill>(true);
	std::sort(drills.begin(), drills.end(),
	          [](const Drill* inA, const Drill* inB) { return inA->Index() < inB->Index(); });
	for (const Drill* drill : drills)
	{
		const SceneObject& work = *drill->Holder().Find("Work");
		text += "drill " + std::string(engine::EnumName(drill->State())) + (work.IsActive() ? " seen" : " unseen");
		if (const SceneObject* screen = work.Find("Body/Screen"); screen != nullptr && work.IsActive())
		{
			const SceneObject& percentage = *screen->Find("Percentage");
			text += " at " + (percentage.IsActive() ? percentage.GetComponent<engine::Label>()->Text() : "nothing");
		}
		const auto outline = drill->Vault()->GetComponentInChildren<engine::Renderer>()->SharedMaterials().back();
		text += outline->MainColor() == ColorDefs::SafeGold ? ", gold outline" : ", white outline";
		text += "\n";
	}
	return text;
}

// Lists only mines that have blinked.
std::string DescribeMines()
{
	std::string text;
	for (const Side side : {Side::SideRed, Side::SideBlue})
	{
		const float place = ALLEY.Z + (side == Side::SideRed ? 20.0f : 24.0f);
		for (const TripMineProjectile* mine : engine::FindComponents<TripMineProjectile>())
		{
			const auto* light = mine->GetComponentInChildren<engine::Light>();
			if (std::abs(mine->Holder().Position().Z - place) < 0.5f && light != nullptr)
			{
				text += std::string("mine ") + (light->Color().G > light->Color().R ? "green" : "red") + "\n";
			}
		}
	}
	return text;
}

std::string DescribeBars()
{
	std::vector<std::string> bars;
	for (const PlayerIndicatorHUD* bar : engine::FindComponents<PlayerIndicatorHUD>())
	{
		const SceneObject& root = *bar->Holder().Find("Root");
		const std::string& name = bar->Name();
		if (name == "Anna" || name == "Clara")
		{
			continue; // players don't see their own
		}
		std::string text = name + (root.IsActive() ? "" : " hidden");
		for (const HealthCellHUD* cell : bar->Holder().GetComponentsInChildren<HealthCellHUD>())
		{
			const auto& fill = *cell->Holder().Find("Fill")->GetComponent<engine::Image>();
			text += " " + std::to_string(std::lround(fill.FillAmount() * 10.0f)) + (fill.Color().R < 1.0f ? "" : "s");
		}
		bars.push_back(text + "\n");
	}
	std::sort(bars.begin(), bars.end());
	std::string all;
	for (const std::string& bar : bars)
	{
		all += bar;
	}
	return all;
}

// Lists the visible renderers of all living bots. An asterisk marks those that can have an outline.
std::string DescribeBots()
{
	std::multiset<std::string> bots;
	for (const HumanStatus* human : engine::FindComponents<HumanStatus>())
	{
		if (human->IsDeath() || human->GetComponent<PlayerGameData>() != nullptr)
		{
			continue;
		}
		std::multiset<std::string> parts;
		for (const engine::Renderer* renderer : human->Holder().GetComponentsInChildren<engine::Renderer>())
		{
			const std::shared_ptr<engine::Material> material = renderer->SharedMaterial();
			const bool isOutlined = material != nullptr && material->HasProperty("_OutlineColor");
			const auto* particles = renderer->GetComponent<engine::ParticleSystem>();
			if (renderer->IsEnabled() && (particles == nullptr || particles->IsPlaying()))
			{
				parts.insert(" " + renderer->Holder().Name() + (isOutlined ? "*" : ""));
			}
		}
		bots.insert(std::accumulate(parts.begin(), parts.end(), std::string("bot")) + "\n");
	}
	return std::accumulate(bots.begin(), bots.end(), std::string());
}

std::string DescribeWorld()
{
	std::string text = DescribeDrills() + DescribeBots();
	std::string panes;
	for (const GlassStatus* pane : engine::FindComponents<GlassStatus>(true))
	{
		panes += std::to_string(static_cast<int>(pane->GetStatus()));
	}
	std::string doors;
	for (const MovingDoor* door : engine::FindComponents<MovingDoor>(true))
	{
		doors += std::to_string(static_cast<int>(door->DoorActualState()));
	}
	const auto loaders = engine::FindComponents<AssetLoader_3pvModel>();
	const auto heavy = std::count_if(loaders.begin(), loaders.end(), [](const AssetLoader_3pvModel* inEach) {
		return inEach->PlayerModelAbility() != nullptr && inEach->PlayerModelAbility()->IsActive();
	});
	return text + DescribeMines() + "panes " + panes + "\ndoors " + doors + "\nheavy units " + std::to_string(heavy) +
	       "\n" + DescribeBars();
}

// The server only lets players rejoin who have been in the match before.
void BeThereBefore(Board& outBoard)
{
	PlacedMatch::Join(outBoard, "Clara");
	RunFramesUntilWritten(outBoard, "Clara may go", 60.0);
	engine::Network::Shutdown();
	RunFramesUntil([] { return !engine::Network::IsRunning(); }, 5.0);
}

const WeaponItem* GunInHand()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const WeaponSelector* hands = player != nullptr ? player->WeaponSelector() : nullptr;
	const WeaponController* held = hands != nullptr ? hands->GetCurrentWeaponController() : nullptr;
	return held != nullptr ? held->WeaponItem().get() : nullptr;
}

// Notes the voice lines, the opening safes and the closing van that the player hears.
class Listener final : public engine::Component
{
public:
	void HandleUpdate() override
	{
		for (const SpeechSoundSource* voice : engine::FindComponents<SpeechSoundSource>())
		{
			Note(voice->IsPlaying(), voice->SpeechId());
		}
		for (const VaultDoor* safe : engine::FindComponents<VaultDoor>())
		{
			Note(safe->GetComponent<engine::AudioSource>()->IsPlaying(), "a safe");
		}
		for (const Van* van : engine::FindComponents<Van>())
		{
			const auto* door = van->Holder().Find("Loot/Bag1")->GetComponent<engine::AudioSource>();
			Note(door->IsPlaying(), "the van's door");
		}
	}

	std::set<std::string> Heard;

private:
	void Note(bool inIsPlaying, const std::string& inName)
	{
		if (inIsPlaying)
		{
			Heard.insert(inName);
		}
	}
};
const engine::Registration<Listener> LISTENER_REGISTRATION("Listener");

// The others are fighting already, so the player doesn't have to put on a mask first.
void ShootAtOnce(ScriptedClient& outClient)
{
	ASSERT_TRUE(RunFramesUntil([] { return GunInHand() != nullptr; }, 30.0));
	const double start = engine::Time::Now();
	outClient.LookAt(outClient.Body()->Position() + Vector3(0.0f, 50.0f, 1.0f));
	outClient.Hold(engine::KeyCode::MouseLeft);
	// The server counts the rounds, too, and corrects a client that counts differently.
	EXPECT_TRUE(RunFramesUntil([] { return GunInHand()->AmmoCount() < GunInHand()->MagazineCapacity; }, 5.0));
	EXPECT_LT(engine::Time::Now() - start, 1.5);
	outClient.Release(engine::KeyCode::MouseLeft);
}

} // namespace

TEST(LatecomerTest, RejoiningPlayerSeesTheSameAsATeammate)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", SetTheStage);
	processes.Add("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		const auto isComplete = [](const std::string& inSeen) {
			return testing::Value(inSeen,
			                      testing::AllOf(HasSubstr("drill Placing seen at"), HasSubstr("drill Placing unseen"),
			                                     HasSubstr("drill Finished"), HasSubstr("mine green\nmine red")));
		};
		const auto tell = [&] {
			const std::string seen = DescribeWorld();
			if (isComplete(seen))
			{
				outBoard.Write("Anna sees", seen);
			}
			return outBoard.Has("done");
		};
		EXPECT_TRUE(RunFramesUntil(tell, 100.0));
		EXPECT_TRUE(outBoard.Has("Anna sees")) << DescribeWorld();
	});
	processes.Add("Clara before", BeThereBefore);
	processes.Add("Clara", [](Board& outBoard) {
		RunFramesUntilWritten(outBoard, "stands", 100.0);
		SetFrameRate(107.0);                     // the first shots come before the server has drawn Clara's gun
		NextGameHandler::IsRejoinedMatch = true; // set by the menu when a player rejoins
		auto& listener = SceneObject::Create("Listener").AddComponent<Listener>();
		listener.Holder().SurviveSceneLoads();
		ShootAtOnce(PlacedMatch::Join(outBoard, "Clara"));
		EXPECT_THAT(listener.Heard, testing::IsEmpty()) << "old news";
		const auto compare = [&](const std::string& inHeavyUnits) {
			const auto agrees = [&] {
				const std::string seen = DescribeWorld();
				return seen.find(inHeavyUnits) != std::string::npos && seen == outBoard.Read("Anna sees");
			};
			RunFramesUntil(agrees, 20.0);
			EXPECT_EQ(DescribeWorld(), outBoard.Read("Anna sees"));
			EXPECT_THAT(DescribeWorld(), HasSubstr(inHeavyUnits));
		};
		compare("heavy units 1");
		outBoard.Write("Clara has seen the heavy unit", "");
		compare("heavy units 0");
		outBoard.Write("done", "");
	});
	processes.Run();
}

namespace
{

constexpr int ALL_OTHERS = 7;
constexpr float HIDING_HEIGHT = 500.0f; // where characters wait until they are ready

bool CanBeHit(const std::string& inName)
{
	const ClientHolder* client = ClientManager::GetClient(inName);
	const SceneObject* body = client != nullptr ? client->m_PlayerSceneObject.Get() : nullptr;
	const auto* boxes = body != nullptr ? body->GetComponent<engine::HitboxBody>() : nullptr;
	return boxes != nullptr && boxes->IsRunning() && !boxes->Hitboxes().empty() && body->Position().Y < HIDING_HEIGHT;
}

// Number of characters that the player could see if there were no obstacles.
int CountBodies()
{
	const auto bodies = engine::FindComponents<HumanStatus>();
	return static_cast<int>(std::count_if(bodies.begin(), bodies.end(), [](const HumanStatus* inEach) {
		const SceneObject& body = inEach->Holder();
		const PlayerData* self = PlayerData::CurrentClient();
		return (self == nullptr || &body != &self->Holder()) && body.Position().Y < HIDING_HEIGHT &&
		       body.GetComponentInChildren<engine::SkinnedRenderer>() != nullptr;
	}));
}

} // namespace

// Bots shoot at a rejoining player as soon as their character has been placed.
TEST(LatecomerTest, AllCharactersAreVisibleBeforeThePlayerCanShoot)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 3);
		outBoard.Write("Clara may go", "");
		ASSERT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 2; }, 20.0));
		KeepStillFor(3.0, outBoard);
		outBoard.Write("Clara may come", "");
		EXPECT_TRUE(RunFramesUntil([] { return CanBeHit("Clara"); }, 60.0));
		outBoard.Write("Clara can be hit", "");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 60.0));
	});
	for (const char* name : {"Anna", "Boris"})
	{
		processes.AddHelper(name, [name](Board& outBoard) {
			PlacedMatch::Join(outBoard, name);
			RunFrames(200.0);
		});
	}
	processes.Add("Clara before", BeThereBefore);
	processes.Add("Clara", [](Board& outBoard) {
		RunFramesUntilWritten(outBoard, "Clara may come", 100.0);
		SetFrameRate(60.0);
		NextGameHandler::IsRejoinedMatch = true;
		PlacedMatch::Join(outBoard, "Clara");
		double start = 0.0;
		double seen = 0.0;
		double armed = 0.0;
		const auto note = [](double& outTime, bool inIsSo) {
			outTime = outTime == 0.0 && inIsSo ? engine::Time::Now() : outTime;
		};
		const auto isReady = [&] {
			note(start, outBoard.Has("Clara can be hit"));
			note(seen, CountBodies() >= ALL_OTHERS);
			note(armed, GunInHand() != nullptr);
			return start > 0.0 && seen > 0.0 && armed > 0.0;
		};
		EXPECT_TRUE(RunFramesUntil(isReady, 60.0)) << CountBodies() << " others are there";
		EXPECT_LE(seen, armed);
		std::printf("After Clara could be hit she saw all others in %.2f s and had her gun in %.2f s\n", seen - start,
		            armed - start);
		outBoard.Write("done", "");
	});
	processes.Run();
}

// The server has kept no data of such a player, who selects a character like a new one.
TEST(LatecomerTest, PlayerWhoLeftInTheLobbyDrawsNoGunBeforeTheServerDoes)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		WritableAccount::Title.GameSettings.CharacterSelectionSecs = 1;
		GameServer::Start(outBoard);
		ASSERT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 2; }, 20.0));
		outBoard.Write("Clara may go", "");
		ASSERT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 20.0));
		engine::Network::LoadScene(NetScenes::HarborBank);
		const auto isRound = [] {
			GameModeBase* mode = GameManager::CurrentGameMode();
			if (mode != nullptr && mode->GameState() == GameModeBase::GameModeState::WaitingForRound)
			{
				mode->SetSecondsLeft(0);
			}
			return mode != nullptr && mode->IsRound();
		};
		ASSERT_TRUE(RunFramesUntil(isRound, 40.0));
		outBoard.Write("Clara may come", "");
		RunFramesUntilWritten(outBoard, "armed", 60.0);
		const ClientHolder* clara = ClientManager::GetClient("Clara");
		ASSERT_TRUE(clara != nullptr && clara->m_PlayerSceneObject);
		const WeaponSelector& hands = *clara->m_PlayerSceneObject->GetComponent<PlayerGameData>()->WeaponSelector();
		const auto hasDrawn = [&] {
			return hands.GetCurrentWeaponController()->m_WeaponID == clara->m_PlayerData->m_BigWeapon.m_ID;
		};
		// Commands take some frames to arrive.
		EXPECT_TRUE(hasDrawn() || RunFramesUntil(hasDrawn, 0.2));
		outBoard.Write("done", "");
	});
	processes.AddHelper("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		RunFrames(200.0);
	});
	processes.Add("Clara before", BeThereBefore);
	processes.Add("Clara", [](Board& outBoard) {
		RunFramesUntilWritten(outBoard, "Clara may come", 100.0);
		NextGameHandler::IsRejoinedMatch = true;
		PlacedMatch::Join(outBoard, "Clara");
		const auto isArmed = [] { return GunInHand() != nullptr && GunInHand()->MagazineCapacity > 1; };
		EXPECT_TRUE(RunFramesUntil(isArmed, 60.0));
		outBoard.Write("armed", "");
		RunFramesUntilWritten(outBoard, "done", 10.0);
	});
	processes.Run();
}

TEST(LatecomerTest, CardReappearsWhenRejoiningDuringCharacterSelection)
{
	const auto isOnCard = [](const std::string& inId) {
		const auto cards = engine::FindComponents<TeamPlayerInfoHUD>();
		return std::any_of(cards.begin(), cards.end(),
		                   [&](const TeamPlayerInfoHUD* inCard) { return inCard->PlayFabID() == inId; });
	};
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 2, 12);
		RunFramesUntilWritten(outBoard, "done", 60.0);
	});
	processes.Add("Anna", [&](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		EXPECT_TRUE(RunFramesUntil([&] { return isOnCard("Clara"); }, 15.0));
		outBoard.Write("Clara may go", "");
		EXPECT_TRUE(RunFramesUntil([&] { return !isOnCard("Clara"); }, 5.0));
		outBoard.Write("Clara may come", "");
		EXPECT_TRUE(RunFramesUntil([&] { return isOnCard("Clara"); }, 10.0));
		outBoard.Write("done", "");
	});
	processes.Add("Clara before", BeThereBefore);
	processes.Add("Clara", [](Board& outBoard) {
		RunFramesUntilWritten(outBoard, "Clara may come", 60.0);
		PlacedMatch::Join(outBoard, "Clara");
		RunFramesUntilWritten(outBoard, "done", 30.0);
	});
	processes.Run();
}

TEST(LatecomerTest, CardsShowTheBotsThatStayWhenAPlayerJoinsLateAndLeaves)
{
	const auto readCards = [] {
		std::set<std::string> ids;
		for (const TeamPlayerInfoHUD* card : engine::FindComponents<TeamPlayerInfoHUD>())
		{
			ids.insert(card->PlayFabID());
		}
		ids.erase(""); // the player's own
		return ids;
	};
	const auto readBotsBeside = [readCards](const std::string& inTeammate) {
		EXPECT_TRUE(RunFramesUntil([&] { return readCards().contains(inTeammate); }, 15.0));
		RunFrames(0.5);
		std::set<std::string> bots = readCards();
		bots.erase(inTeammate);
		return testing::PrintToString(bots);
	};
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) { PlacedMatch::RunUntilPlaced(outBoard, 1, 12); });
	processes.Add("Anna", [&](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		EXPECT_TRUE(RunFramesUntil([&] { return readCards().size() == 3; }, 15.0));
		const std::set<std::string> bots = readCards();
		outBoard.Write("Clara may come", "");
		outBoard.Write("Anna's view", readBotsBeside("Clara"));
		RunFramesUntilWritten(outBoard, "Clara has gone", 10.0);
		EXPECT_TRUE(RunFramesUntil([&] { return readCards() == bots; }, 5.0));
	});
	processes.Add("Clara", [&](Board& outBoard) {
		RunFramesUntilWritten(outBoard, "Clara may come", 60.0);
		PlacedMatch::Join(outBoard, "Clara");
		outBoard.Write("Clara's view", readBotsBeside("Anna"));
		RunFramesUntilWritten(outBoard, "Anna's view", 10.0);
		engine::Network::Shutdown();
		RunFrames(0.5);
		outBoard.Write("Clara has gone", "");
	});
	const Board& board = processes.Run();
	EXPECT_EQ(board.Read("Clara's view"), board.Read("Anna's view"));
}

// Anna's own gun may finish loading after the heavy unit's, because it waits for an earlier request of the same asset.
TEST(LatecomerTest, FormerHeavyUnitIsSeenFiringItsOwnGunAgain)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		WritableAccount::Title.AbilityCustomData.Set("Gravebreaker", {.Duration = 15, .Cooldown = 2, .Amount = 500});
		PlacedMatch::RunUntilPlaced(outBoard, 2, [](ClassBuild& outBuild) {
			outBuild.AbilityType = AbilityType::Gravebreaker;
			outBuild.PrimaryID = WeaponDefs::WeaponID::M16;
		});
		outBoard.Write("Clara may go", "");
		ASSERT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 20.0));
		outBoard.Write("Anna is alone", "");
		KeepStillFor(60.0, outBoard);
	});
	processes.Add("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
		RunFramesUntilWritten(outBoard, "Anna is alone", 60.0);
		RunFrames(3.0);
		client.Hold(engine::KeyCode::F);
		RunFrames(2.0);
		client.Release(engine::KeyCode::F);
		outBoard.Write("Anna is heavy", "");
		const auto shootInBursts = [&] {
			client.Set(engine::KeyCode::MouseLeft, std::fmod(engine::Time::Now(), 1.0) < 0.5);
			return outBoard.Has("done");
		};
		EXPECT_TRUE(RunFramesUntil(shootInBursts, 60.0));
	});
	processes.Add("Clara before", BeThereBefore);
	processes.Add("Clara", [](Board& outBoard) {
		RunFramesUntilWritten(outBoard, "Anna is heavy", 60.0);
		NextGameHandler::IsRejoinedMatch = true;
		PlacedMatch::Join(outBoard, "Clara");
		ASSERT_TRUE(RunFramesUntil([] { return GameManager::Instance() != nullptr; }, 20.0));
		AssetManager::GetAssetFromResource<engine::Template>(
		    AssetManager::AssetType::Weapons, CharacterAttachments::WeaponAsset(WeaponDefs::WeaponID::M16),
		    LODDefs::LOD::High, AssetManager::Priority::Low, [](const std::shared_ptr<engine::Template>&) {});
		ASSERT_TRUE(RunFramesUntil([] { return PlacedMatch::FindBody("Anna") != nullptr; }, 20.0));
		const auto& bodies = *PlacedMatch::FindBody("Anna")->GetComponent<AssetLoader_3pvModel>();
		const auto isHeavy = [&] {
			return bodies.PlayerModelAbility() != nullptr && bodies.PlayerModelAbility()->IsActive();
		};
		ASSERT_TRUE(RunFramesUntil(isHeavy, 10.0));
		ASSERT_TRUE(RunFramesUntil([&] { return !isHeavy(); }, 30.0));
		const auto shoots = [&] {
			const auto* fire = bodies.PlayerModel()->GetComponentInChildren<MuzzleFlash>();
			return fire != nullptr && fire->GetComponent<engine::Renderer>()->IsEnabled();
		};
		EXPECT_TRUE(RunFramesUntil(shoots, 5.0));
		outBoard.Write("done", "");
	});
	processes.Run();
}

// Otherwise they would look down from the sky for a second, and could be shot before they can act.
TEST(LatecomerTest, RejoiningPlayerIsPlacedAtOnceAndProtectedUntilArmed)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 2);
		outBoard.Write("Clara may go", "");
		ASSERT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 1; }, 20.0));
		outBoard.Write("Anna is alone", "");
		const auto isHurt = [] {
			PlacedMatch::StopBotBrains();
			const ClientHolder* clara = ClientManager::GetClient("Clara");
			if (clara == nullptr || !clara->m_PlayerSceneObject)
			{
				return false;
			}
			auto& status = *clara->m_PlayerSceneObject->GetComponent<HumanStatus>();
			status.DoDamage(1.0f, DestructionDefs::DamageType::ShotSmall, nullptr);
			return status.ActualHP() + status.ActualSP() < status.MaximumHP() + status.MaximumSP();
		};
		EXPECT_TRUE(RunFramesUntil([&] { return isHurt() || outBoard.Has("armed"); }, 20.0));
		EXPECT_TRUE(outBoard.Has("armed")) << "hurt before";
		EXPECT_TRUE(RunFramesUntil(isHurt, 1.0)) << "the protection ends";
		outBoard.Write("done", "");
	});
	processes.AddHelper("relay", [](Board& outBoard) { LossyRelay{.Delay = 0.1}.Run(outBoard); });
	processes.Add("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		RunFramesUntilWritten(outBoard, "Anna is alone", 60.0);
		const auto glows = [] {
			const SceneObject* clara = PlacedMatch::FindBody("Clara");
			const auto skins = clara != nullptr ? clara->GetComponentsInChildren<engine::Renderer>()
			                                    : std::vector<engine::Renderer*>();
			return std::any_of(skins.begin(), skins.end(), [](const engine::Renderer* inSkin) {
				return inSkin->SharedMaterial() != nullptr &&
				       inSkin->SharedMaterial()->IsKeywordEnabled("INVULNERABILITY_ON");
			});
		};
		EXPECT_TRUE(RunFramesUntil([&] { return glows() || outBoard.Has("armed"); }, 60.0));
		EXPECT_TRUE(glows()) << "others must see the protection";
		RunFramesUntilWritten(outBoard, "done", 100.0);
	});
	processes.Add("Clara before", BeThereBefore);
	processes.Add("Clara", [](Board& outBoard) {
		RunFramesUntilWritten(outBoard, "Anna is alone", 60.0);
		NextGameHandler::IsRejoinedMatch = true;
		const ScriptedClient& client = PlacedMatch::Join(outBoard, "Clara", "relay");
		ASSERT_TRUE(RunFramesUntil([&] { return client.Body() != nullptr; }, 20.0));
		EXPECT_TRUE(RunFramesUntil([&] { return client.Body()->Position().Y < HIDING_HEIGHT; }, 0.5));
		const auto& data = *client.Body()->GetComponent<PlayerGameData>();
		EXPECT_TRUE(RunFramesUntil([&] { return data.IsPlayerReady() && !data.IsChangingWeapon(); }, 10.0));
		outBoard.Write("armed", "");
		RunFramesUntilWritten(outBoard, "done");
	});
	processes.Run();
}
