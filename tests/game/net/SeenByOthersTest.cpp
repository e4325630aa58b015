// What clients see of other players and of bots, through a real server: aiming, walking, turning, death and respawn.

#include "apps/scripted/ScriptedClient.h"
#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/frame/Frame.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "game/ai/controllers/DissolvingHumanStatus.h"
#include "game/ai/controllers/SoldierController.h"
#include "game/backend/title/TitleRecords.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/appearance/MaskEquipAnimator.h"
#include "game/characters/health/DissolvingUtilities.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/pools/PooledParticle.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/player/control/PlayerController.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/settings/options/VideoSettings.h"
#include "game/weapons/bots/AIAbilities.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <stdexcept>
#include <thread>

using DestructionDefs::DamageType;
using engine::BodyBone;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;
using Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader;
using PlacedMatch::ALLEY;
using PlacedMatch::FindBody;

namespace
{

const Vector3 STAGE = ALLEY + Vector3(0.0f, 0.0f, 5.0f);
constexpr AbilityCustomData LONG_HEAVY{.Duration = 60, .Cooldown = 2, .Amount = 500};

// Runs frames until another process has written the key.
void Await(const Board& inBoard, const char* inKey)
{
	ASSERT_TRUE(RunFramesUntil([&] { return inBoard.Has(inKey); }, 60.0)) << inKey;
}

// On the server: places Anna and Boris, and waits until their weapons are loaded everywhere.
void RunUntilArmed(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 2);
	RunFrames(4.0);
	outBoard.Write("placed", "");
}

float ChestPitch(const engine::Animator& inAnimator)
{
	return std::asin(inAnimator.Bone(BodyBone::Chest)->Forward().Y) * engine::RADIANS_TO_DEGREES;
}

bool HasHeavyShape(const engine::SceneObject& inBody)
{
	const auto& loader = *inBody.GetComponent<AssetLoader_3pvModel>();
	return loader.PlayerModelAbility() != nullptr && loader.PlayerModelAbility()->IsActive();
}

// --- A bot, on the server ---

engine::SceneObject* FindEnemyBot(const PlayerGameData& inPlayer)
{
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		if (bot->m_Side != inPlayer.MultiplayerSide() && bot->m_AICharacterSceneObject)
		{
			return bot->m_AICharacterSceneObject.Get();
		}
	}
	return nullptr;
}

// Bots can appear some frames after the players.
engine::SceneObject& WaitForEnemyBotOf(const engine::SceneObject& inPlayer)
{
	engine::SceneObject* bot = nullptr;
	RunFramesUntil([&] { return (bot = FindEnemyBot(*inPlayer.GetComponent<PlayerGameData>())) != nullptr; }, 20.0);
	if (bot == nullptr)
	{
		throw std::runtime_error("The match has no bot on the other side");
	}
	return *bot;
}

void KillWithGrenade(engine::SceneObject& outBot)
{
	auto& status = *outBot.GetComponent<HumanStatus>();
	const HitInfo hit(nullptr, nullptr, outBot.Position() + Vector3::Up(), Vector3::Up(), Vector3::Up(),
	                  WeaponDefs::WeaponID::FragGrenade);
	status.DoDamage(status.ActualSP() + status.ActualHP() + status.MaximumHP(), DamageType::Explosion, &hit);
}

void LeadBot(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1, AbilityType::Bulldozer, LONG_HEAVY);
	engine::SceneObject& anna = *FindBody("Anna");
	engine::SceneObject& bot = WaitForEnemyBotOf(anna);
	SpawningPolicy::SetStartingPositionAndRotation(*anna.GetComponent<PlayerController>(), 0.0f, ALLEY);
	bot.SetPose(STAGE, engine::Quaternion::FromEuler({0.0f, 180.0f, 0.0f}));
	RunFrames(5.0); // until all clothes and weapons are loaded everywhere
	outBoard.Write("stands", "");
	Await(outBoard, "has seen him stand");

	engine::SceneObject& high = engine::SceneObject::Create("High");
	high.SetPosition(STAGE + Vector3(0.0f, 7.0f, -5.0f));
	// As the bot's brain would do.
	using LookTransform = ResourceInstance<engine::Ref<engine::SceneObject>>;
	static_cast<LookTransform&>(bot.GetComponent<SoldierController>()->ResourcesSpecific().LookTransform)
	    .SetValue(high);
	outBoard.Write("aims", "");
	Await(outBoard, "has seen him aim");

	const auto walk = [&] {
		bot.GetComponent<engine::Animator>()->SetFloat("Speed", 2.0f);
		bot.SetPosition(bot.Position() + bot.Forward() * (2.0f / 30.0f));
		return outBoard.Has("has heard him walk");
	};
	EXPECT_TRUE(RunFramesUntil(walk, 5.0));
	bot.GetComponent<engine::Animator>()->SetFloat("Speed", 0.0f);
	const auto fall = [&] {
		bot.SetPosition(STAGE + Vector3::Up() * 2.0f);
		return outBoard.Has("has seen him fall");
	};
	EXPECT_TRUE(RunFramesUntil(fall, 5.0));

	auto& ability = *engine::Template::Load("Abilities/AI_Bulldozer").Instantiate(&bot)->GetComponent<AIAbilityBase>();
	ability.SetupAbility(AbilityType::Bulldozer);
	ability.Holder().SetActive(true);
	ability.Execute();
	Await(outBoard, "has seen him heavy");
	const engine::SceneObject& gun = bot.GetComponentInChildren<ShooterBase3PV>()->Holder();
	const Vector3 held = gun.Position();
	KillWithGrenade(bot);
	RunFrames(0.1);
	EXPECT_EQ(gun.Parent(), nullptr);
	EXPECT_LT(engine::Distance(gun.Position(), held), 0.2f) << "it drops from the hands, not from the body";
	Await(outBoard, "done");
}

// --- The same bot on a client ---

engine::SceneObject* BotOnStage()
{
	for (const HumanAnimator* bot : engine::FindComponents<HumanAnimator>())
	{
		if (engine::Distance(bot->Holder().Position(), STAGE) < 1.0f)
		{
			return &bot->Holder();
		}
	}
	return nullptr;
}

void SeeBot(Board& outBoard)
{
	// Aiming only bends bodies that are rendered.
	engine::WindowOptions window;
	window.Width = 160;
	window.Height = 90;
	window.IsOffscreen = true;
	engine::Window::Open(window);
	engine::Frame::SetRenderingEnabled(false);
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	Settings::VideoSettings::m_Ragdoll.SetValue(true); // regardless of the machine's quality settings
	Await(outBoard, "stands");
	client.LookAt(STAGE + Vector3(0.0f, 1.2f, 0.0f));
	ASSERT_TRUE(RunFramesUntil([] { return BotOnStage() != nullptr; }, 20.0));
	engine::SceneObject& bot = *BotOnStage();
	const auto& own = *bot.GetComponent<engine::Animator>();
	const auto look = [&] {
		engine::Frame::SetRenderingEnabled(true);
		RunFrames(0.6);
		engine::Frame::SetRenderingEnabled(false);
		return ChestPitch(own);
	};
	const float level = look();
	outBoard.Write("has seen him stand", "");
	Await(outBoard, "aims");
	RunFrames(0.5);
	EXPECT_GT(look() - level, 20.0f) << "the gun follows the view direction";
	outBoard.Write("has seen him aim", "");

	const auto& steps = *TransformUtilities::FindDeepChild(bot, "Steps")->GetComponent<engine::AudioSource>();
	EXPECT_TRUE(RunFramesUntil([&] { return steps.IsPlaying(); }, 5.0));
	outBoard.Write("has heard him walk", "");
	EXPECT_TRUE(RunFramesUntil([&] { return own.GetBool("Fall"); }, 5.0));
	outBoard.Write("has seen him fall", "");
	EXPECT_TRUE(RunFramesUntil([&] { return !own.GetBool("Fall"); }, 5.0));

	ASSERT_TRUE(RunFramesUntil([&] { return HasHeavyShape(bot); }, 20.0));
	const auto& loader = *bot.GetComponent<AssetLoader_3pvModel>();
	RunFrames(1.0);
	EXPECT_GT(ChestPitch(*loader.PlayerAbilityAnimator()) - level, 20.0f);
	int bursts = 0;
	bot.GetComponent<DissolvingHumanStatus>()->OnBodyDisposing.Add([&](bool inIsBurst) { bursts += inIsBurst; });
	outBoard.Write("has seen him heavy", "");
	auto& status = *bot.GetComponent<HumanStatus>();
	ASSERT_TRUE(RunFramesUntil([&] { return status.IsDeath(); }, 20.0));
	status.ApplyForce(1.0f, nullptr); // a late bullet starts the ragdoll of both models
	RunFrames(0.2);
	EXPECT_EQ(bursts, 1) << "dismembered by the grenade";
	EXPECT_TRUE(bot.GetComponent<RagdollController>()->RagdollActive());
	EXPECT_TRUE(loader.PlayerModelAbilityController()->RagdollActive());

	// After the respawn, the bot has its normal body again.
	ASSERT_TRUE(RunFramesUntil([&] { return !status.IsDeath(); }, 60.0));
	EXPECT_FALSE(RunFramesUntil([&] { return own.GetBool("Fall"); }, 2.0)) << "from the sky, where dead bots are kept";
	EXPECT_FALSE(HasHeavyShape(bot));
	EXPECT_TRUE(own.IsRunning());
	EXPECT_FALSE(bot.GetComponent<RagdollController>()->RagdollActive());
	EXPECT_NE(own.GetInteger("Weapon_ID"), static_cast<int>(WeaponDefs::WeaponID::Bulldozer));
	EXPECT_GT(own.Bone(BodyBone::Head)->Position().Y, bot.Position().Y + 1.2f);
	outBoard.Write("done", "");
}

} // namespace

TEST(SeenByOthersTest, BotAimsWalksDiesAndRespawnsNormally)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", LeadBot);
	processes.Add("Anna", SeeBot);
	processes.Run();
}

TEST(SeenByOthersTest, BotKilledWhileReloadingDoesNotReloadAfterRespawning)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1);
		engine::SceneObject& bot = WaitForEnemyBotOf(*FindBody("Anna"));
		bot.SetPosition(STAGE);
		auto& animator = *bot.GetComponent<engine::Animator>();
		animator.SetBool("Reload", true);
		Await(outBoard, "has seen it reload");
		bot.GetComponent<HumanStatus>()->ForceDeath(-1.0f, DamageType::Script, nullptr);
		Await(outBoard, "has seen it fall");
		animator.SetBool("Reload", false);
		Await(outBoard, "done");
	});
	processes.Add("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		Settings::VideoSettings::m_Ragdoll.SetValue(true); // regardless of the machine's quality settings
		ASSERT_TRUE(RunFramesUntil([] { return BotOnStage() != nullptr; }, 60.0));
		const engine::SceneObject& bot = *BotOnStage();
		const auto& animator = *bot.GetComponent<engine::Animator>();
		EXPECT_TRUE(RunFramesUntil([&] { return animator.GetBool("Reload"); }, 5.0));
		outBoard.Write("has seen it reload", "");
		auto& status = *bot.GetComponent<HumanStatus>();
		ASSERT_TRUE(RunFramesUntil([&] { return status.IsDeath(); }, 20.0));
		status.ApplyForce(1.0f, nullptr); // starts the ragdoll at once
		EXPECT_TRUE(bot.GetComponent<RagdollController>()->RagdollActive());
		outBoard.Write("has seen it fall", "");
		ASSERT_TRUE(RunFramesUntil([&] { return !status.IsDeath(); }, 20.0));
		EXPECT_FALSE(animator.GetBool("Reload"));
		outBoard.Write("done", "");
	});
	processes.Run();
}

// After an interruption of the connection, both changes arrive together.
TEST(SeenByOthersTest, BotRespawningAsAHeavyUnitHidesItsNormalBody)
{
	using WeaponDefs::WeaponID;
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1);
		engine::SceneObject& bot = WaitForEnemyBotOf(*FindBody("Anna"));
		bot.SetPosition(STAGE);
		auto& weapons = *bot.GetComponent<Weapon3PVManipulatorWithLoader>();
		weapons.SetWeaponToUse(WeaponID::Bulldozer);
		Await(outBoard, "has seen it heavy");
		weapons.SetWeaponToUse(weapons.m_MainWeaponToUse);
		Await(outBoard, "has seen it as itself");
		auto& status = *bot.GetComponent<HumanStatus>();
		status.ForceDeath(-1.0f, DamageType::Script, nullptr);
		status.OnReset.Add([&] { weapons.SetWeaponToUse(WeaponID::Bulldozer); });
		Await(outBoard, "done");
	});
	processes.Add("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		ASSERT_TRUE(RunFramesUntil([] { return BotOnStage() != nullptr; }, 60.0));
		const engine::SceneObject& bot = *BotOnStage();
		ASSERT_TRUE(RunFramesUntil([&] { return HasHeavyShape(bot); }, 10.0));
		outBoard.Write("has seen it heavy", "");
		ASSERT_TRUE(RunFramesUntil([&] { return !HasHeavyShape(bot); }, 10.0));
		outBoard.Write("has seen it as itself", "");
		const auto& body = *bot.Find("Body")->GetComponent<engine::Renderer>();
		ASSERT_TRUE(RunFramesUntil([&] { return !body.IsEnabled(); }, 10.0)) << "the normal body has dissolved";
		ASSERT_TRUE(RunFramesUntil([&] { return HasHeavyShape(bot); }, 20.0));
		RunFrames(0.5);
		EXPECT_FALSE(body.IsEnabled());
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(SeenByOthersTest, BotMovesItsHandsWhilePlacingADrill)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1);
		const auto& bots = GameModeAIManager::Instance()->GetAllAIs();
		const auto bot = std::ranges::find(bots, MultiplayerDefs::Side::SideRed, &BotHolder::m_Side);
		ASSERT_NE(bot, bots.end());
		engine::SceneObject& body = *(*bot)->m_AICharacterSceneObject;
		const engine::SceneObject& drill = GameManager::CurrentGameMode()->ChosenDrills().front()->Holder();
		body.SetPose(drill.Position() - drill.Forward() * 1.3f, drill.Rotation());
		Await(outBoard, "has seen it work");
		body.SetRotation(engine::Quaternion::LookRotation(-drill.Forward()));
		Await(outBoard, "done");
	});
	processes.Add("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		const auto isAnyWorking = [] {
			return std::ranges::any_of(engine::FindComponents<HumanAnimator>(), [](const HumanAnimator* inBot) {
				return inBot->GetComponent<engine::Animator>()->GetInteger("POI") == 1;
			});
		};
		EXPECT_TRUE(RunFramesUntil(isAnyWorking, 60.0));
		outBoard.Write("has seen it work", "");
		EXPECT_TRUE(RunFramesUntil([&] { return !isAnyWorking(); }, 2.0)) << "it has turned away";
		outBoard.Write("done", "");
	});
	processes.Run();
}

// --- Players ---

namespace
{

const engine::Animator& ShownAnimator(const engine::SceneObject& inBody)
{
	const auto& loader = *inBody.GetComponent<AssetLoader_3pvModel>();
	return HasHeavyShape(inBody) ? *loader.PlayerAbilityAnimator() : *loader.PlayerAnimator();
}

bool IsIn(const engine::Animator& inAnimator, const char* inState)
{
	return inAnimator.CurrentState(0).FullPathHash == engine::AnimationHash(inState) ||
	       inAnimator.NextState(0).FullPathHash == engine::AnimationHash(inState);
}

void ActAsHeavyHeister(Board& outBoard)
{
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	Await(outBoard, "placed");
	client.LookAt(client.Body()->Position() + Vector3(0.0f, 1.6f, 10.0f));
	RunFrames(1.0);
	outBoard.Write("turns", "");
	client.LookAt(std::nullopt);
	client.Hold(engine::KeyCode::Z);
	RunFrames(0.2);
	client.Release(engine::KeyCode::Z);
	Await(outBoard, "has seen her turn");

	client.Hold(engine::KeyCode::F);
	RunFrames(0.5);
	client.Release(engine::KeyCode::F);
	Await(outBoard, "has seen her heavy");
	client.LookAt(client.Body()->Position() + Vector3(0.0f, 9.0f, 9.0f));
	Await(outBoard, "has seen her aim");

	client.Hold(engine::KeyCode::MouseLeft);
	RunFrames(1.0);
	client.GoTo(client.Body()->Position() + Vector3(0.0f, 0.0f, 40.0f));
	Await(outBoard, "has seen her walk");
	client.Stop();
	client.Release(engine::KeyCode::MouseLeft);
	Await(outBoard, "done");
}

void SeeHeavyHeister(Board& outBoard)
{
	PlacedMatch::Join(outBoard, "Boris");
	Await(outBoard, "turns");
	const engine::SceneObject& anna = *FindBody("Anna");
	const auto turns = [&] {
		const engine::Animator& body = ShownAnimator(anna);
		return IsIn(body, "Base Layer.Turn_Left") || IsIn(body, "Base Layer.Turn_Right");
	};
	EXPECT_TRUE(RunFramesUntil(turns, 3.0));
	outBoard.Write("has seen her turn", "");
	ASSERT_TRUE(RunFramesUntil([&] { return HasHeavyShape(anna); }, 20.0));
	RunFrames(1.0);
	const float level = ChestPitch(ShownAnimator(anna));
	outBoard.Write("has seen her heavy", "");
	EXPECT_TRUE(RunFramesUntil([&] { return ChestPitch(ShownAnimator(anna)) > level + 25.0f; }, 5.0));
	outBoard.Write("has seen her aim", "");
	const auto walksAndFires = [&] {
		const engine::Animator& body = ShownAnimator(anna);
		return body.GetBool("Shoot") && body.GetFloat("Speed") > 1.0f && IsIn(body, "Base Layer.Locomotion");
	};
	EXPECT_TRUE(RunFramesUntil(walksAndFires, 10.0)) << "walks upright and fires";
	const auto& steps = *TransformUtilities::FindDeepChild(anna, "Steps")->GetComponent<engine::AudioSource>();
	EXPECT_TRUE(RunFramesUntil([&] { return steps.IsPlaying(); }, 3.0)) << "the heavy unit's footsteps are audible";
	outBoard.Write("has seen her walk", "");

	auto& status = *anna.GetComponent<HumanStatus>();
	ASSERT_TRUE(RunFramesUntil([&] { return status.IsDeath(); }, 20.0));
	status.ApplyForce(1.0f, nullptr); // starts the ragdoll at once
	RunFrames(0.1);
	ASSERT_TRUE(anna.GetComponent<AssetLoader_3pvModel>()->PlayerModelAbilityController()->RagdollActive());
	// The ragdoll doesn't simulate this bone.
	const engine::SceneObject& spine = *ShownAnimator(anna).Bone(BodyBone::Spine);
	const engine::Quaternion fallen = spine.LocalRotation();
	RunFrames(0.5);
	EXPECT_LT(engine::Angle(spine.LocalRotation(), fallen), 1.0f) << "the spine of a dead character doesn't twist";
	outBoard.Write("done", "");
}

} // namespace

TEST(SeenByOthersTest, HeavyHeisterTurnsAimsWalksAndDies)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 2, AbilityType::Gravebreaker, LONG_HEAVY);
		RunFrames(3.0);
		outBoard.Write("placed", "");
		Await(outBoard, "has seen her walk");
		FindBody("Anna")->GetComponent<PlayerStatus>()->DoDamage(5000.0f, DamageType::Script, nullptr);
		Await(outBoard, "done");
	});
	processes.Add("Anna", ActAsHeavyHeister);
	processes.Add("Boris", SeeHeavyHeister);
	processes.Run();
}

// On a slow machine, the heavy model may be loaded only after the player has died.
TEST(SeenByOthersTest, HeavyHeisterKilledBeforeTheModelLoadsIsVisibleAfterRespawning)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 2, AbilityType::Gravebreaker, LONG_HEAVY);
		RunFrames(3.0);
		outBoard.Write("placed", "");
		Await(outBoard, "has seen her");
		const engine::SceneObject& anna = *FindBody("Anna");
		anna.GetComponent<PlayerGameData>()->WeaponSelector()->SelectWeapon(WeaponDefs::WeaponID::Gravebreaker, true);
		anna.GetComponent<PlayerStatus>()->ForceDeath(-1.0f, DamageType::Script, nullptr);
		Await(outBoard, "done");
	});
	processes.AddHelper("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		RunFrames(200.0);
	});
	processes.Add("Boris", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Boris");
		Await(outBoard, "placed");
		const engine::SceneObject& anna = *FindBody("Anna");
		const auto& loader = *anna.GetComponent<AssetLoader_3pvModel>();
		outBoard.Write("has seen her", "");
		const auto& status = *anna.GetComponent<HumanStatus>();
		ASSERT_TRUE(RunFramesUntil([&] { return status.IsDeath(); }, 20.0));
		EXPECT_EQ(loader.PlayerModelAbility(), nullptr);
		EXPECT_TRUE(RunFramesUntil([&] { return HasHeavyShape(anna); }, 3.0));
		// Dead bodies are moved out of sight after a delay in real time.
		std::this_thread::sleep_for(std::chrono::duration<float>(DissolvingUtilities::SEND_TO_SKY_DELAY));
		ASSERT_TRUE(RunFramesUntil([&] { return !status.IsDeath() && !HasHeavyShape(anna); }, 20.0));
		RunFrames(0.5);
		EXPECT_LT(engine::Distance(ShownAnimator(anna).Bone(BodyBone::Head)->Position(), anna.Position()), 2.5f);
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(SeenByOthersTest, SkinsAreVisibleOnOwnAndOtherPlayersEquipment)
{
	using Slot = ClassBuild::LevelIndices;
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 2, [](ClassBuild& outBuild) {
			const bool isPolice =
			    MultiplayerDefs::GetSideFromCharacter(outBuild.PlayerCharacter) == MultiplayerDefs::Side::SideBlue;
			outBuild.SkinIDs[static_cast<std::size_t>(Slot::Primary)] = 2;
			outBuild.SkinIDs[static_cast<std::size_t>(Slot::Armor)] = isPolice ? 21 : 11;
		});
		Await(outBoard, "done");
	});
	processes.AddHelper("Boris", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Boris");
		RunFrames(200.0);
	});
	processes.Add("Anna", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Anna");
		const auto wears = [](const char* inName, const std::string& inSkin) {
			const engine::SceneObject* body = FindBody(inName);
			const auto renderers = body != nullptr ? body->GetComponentsInChildren<engine::Renderer>(true)
			                                       : std::vector<engine::Renderer*>();
			return std::any_of(renderers.begin(), renderers.end(), [&](const engine::Renderer* inRenderer) {
				return inRenderer->SharedMaterial() != nullptr && inRenderer->SharedMaterial()->Name() == inSkin;
			});
		};
		for (const auto& [name, skin] :
		     {std::pair("Anna", "HeldWeapon_2"), std::pair("Boris", "Weapon_2"), std::pair("Boris", "ArmorCop_21")})
		{
			EXPECT_TRUE(RunFramesUntil([&, name = name, skin = skin] { return wears(name, skin); }, 60.0))
			    << name << "'s " << skin;
		}
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(SeenByOthersTest, PlayerPutsTheMaskOnDespiteJumping)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 2,
		                            [](ClassBuild& outBuild) { outBuild.MaskID = MaskDefs::MaskID::SwatCrime; });
		Await(outBoard, "done");
	});
	processes.AddHelper("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
		RunFramesUntil(&GameManager::IsGameRunning, 60.0);
		RunFrames(0.5);
		client.Hold(engine::KeyCode::Space);
		RunFrames(200.0);
	});
	processes.Add("Boris", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Boris");
		const auto isBodyLoaded = [] {
			const engine::SceneObject* anna = FindBody("Anna");
			return anna != nullptr && anna->GetComponent<AssetLoader_3pvModel>()->PlayerModel() != nullptr;
		};
		ASSERT_TRUE(RunFramesUntil(isBodyLoaded, 60.0));
		const engine::SceneObject& anna = *FindBody("Anna");
		EXPECT_TRUE(ShownAnimator(anna).GetBool("Unarmed")) << "no weapon is loaded yet";
		ASSERT_TRUE(RunFramesUntil(&GameManager::IsGameRunning, 60.0));
		bool isMasked = false;
		anna.GetComponentInChildren<MaskEquipAnimator>(true)->OnCharacterMaskEquipped.Add([&] { isMasked = true; });
		ASSERT_TRUE(RunFramesUntil([&] { return ShownAnimator(anna).GetBool("Jump"); }, 1.0));
		EXPECT_TRUE(RunFramesUntil([&] { return isMasked; }, 3.0));
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(SeenByOthersTest, PlayerLowersTheRifleBeforeThePistolAppears)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		RunUntilArmed(outBoard);
		Await(outBoard, "done");
	});
	processes.AddHelper("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
		Await(outBoard, "placed");
		client.Hold(engine::KeyCode::Digit2);
		RunFrames(200.0);
	});
	processes.Add("Boris", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Boris");
		Await(outBoard, "placed");
		const engine::SceneObject& anna = *FindBody("Anna");
		const auto handHeight = [&] { return ShownAnimator(anna).Bone(BodyBone::RightHand)->Position().Y; };
		const auto* rifle = anna.GetComponentInChildren<ShooterBase3PV>();
		ASSERT_NE(rifle, nullptr);
		const float raised = handHeight();
		ASSERT_TRUE(RunFramesUntil([&] { return anna.GetComponentInChildren<ShooterBase3PV>() != rifle; }, 5.0));
		EXPECT_LT(handHeight(), raised - 0.1f);
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(SeenByOthersTest, PlayerIsHeardReloadingUntilDeath)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		RunUntilArmed(outBoard);
		Await(outBoard, "has heard her");
		FindBody("Anna")->GetComponent<PlayerStatus>()->ForceDeath(-1.0f, DamageType::Script, nullptr);
		Await(outBoard, "done");
	});
	processes.AddHelper("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
		Await(outBoard, "placed");
		client.Hold(engine::KeyCode::MouseLeft);
		RunFrames(0.5);
		client.Release(engine::KeyCode::MouseLeft);
		client.Hold(engine::KeyCode::R);
		RunFrames(200.0);
	});
	processes.Add("Boris", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Boris");
		Await(outBoard, "placed");
		engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
		int reloads = 0;
		bool isCutOff = false;
		engine::AudioOutput::OnPlayback.Add([&](const engine::SoundEvent& inEvent) {
			const bool isReload = inEvent.Clip.Name().ends_with("_reload");
			reloads += isReload && inEvent.IsBeginning();
			isCutOff |= isReload && inEvent.IsCutOff();
		});
		const engine::SceneObject& anna = *FindBody("Anna");
		ASSERT_TRUE(RunFramesUntil([&] { return ShownAnimator(anna).GetBool("Reload"); }, 5.0));
		RunFrames(1.0);
		EXPECT_EQ(reloads, 1);
		EXPECT_FALSE(isCutOff);
		outBoard.Write("has heard her", "");
		ASSERT_TRUE(RunFramesUntil([&] { return anna.GetComponent<HumanStatus>()->IsDeath(); }, 5.0));
		RunFrames(0.1);
		EXPECT_TRUE(isCutOff);
		outBoard.Write("done", "");
	});
	processes.Run();
}

// A short outage delays the request for the reload until the server has changed the weapon.
TEST(SeenByOthersTest, PlayerWhoSwitchesDuringAReloadDoesNotReloadTheNextWeapon)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		RunUntilArmed(outBoard);
		Await(outBoard, "done");
		const engine::SceneObject& anna = *FindBody("Anna");
		const WeaponController* rifle =
		    anna.GetComponentInChildren<WeaponSelector>()->FindWeaponController(WeaponDefs::WeaponID::Selenko);
		EXPECT_EQ(rifle->WeaponItem()->AmmoCount(), rifle->WeaponItem()->MagazineCapacity) << "the request was lost";
	});
	processes.AddHelper("relay", [](Board& outBoard) {
		LossyRelay{.IsCut = [&] { return outBoard.ReadNumber("cut") > 0.0; }}.Run(outBoard);
	});
	processes.AddHelper("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "relay");
		Await(outBoard, "placed");
		client.Hold(engine::KeyCode::MouseLeft);
		RunFrames(0.5);
		client.Release(engine::KeyCode::MouseLeft);
		RunFrames(0.5);
		outBoard.Write("cut", 1);
		client.Hold(engine::KeyCode::R);
		RunFrames(0.07);
		client.Hold(engine::KeyCode::Digit2);
		RunFrames(0.13);
		outBoard.Write("cut", 0);
		RunFrames(200.0);
	});
	processes.Add("Boris", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Boris");
		Await(outBoard, "placed");
		const engine::SceneObject& anna = *FindBody("Anna");
		const auto* rifle = anna.GetComponentInChildren<ShooterBase3PV>();
		ASSERT_TRUE(RunFramesUntil([&] { return anna.GetComponentInChildren<ShooterBase3PV>() != rifle; }, 5.0));
		EXPECT_FALSE(RunFramesUntil([&] { return ShownAnimator(anna).GetBool("Reload"); }, 2.0));
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(SeenByOthersTest, PlayerKilledInAJumpFallsToTheGround)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1);
		const engine::SceneObject& anna = *FindBody("Anna");
		RunFrames(1.0);
		const float ground = anna.Position().Y;
		outBoard.Write("placed", "");
		ASSERT_TRUE(RunFramesUntil([&] { return anna.Position().Y > ground + 0.4f; }, 5.0));
		anna.GetComponent<PlayerStatus>()->ForceDeath(-1.0f, DamageType::Script, nullptr);
		RunFrames(0.8);
		EXPECT_LT(anna.Position().Y, ground + 0.1f);
	});
	processes.AddHelper("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
		Await(outBoard, "placed");
		client.Hold(engine::KeyCode::Space);
		RunFrames(200.0);
	});
	processes.Run();
}

TEST(SeenByOthersTest, PlayerKilledBeforeAnInjectionDoesNotInjectWhileFalling)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 2, AbilityType::HealSelf, {.Cooldown = 1, .Amount = 80});
		const engine::SceneObject& anna = *FindBody("Anna");
		auto& status = *anna.GetComponent<PlayerStatus>();
		status.SetHPDoDamage(status.ActualHP() - 60.0f);
		RunFrames(4.0); // until all weapons are loaded everywhere
		outBoard.Write("placed", "");
		const auto& hands = *anna.GetComponentInChildren<WeaponSelector>();
		ASSERT_TRUE(RunFramesUntil([&] { return hands.IsChangingWeapon(); }, 10.0));
		status.ForceDeath(-1.0f, DamageType::Script, nullptr);
		Await(outBoard, "done");
	});
	processes.AddHelper("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
		Await(outBoard, "placed");
		client.Hold(engine::KeyCode::F);
		RunFrames(200.0);
	});
	processes.Add("Boris", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Boris");
		Await(outBoard, "placed");
		const engine::SceneObject& anna = *FindBody("Anna");
		const auto& status = *anna.GetComponent<HumanStatus>();
		ASSERT_TRUE(RunFramesUntil([&] { return status.IsDeath(); }, 10.0));
		const auto isHealing = [&] {
			return ShownAnimator(anna).GetBool("MediShot") ||
			       std::ranges::any_of(engine::FindComponents<PooledParticle>(), [](const PooledParticle* inEffect) {
				       return inEffect->Holder().Name() == "Healing" && inEffect->IsActivated();
			       });
		};
		EXPECT_FALSE(RunFramesUntil(isHealing, 1.0));
		outBoard.Write("done", "");
	});
	processes.Run();
}

// The client's commands name the pistol until it knows of the respawn.
TEST(SeenByOthersTest, PlayerWithAHighPingKeepsTheRifleAfterARespawn)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		RunUntilArmed(outBoard);
		const engine::SceneObject& anna = *FindBody("Anna");
		const auto& hands = *anna.GetComponentInChildren<WeaponSelector>();
		const auto holdsPistol = [&] {
			const WeaponController* held = hands.GetCurrentWeaponController();
			return held != nullptr && !hands.IsChangingWeapon() &&
			       WeaponDefs::GetWeaponSlot(held->m_WeaponID) == WeaponDefs::WeaponSlot::Small;
		};
		ASSERT_TRUE(RunFramesUntil(holdsPistol, 10.0));
		auto& status = *anna.GetComponent<PlayerStatus>();
		status.ForceDeath(-1.0f, DamageType::Script, nullptr);
		ASSERT_TRUE(RunFramesUntil([&] { return !status.IsDeath(); }, 30.0));
		EXPECT_FALSE(RunFramesUntil(holdsPistol, 2.0));
	});
	processes.AddHelper("relay", [](Board& outBoard) { LossyRelay{.Delay = 0.25}.Run(outBoard); });
	processes.AddHelper("Boris", [](Board& outBoard) {
		PlacedMatch::Join(outBoard, "Boris");
		RunFrames(200.0);
	});
	processes.AddHelper("Anna", [](Board& outBoard) {
		ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna", "relay");
		Await(outBoard, "placed");
		client.Hold(engine::KeyCode::Digit2);
		RunFrames(0.3);
		client.Release(engine::KeyCode::Digit2);
		RunFrames(200.0);
	});
	processes.Run();
}
