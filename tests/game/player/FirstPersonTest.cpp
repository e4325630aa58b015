#include "tests/game/player/FirstPersonScene.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Resources.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/voice/PlayerChatter.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/characters/voice/SpeechManager.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/bodies/OutlineCamera.h"
#include "game/player/control/PlayerController.h"
#include "game/player/shooters/ReloaderBase.h"
#include "game/player/viewmodel/WeaponMaterialFOVSetter.h"
#include "game/settings/controls/Controlls.h"
#include "game/weapons/explosives/GrenadeBullet.h"
#include "tests/support/AllocationCount.h"
#include "tests/support/OwnData.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <iterator>
#include <map>
#include <numeric>

using engine::KeyCode;
using engine::Vector3;
using WeaponDefs::WeaponID;

namespace
{

// All guns but those of the heavy units.
std::vector<WeaponID> CarriedGuns()
{
	std::vector<WeaponID> guns = WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Small);
	const std::vector<WeaponID> big = WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Big);
	std::remove_copy_if(big.begin(), big.end(), std::back_inserter(guns), &WeaponDefs::IsHeavyUnitsWeapon);
	return guns;
}

// A gamepad that counts its rumbles. The other devices are scripted.
class RumbleCounter final : public engine::InputSource
{
public:
	explicit RumbleCounter(ScriptedInput& outScript) : m_Script(outScript) { engine::Input::SetSource(this); }

	void Feed(engine::InputFeed& outFeed) override { m_Script.Feed(outFeed); }
	void Rumble(float, double) override { ++Count; }
	bool CanRumble() const override { return true; }

	int Count = 0;

private:
	ScriptedInput& m_Script;
};

// Puts an enemy there who doesn't move.
engine::SceneObject& PutEnemy(const Vector3& inPlace)
{
	if (TeamAIManager_Component::Instance() == nullptr)
	{
		engine::SceneObject::Create("Teams").AddComponent<TeamAIManager_Component>();
	}
	ReplaceData("templates/Target.xml", R"(<Object name="Target"><ObjectStatusWrapper/>
	<Object name="Brain"><HumanBrain_Component m_Type="DeltaSoldier" m_ChestTransform="../Chest" m_HeadTransform="../Chest"/></Object>
	<Object name="Chest" position="0 1.2 0" layer="17"><BoxCollider Size="0.5 2.4 0.3"/></Object>
</Object>)");
	engine::SceneObject& enemy = *engine::Template::Load("Target").Instantiate(inPlace, {});
	BasicBrain& brain = *enemy.GetComponentInChildren<HumanBrain_Component>()->GetBrain();
	brain.Side = MultiplayerDefs::Side::SideBlue;
	TeamAIManager_Component::Instance()->ChangeBrainSide(brain, TeamAIDefs::Side::Team2);
	return enemy;
}

PlayerChatterManager& AddVoices()
{
	engine::SceneObject& voices = engine::SceneObject::Create("Voices");
	voices.AddComponent<SpeechManager>();
	return voices.AddComponent<PlayerChatterManager>();
}

// Records which sounds of shots, reloads and empty guns begin or are cut off.
class GunSoundRecorder final : public engine::Trackable
{
public:
	GunSoundRecorder()
	{
		engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
		engine::AudioOutput::OnPlayback.Add(this, &GunSoundRecorder::Note);
	}
	~GunSoundRecorder() override { engine::AudioOutput::SetDevice(nullptr); }

	std::vector<std::string> TakeBegun() { return std::exchange(m_Begun, {}); }
	std::vector<std::string> TakeCutOff() { return std::exchange(m_CutOff, {}); }

private:
	void Note(const engine::SoundEvent& inEvent)
	{
		const std::string& name = inEvent.Clip.Name();
		if (!name.ends_with("_shot") && !name.ends_with("_reload") && name != "dry")
		{
			return;
		}
		if (inEvent.IsBeginning())
		{
			m_Begun.push_back(name + (std::fabs(inEvent.Pitch - 1.0f) > 0.001f ? " at another pitch" : ""));
		}
		else if (inEvent.IsCutOff())
		{
			m_CutOff.push_back(name);
		}
	}

	std::vector<std::string> m_Begun;
	std::vector<std::string> m_CutOff;
};

} // namespace

// Shot and reload sounds must neither interrupt each other nor change each other's pitch. The death of another
// character must not affect them either, and drawing the gun must not play them.
TEST(FirstPersonTest, ShotAndReloadSoundsPlayOnlyWhenFiringAndReloading)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::Paralyzer};
	GunSoundRecorder recorder;
	for (const WeaponID gun : {WeaponID::M16, WeaponID::Glock, WeaponID::Volkov10G})
	{
		SCOPED_TRACE(engine::EnumName(gun));
		const std::string name(engine::EnumName(gun));
		scene.Spawn(gun);
		recorder.TakeBegun();
		const auto fire = [&] {
			scene.Input.Press(KeyCode::MouseLeft, 0.05);
			RunSeconds(0.5);
		};
		fire();
		EXPECT_EQ(recorder.TakeBegun(), std::vector{name + "_shot"});
		scene.Input.Press(KeyCode::R, 0.1);
		RunSeconds(0.8);
		auto& victim = engine::SceneObject::Create("Victim").AddComponent<ObjectStatusWrapper>();
		victim.OnDestruction.Add([](float, DestructionDefs::DamageType, const HitInfo*) {});
		victim.DoDamage(1e6f, DestructionDefs::DamageType::Script, nullptr);
		RunSeconds(5.0);
		EXPECT_EQ(recorder.TakeBegun().size(), 1u);
		fire();
		EXPECT_EQ(recorder.TakeBegun(), std::vector{name + "_shot"});
		RunSeconds(3.0);
		EXPECT_EQ(recorder.TakeCutOff(), std::vector<std::string>());
		scene.Selector().SelectWeapon(WeaponID::Paralyzer, true);
		RunSeconds(1.0);
		scene.Selector().SelectWeapon(gun, true);
		RunSeconds(1.0);
		EXPECT_EQ(recorder.TakeBegun(), std::vector<std::string>());
	}
}

TEST(FirstPersonTest, EveryPressJumpsHoweverShortThePreviousOne)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	const float ground = scene.Player->Position().Y;
	for (const int frames : {1, 1, 10, 10})
	{
		float top = ground;
		scene.Input.Hold(KeyCode::Space);
		for (int i = 0; i < 60; ++i)
		{
			if (i == frames)
			{
				scene.Input.Release(KeyCode::Space);
			}
			RunFrame();
			top = std::max(top, scene.Player->Position().Y);
		}
		EXPECT_GT(top, ground + 0.3f) << frames;
	}
}

TEST(FirstPersonTest, JumpKeyPressedJustBeforeTheLandingJumpsAtEveryFrameRate)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	const auto& body = *scene.Player->GetComponent<engine::CharacterController>();
	for (const int pictures : {30, 60, 106})
	{
		scene.Player->SetPosition({0.0f, 2.0f, 0.0f});
		do
		{
			engine::Frame::Run(1.0 / pictures);
		} while (scene.Player->Position().Y > -0.05f * body.Velocity().Y); // 0.05 s before the landing
		scene.Input.Press(KeyCode::Space, 0.3);
		for (int i = 0; i < pictures / 5; ++i)
		{
			engine::Frame::Run(1.0 / pictures);
		}
		EXPECT_GT(scene.Player->Position().Y, 0.3f) << pictures;
		RunSeconds(1.0);
	}
}

// Holds the fire button until the magazine is empty. Returns the seconds between the first round and the last one.
// inPictures are the frame lengths, repeated.
double EmptyMagazine(FirstPersonScene& outScene, const std::vector<double>& inPictures)
{
	const std::shared_ptr<WeaponItem> item = outScene.Weapon()->WeaponItem();
	outScene.Input.Hold(KeyCode::MouseLeft);
	double first = 0.0;
	double last = 0.0;
	const double limit = engine::Time::Now() + 20.0;
	int left = item->AmmoCount();
	for (std::size_t i = 0; left > 0 && engine::Time::Now() < limit; ++i)
	{
		engine::Frame::Run(inPictures[i % inPictures.size()]);
		if (item->AmmoCount() != left)
		{
			EXPECT_LT(item->AmmoCount(), left);
			first = first == 0.0 ? engine::Time::Now() : first;
			last = engine::Time::Now();
			left = item->AmmoCount();
		}
	}
	outScene.Input.Release(KeyCode::MouseLeft);
	EXPECT_EQ(item->AmmoCount(), 0);
	return last - first;
}

// While the button is held, every gun empties its magazine at its own fire rate, independent of the frame rate. Then it
// is reloaded from the reserve.
TEST(FirstPersonTest, GunsKeepTheirFireRateAndReloadTime)
{
	FirstPersonScene scene;
	std::vector<double> faltering(5, 1.0 / 60.0);
	faltering.front() = 0.05;
	for (const WeaponID gun : CarriedGuns())
	{
		SCOPED_TRACE(engine::EnumName(gun));
		// Sequences of frame lengths, some of them uneven as on slow machines.
		for (const std::vector<double>& pictures :
		     {std::vector{1.0 / 60.0}, faltering, {1.0 / 30.0, 0.05}, {1.0 / 30.0}})
		{
			scene.Spawn(gun);
			ASSERT_NE(scene.Weapon(), nullptr);
			const WeaponItem& item = *scene.Weapon()->WeaponItem();
			ASSERT_EQ(item.AmmoCount(), item.MagazineCapacity);
			const double seconds = 60.0 / item.RoundsPerMinute * (item.MagazineCapacity - 1);
			const double leeway = std::accumulate(pictures.begin(), pictures.end(), 0.001);
			EXPECT_NEAR(EmptyMagazine(scene, pictures), seconds, leeway) << pictures.front();
		}
		const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
		const int reserve = item->TotalAmmoCount();

		const double end = engine::Time::Now();
		while (item->AmmoCount() < item->MagazineCapacity && engine::Time::Now() < end + 20.0)
		{
			RunFrame();
		}
		EXPECT_EQ(item->AmmoCount(), item->MagazineCapacity);
		// The reserve of sidearms is unlimited.
		const bool isSidearm = WeaponDefs::GetWeaponSlot(gun) == WeaponDefs::WeaponSlot::Small;
		EXPECT_EQ(item->TotalAmmoCount(), isSidearm ? reserve : reserve - item->MagazineCapacity);
		// The rounds are loaded shortly before the animation ends.
		const double whole = item->ReloadTime;
		EXPECT_GT(engine::Time::Now() - end, whole * 0.5);
		EXPECT_LT(engine::Time::Now() - end, whole * 1.05 + 0.3);
		EXPECT_GT(scene.Weapon()->GetComponent<ReloaderBase>()->GetReloadLength(), 0.0f);
		const auto& sound = *scene.Weapon()->Holder().Find("Reload")->GetComponent<engine::AudioSource>();
		if (sound.Clip()->Name().ends_with("_reload")) // others are heard once for each shell
		{
			EXPECT_NEAR(sound.Clip()->Length() / sound.Pitch(), whole, 0.01) << "the sound ends with the reload";
		}
	}
}

TEST(FirstPersonTest, EveryShotRumblesIfItWasFiredByGamepad)
{
	FirstPersonScene scene;
	RumbleCounter gamepad(scene.Input);
	scene.Input.PlugGamepad(1, "Pad");
	for (const WeaponID gun : {WeaponID::M16, WeaponID::SPAS12})
	{
		SCOPED_TRACE(engine::EnumName(gun));
		scene.Spawn(gun);
		gamepad.Count = 0;
		const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
		scene.Input.MoveAxis("Joy1 Axis 10", 1.0f, 1.0);
		RunSeconds(1.5);
		const int shots = item->MagazineCapacity - item->AmmoCount();
		EXPECT_GT(shots, 0);
		EXPECT_EQ(gamepad.Count, shots);
		scene.Input.Press(KeyCode::MouseLeft, 1.0);
		RunSeconds(1.5);
		EXPECT_GT(item->MagazineCapacity - item->AmmoCount(), shots);
		EXPECT_EQ(gamepad.Count, shots) << "the gamepad lies on the table";
	}
}

TEST(FirstPersonTest, WalksSprintsJumpsAndTurns)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	const auto run = [&](KeyCode inKey, double inSeconds) {
		const Vector3 start = scene.Player->Position();
		scene.Input.Press(inKey, inSeconds);
		RunSeconds(inSeconds);
		const float way = engine::Distance(start, scene.Player->Position()) / static_cast<float>(inSeconds);
		RunSeconds(0.5);
		return way;
	};
	const float walk = run(KeyCode::W, 2.0);
	EXPECT_GT(walk, 3.5f);
	EXPECT_LT(walk, 6.0f);
	scene.Input.Press(KeyCode::LeftShift, 2.0);
	EXPECT_GT(run(KeyCode::W, 2.0), walk * 1.2f);

	float highest = 0.0f;
	scene.Input.Press(KeyCode::Space, 0.1);
	for (int i = 0; i < 60; ++i)
	{
		RunFrame();
		highest = std::max(highest, scene.Player->Position().Y);
	}
	EXPECT_GT(highest, 0.6f);
	EXPECT_LT(highest, 1.5f);
	EXPECT_NEAR(scene.Player->Position().Y, 0.0f, 0.1f);

	// Independent of the frame rate.
	using Action = Settings::ActionControlType;
	Settings::Controlls::GameControls[static_cast<std::size_t>(Action::AimRight)].SetKeyCode1(KeyCode::K);
	const std::function<void()> inputs[] = {[&] {
		                                        scene.Input.MoveMouse({500.0f, 0.0f}, 0.5);
	                                        },
	                                        [&] { scene.Input.Press(KeyCode::K, 0.2); },
	                                        [&] {
		                                        // A quick turn with a mouse of a high resolution.
		                                        Settings::Controlls::m_AimSensitivity.SetValue(0.1f);
		                                        scene.Input.MoveMouse({4000.0f, 0.0f}, 0.05);
	                                        }};
	for (const auto& give : inputs)
	{
		const auto turn = [&](int inFramesPerSecond) {
			const float before = scene.Player->GetComponent<PlayerController>()->GetYaw();
			give();
			for (int i = 0; i < inFramesPerSecond; ++i)
			{
				engine::Frame::Run(1.0 / inFramesPerSecond);
			}
			return engine::DeltaAngle(before, scene.Player->GetComponent<PlayerController>()->GetYaw());
		};
		const float slow = turn(30);
		EXPECT_GT(slow, 15.0f);
		EXPECT_LT(slow, 90.0f);
		EXPECT_NEAR(turn(60), slow, slow * 0.1f);
	}
}

TEST(FirstPersonTest, WheelKeyAndGamepadSwitchBetweenTheGuns)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::Glock, WeaponID::FragGrenade};
	scene.Spawn(WeaponID::M16);
	scene.Input.PlugGamepad(1, "Pad");
	const std::pair<const char*, std::function<void()>> ways[] = {
	    {"wheel up", [&] { scene.Input.TurnWheel(1.0f); }},
	    {"wheel down", [&] { scene.Input.TurnWheel(-1.0f); }},
	    {"Q", [&] { scene.Input.Press(KeyCode::Q, 0.1); }},
	    {"gamepad", [&] { scene.Input.Press(engine::GamepadKey(1, 3), 0.1); }},
	};
	for (const auto& [name, change] : ways)
	{
		const WeaponID before = scene.Weapon()->m_WeaponID;
		change();
		RunSeconds(2.0);
		ASSERT_NE(scene.Weapon(), nullptr) << name;
		EXPECT_EQ(scene.Weapon()->m_WeaponID, before == WeaponID::M16 ? WeaponID::Glock : WeaponID::M16) << name;
	}
}

TEST(FirstPersonTest, KeysTurnThePlayerAround)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	const auto& player = *scene.Player->GetComponent<PlayerController>();
	for (const auto& [key, direction] : {std::pair{KeyCode::X, 1.0f}, {KeyCode::Z, -1.0f}})
	{
		const float before = player.GetYaw();
		scene.Input.Press(key, 0.1);
		RunSeconds(0.2);
		EXPECT_GT(engine::DeltaAngle(before, player.GetYaw()) * direction, 0.0f);
		RunSeconds(1.0);
		EXPECT_NEAR(std::abs(engine::DeltaAngle(before, player.GetYaw())), 180.0f, 0.1f);
	}
}

TEST(FirstPersonTest, ExhaustionReloadingAndBagsPreventSprinting)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::Glock};
	scene.Spawn(WeaponID::M16);
	auto& data = *scene.Player->GetComponent<PlayerGameData>();
	const auto sprints = [&] {
		scene.Input.Press(KeyCode::W, 0.8).Press(KeyCode::LeftShift, 0.8);
		RunSeconds(0.7);
		const bool isSprinting = data.IsSprinting();
		RunSeconds(0.5);
		return isSprinting;
	};
	EXPECT_TRUE(sprints());
	data.PlayerState()->SetStamina(1.0f);
	EXPECT_FALSE(sprints());
	RunSeconds(10.0);
	scene.Weapon()->WeaponItem()->SetAmmoCount(5);
	scene.Input.Press(KeyCode::R, 0.1);
	RunSeconds(0.3);
	EXPECT_FALSE(sprints());
	RunSeconds(3.0);
	EXPECT_TRUE(sprints());
	data.SetIsCarryingBag(true);
	RunSeconds(2.0);
	EXPECT_FALSE(sprints());
}

TEST(FirstPersonTest, DeadPlayersStopPanting)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	auto& breath = *scene.Player->Find("Breath")->GetComponent<engine::AudioSource>();
	breath.SetClip(engine::Resources::Load<engine::AudioClip>("Sounds/Weapons/dry"));
	scene.Input.Press(KeyCode::W, 3.0).Press(KeyCode::LeftShift, 3.0);
	RunSeconds(2.5);
	EXPECT_TRUE(breath.IsPlaying());
	scene.Player->GetComponent<PlayerStatus>()->DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	RunSeconds(0.2);
	EXPECT_FALSE(breath.IsPlaying());
}

TEST(FirstPersonTest, ViewIsLevelAfterADeathInTheAir)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	auto& status = *scene.Player->GetComponent<PlayerStatus>();
	scene.Player->SetPosition({0.0f, 10.0f, 0.0f});
	RunSeconds(0.5);
	status.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	RunSeconds(0.1);
	ASSERT_GT(scene.Player->Position().Y, 1.0f);
	scene.Player->SetPosition({});
	RunSeconds(0.05);
	status.Restart();
	float farthest = 0.0f;
	for (int i = 0; i < 30; ++i)
	{
		RunFrame();
		const float pitch = scene.Player->GetComponentInChildren<engine::Camera>()->Holder().Euler().X;
		farthest = std::max(farthest, std::abs(engine::DeltaAngle(0.0f, pitch)));
	}
	EXPECT_LT(farthest, 1.0f);
}

TEST(FirstPersonTest, RemarksDontInterruptTheDeathCry)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	PlayerChatterManager& chatter = AddVoices();
	chatter.Play(ChatterType::Death, PlayerDefs::PlayerCharacter::Marlow, *scene.Player, false);
	for (int i = 0; i < 2; ++i)
	{
		chatter.PlayOnSelf(ChatterType::LaunchingGrenade, false, PlayerDefs::PlayerCharacter::Marlow);
		RunSeconds(0.6);
		EXPECT_TRUE(PlayerChatter::IsLineOf(ChatterType::Death, PlayerChatter::PresentLine(*scene.Player)));
	}
}

TEST(FirstPersonTest, DeadPlayersDontCommentOnTheKillsOfTheirSentryGun)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	PlayerChatterManager& chatter = AddVoices();
	const auto isHeard = [&](ChatterType inType) {
		chatter.PlayOnSelf(inType, false, PlayerDefs::PlayerCharacter::Marlow);
		RunSeconds(0.3);
		return PlayerChatter::IsLineOf(inType, PlayerChatter::PresentLine(*scene.Player));
	};
	EXPECT_TRUE(isHeard(ChatterType::CopDown));
	RunSeconds(3.0);
	scene.Player->GetComponent<PlayerStatus>()->ForceDeath(-1.0f, DestructionDefs::DamageType::Script, nullptr);
	EXPECT_FALSE(isHeard(ChatterType::CopDown));
	EXPECT_TRUE(isHeard(ChatterType::Respawn));
}

TEST(FirstPersonTest, PlayersStopWithinTheSameDistanceAtEveryFrameRate)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	const auto stop = [&](int inPictures) {
		scene.Input.Press(KeyCode::W, 2.0);
		RunSeconds(2.0);
		RunFrame(); // the key is up
		const float start = scene.Player->Position().Z;
		for (int i = 0; i < 2 * inPictures; ++i)
		{
			engine::Frame::Run(1.0 / inPictures);
		}
		return scene.Player->Position().Z - start;
	};
	const float usual = stop(60);
	EXPECT_GT(usual, 0.5f);
	EXPECT_NEAR(stop(27), usual, 0.02f);
	EXPECT_NEAR(stop(107), usual, 0.02f);
}

TEST(FirstPersonTest, FiringAndWalkingReduceAccuracyAndAimingImprovesIt)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	const auto spreadWith = [&](KeyCode inKey) {
		RunSeconds(2.0);
		scene.Input.Press(inKey, 0.8);
		RunSeconds(0.7);
		return scene.Weapon()->GetActualImprecision();
	};
	const KeyCode nothing = KeyCode::F12;
	const float still = spreadWith(nothing);
	EXPECT_GT(spreadWith(KeyCode::W), still * 1.2f);
	EXPECT_GT(spreadWith(KeyCode::MouseLeft), still * 1.2f);
	const auto spreadAfterAStep = [&](int inPictures) {
		RunSeconds(2.0);
		scene.Input.Press(KeyCode::W, 0.2);
		for (int i = 0; i < inPictures / 5; ++i)
		{
			engine::Frame::Run(1.0 / inPictures);
		}
		return scene.Weapon()->GetActualImprecision();
	};
	EXPECT_NEAR(spreadAfterAStep(100), spreadAfterAStep(30), 0.05f);
	for (const WeaponID rifle : {WeaponID::Kestrel77, WeaponID::Morrow55})
	{
		constexpr float HEAD = 0.115f; // radius
		scene.Spawn(rifle);
		const float scoped = spreadWith(KeyCode::MouseRight);
		EXPECT_LT(scoped, spreadWith(nothing) * 0.8f);
		EXPECT_LT(40.0f * std::tan(scoped * engine::DEGREES_TO_RADIANS), HEAD) << "a head at 40 m";
	}
}

TEST(FirstPersonTest, CrosshairGrowsWithTheDisplay)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	engine::SceneObject& arm = *engine::Template::Load("HUD/Crosshair").Instantiate()->Find("Marks/Cross/Right");
	const auto cornersAt = [&arm](int inWidth, int inHeight) {
		engine::Screen::SetResolution(inWidth, inHeight);
		RunFrame();
		return engine::UiRect::Get(arm).WorldCorners();
	};
	const auto small = cornersAt(1920, 1080);
	const auto large = cornersAt(3840, 2160);
	EXPECT_FLOAT_EQ(large[2].X - large[0].X, 2.0f * (small[2].X - small[0].X));
	EXPECT_NEAR(large[0].X, 2.0f * small[0].X, 2.0f) << "the same spread";
}

TEST(FirstPersonTest, InvertedMouseLooksTheOppositeWay)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	const auto look = [&](bool inIsInverted) {
		Settings::Controlls::m_InvertVertical.SetValue(inIsInverted);
		const float before = scene.Player->GetComponent<PlayerController>()->GetPitch();
		scene.Input.MoveMouse({0.0f, 200.0f}, 0.3);
		RunSeconds(0.6);
		return scene.Player->GetComponent<PlayerController>()->GetPitch() - before;
	};
	const float usual = look(false);
	EXPECT_GT(std::abs(usual), 3.0f);
	EXPECT_NEAR(look(true), -usual, 1.0f);
	scene.Spawn(WeaponID::M16);
	EXPECT_NEAR(look(true), -usual, 1.0f) << "still inverted after a respawn";
}

TEST(FirstPersonTest, MouseTurnsSlowestThroughAScope)
{
	FirstPersonScene scene;
	for (const WeaponID rifle : {WeaponID::Kestrel77, WeaponID::Morrow55})
	{
		scene.Spawn(rifle);
		const auto turn = [&] {
			const float before = scene.Player->GetComponent<PlayerController>()->GetYaw();
			scene.Input.MoveMouse({100.0f, 0.0f}, 0.5);
			RunSeconds(1.0);
			return scene.Player->GetComponent<PlayerController>()->GetYaw() - before;
		};
		const float usual = turn();
		ASSERT_GT(usual, 3.0f);
		scene.Input.Hold(KeyCode::MouseRight);
		RunSeconds(1.0);
		EXPECT_NEAR(turn() / usual, 0.15f, 0.01f) << engine::EnumName(rifle);
		scene.Input.Release(KeyCode::MouseRight);
	}
}

TEST(FirstPersonTest, ShotDoesNotAllocate)
{
	FirstPersonScene scene;
	for (const WeaponID gun : {WeaponID::M16, WeaponID::Glock, WeaponID::SPAS12})
	{
		SCOPED_TRACE(engine::EnumName(gun));
		scene.Spawn(gun);
		const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
		const auto countWhile = [&](double inSeconds) {
			item->SetAmmoCount(item->MagazineCapacity);
			const std::size_t before = AllocationCount();
			RunSeconds(inSeconds);
			return AllocationCount() - before;
		};
		scene.Input.Hold(KeyCode::MouseLeft);
		for (int i = 0; i < 5; ++i)
		{
			countWhile(2.0); // until the pools are warm
		}
		const int full = item->MagazineCapacity;
		const std::size_t shooting = countWhile(1.0);
		EXPECT_LT(item->AmmoCount(), full);
		scene.Input.Release(KeyCode::MouseLeft);
		RunSeconds(1.0);
		EXPECT_EQ(shooting, countWhile(1.0)) << "compared with a second without shots";
	}
}

TEST(FirstPersonTest, TouchControlsMoveTurnAndFire)
{
	FirstPersonScene scene;
	engine::Screen::SetResolution(1280, 720);
	engine::Template::Load("HUD/TouchControls").Instantiate();
	scene.Spawn(WeaponID::M16);
	const auto& controller = *scene.Player->GetComponent<PlayerController>();
	const Vector3 start = scene.Player->Position();
	const float yaw = controller.GetYaw();
	scene.Input.Drag(0, {200, 200}, {200, 320}, 2.0);
	RunSeconds(2.0);
	EXPECT_GT(scene.Player->Position().Z - start.Z, 1.5f);
	RunSeconds(0.5);
	scene.Input.Drag(1, {700, 300}, {900, 300}, 0.5);
	RunSeconds(1.0);
	EXPECT_GT(controller.GetYaw() - yaw, 10.0f);

	// The position of the button in the layout for phones.
	const int rounds = scene.Weapon()->WeaponItem()->AmmoCount();
	const engine::Vector2 fire = Settings::Controlls::GetTouchControl(Settings::ActionControlType::Fire)->Position();
	scene.Input.Tap(2, {fire.X * 1280.0f, fire.Y * 720.0f}, 0.3);
	RunSeconds(1.0);
	EXPECT_LT(scene.Weapon()->WeaponItem()->AmmoCount(), rounds);
}

// The first weapon of a round is selected while shooting is still locked.
TEST(FirstPersonTest, TouchReloadButtonAppearsOnceShootingIsAllowed)
{
	FirstPersonScene scene;
	const engine::SceneObject& controls = *engine::Template::Load("HUD/TouchControls").Instantiate();
	RunFrame();
	InputSystem::InputManager& input = *InputSystem::InputManager::Instance();
	input.BlockShootingWithoutHidingButtons(true, input);
	scene.Spawn(WeaponDefs::WeaponID::M16);
	const engine::SceneObject& picture = *controls.Find("Controls/Buttons/Reload/Place/Picture");
	EXPECT_FALSE(picture.IsActive());
	input.BlockShootingWithoutHidingButtons(false, input);
	EXPECT_TRUE(picture.IsActive());
}

// Pressing the fire button while shells are loaded ends the reload after the next shell, whenever it is pressed.
TEST(FirstPersonTest, FireEndsTheReloadOfAShotgun)
{
	FirstPersonScene scene;
	for (const double press : {0.7, 1.05, 1.2, 1.4, 1.6, 2.5})
	{
		SCOPED_TRACE(press);
		scene.Spawn(WeaponID::SPAS12);
		const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
		item->SetAmmoCount(1);
		scene.Input.Press(KeyCode::R, 0.1);
		RunSeconds(press);
		scene.Input.Hold(KeyCode::MouseLeft);
		int before = item->AmmoCount();
		double seconds = 0.0;
		for (; item->AmmoCount() >= before && seconds < 6.0; seconds += engine::Time::SERVER_FRAME)
		{
			before = item->AmmoCount();
			RunFrame();
		}
		scene.Input.Release(KeyCode::MouseLeft);
		EXPECT_LT(seconds, 1.8);
	}
}

// The time limit of an earlier request must not end the one for the empty magazine.
TEST(FirstPersonTest, EmptyGunReloadsAfterTheReloadKeyWasPressedInVain)
{
	FirstPersonScene scene;
	for (const double pause : {0.8, 1.0, 1.2, 1.4})
	{
		SCOPED_TRACE(pause);
		scene.Spawn(WeaponID::SPAS12);
		const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
		scene.Input.Press(KeyCode::R, 0.1);
		RunSeconds(pause);
		item->SetAmmoCount(1);
		scene.Input.Press(KeyCode::MouseLeft, 0.1);
		RunSeconds(0.2);
		EXPECT_EQ(item->AmmoCount(), 0);
		RunSeconds(5.0);
		EXPECT_GT(item->AmmoCount(), 0);
	}
}

// It holds a slow turn on an enemy, but players must be able to look away.
TEST(FirstPersonTest, AimAssistIsIndependentOfTheFrameRate)
{
	FirstPersonScene scene;
	scene.Input.PlugGamepad(1, "Pad");
	scene.Spawn(WeaponID::M16);
	PutEnemy(scene.Player->Position() + Vector3(0.0f, 0.0f, 5.0f));
	scene.Player->GetComponent<PlayerGameData>()->SetMultiplayerSide(MultiplayerDefs::Side::SideRed);
	auto& player = *scene.Player->GetComponent<PlayerController>();
	const auto turn = [&](float inStick, int inFramesPerSecond) {
		player.SetAngle(0.0f, 0.0f);
		RunSeconds(0.3);
		scene.Input.MoveAxis("Joy1 Axis 4", inStick, 1.0);
		float farthest = 0.0f;
		for (int i = 0; i < inFramesPerSecond; ++i)
		{
			engine::Frame::Run(1.0 / inFramesPerSecond);
			farthest = std::max(farthest, std::abs(player.GetYaw()));
		}
		return farthest;
	};
	for (const int framesPerSecond : {30, 60, 144})
	{
		EXPECT_LT(turn(0.4f, framesPerSecond), 10.0f) << framesPerSecond;
		EXPECT_GT(turn(0.65f, framesPerSecond), 60.0f) << framesPerSecond;
	}
}

// Picking up a bag cancels the throw: the sidearm is drawn, and nothing else.
TEST(FirstPersonTest, BagPickedUpDuringAThrowDrawsOnlyTheSidearm)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::Glock, WeaponID::FragGrenade};
	for (const double pause : {0.2, 0.6, 0.9, 1.2})
	{
		SCOPED_TRACE(pause);
		scene.Spawn(WeaponID::M16);
		auto& data = *scene.Player->GetComponent<PlayerGameData>();
		scene.Input.Press(KeyCode::G, 0.1);
		RunSeconds(pause);
		data.SetIsCarryingBag(true);
		RunSeconds(3.0);
		EXPECT_EQ(scene.Weapon()->m_WeaponID, WeaponID::Glock);
		data.SetIsCarryingBag(false);
		RunSeconds(1.5);
		scene.Input.Press(KeyCode::Digit1, 0.1);
		RunSeconds(1.5);
		ASSERT_EQ(scene.Weapon()->m_WeaponID, WeaponID::M16);
		std::vector<WeaponID> taken;
		scene.Selector().OnWeaponSelected.Add(
		    [&](WeaponController* inWeapon) { taken.push_back(inWeapon->m_WeaponID); });
		scene.Input.Press(KeyCode::G, 0.1);
		RunSeconds(4.0);
		EXPECT_EQ(taken, (std::vector{WeaponID::FragGrenade, WeaponID::M16}));
	}
}

TEST(FirstPersonTest, DyingWithABagEndsTheThrow)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::Glock, WeaponID::FragGrenade};
	scene.Spawn(WeaponID::M16);
	auto& data = *scene.Player->GetComponent<PlayerGameData>();
	data.SetIsCarryingBag(true);
	RunSeconds(2.0);
	scene.Input.Press(KeyCode::G, 0.1);
	RunSeconds(0.8);
	ASSERT_EQ(scene.Selector().WantedWeapon(), WeaponID::FragGrenade);
	scene.Player->GetComponent<PlayerStatus>()->DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	data.SetIsCarryingBag(false);
	RunSeconds(3.0);
	EXPECT_EQ(scene.Selector().WantedWeapon(), WeaponID::Hands);
	const WeaponController& grenades = *scene.Selector().FindWeaponController(WeaponID::FragGrenade);
	EXPECT_EQ(grenades.WeaponItem()->RoundsLeft(), grenades.WeaponItem()->MaxAmmo) << "one was thrown, not two";
}

TEST(FirstPersonTest, DyingJustAfterPickingUpABagDuringAThrowThrowsNothing)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::Glock, WeaponID::FragGrenade};
	for (const double pause : {0.1, 0.3, 0.45})
	{
		SCOPED_TRACE(pause);
		scene.Spawn(WeaponID::M16);
		auto& data = *scene.Player->GetComponent<PlayerGameData>();
		const WeaponItem& grenades = *scene.Selector().FindWeaponController(WeaponID::FragGrenade)->WeaponItem();
		scene.Input.Press(KeyCode::G, 0.1);
		RunSeconds(0.6);
		ASSERT_EQ(scene.Weapon()->m_WeaponID, WeaponID::FragGrenade);
		data.SetIsCarryingBag(true);
		RunSeconds(0.4 + pause); // the grenade is being lowered
		const int carried = grenades.RoundsLeft();
		scene.Player->GetComponent<PlayerStatus>()->DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
		data.SetIsCarryingBag(false);
		RunSeconds(3.0);
		EXPECT_EQ(grenades.RoundsLeft(), carried);
	}
}

// The protection begins shortly before the respawn.
TEST(FirstPersonTest, WeaponOfAProtectedPlayerGlowsAfterTheRespawn)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	const auto setGlow = [&](bool inIsActive) {
		for (WeaponMaterialFOVSetter* setter : scene.Player->GetComponentsInChildren<WeaponMaterialFOVSetter>(true))
		{
			setter->SetInvulnerability(inIsActive);
		}
	};
	const auto glows = [&] {
		const auto renderers = scene.Weapon()->Holder().GetComponentsInChildren<engine::Renderer>(true);
		return std::ranges::any_of(renderers, [](const engine::Renderer* inRenderer) {
			return inRenderer->SharedMaterial()->IsKeywordEnabled("INVULNERABILITY_ON");
		});
	};
	auto& status = *scene.Player->GetComponent<PlayerStatus>();
	status.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	RunSeconds(1.0);
	setGlow(true);
	status.Restart();
	RunSeconds(0.1);
	EXPECT_TRUE(glows());
	setGlow(false);
	RunSeconds(1.0);
	EXPECT_FALSE(glows());
}

// A modified client may send any number, but each message loads at most one shell.
TEST(FirstPersonTest, OneMessageLoadsAtMostOneShell)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::SPAS12);
	const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
	auto& reloader = *scene.Weapon()->GetComponent<ReloaderBase>();
	item->SetAmmoCount(1);
	for (const auto& [told, expected] : {std::pair{0, 1}, {1, 2}, {8, 3}, {-1, 3}})
	{
		RunFrame();
		reloader.ReloadOnServer(told);
		EXPECT_EQ(item->AmmoCount(), expected) << told;
	}
}

// On touch screens, where players have no finger left for it.
TEST(FirstPersonTest, TouchPlayersReloadAutomaticallyOnceNoEnemyIsNear)
{
	FirstPersonScene scene;
	Settings::Controlls::m_ShootMode.SetValue(Settings::Controlls::ShootMode::DoubleTap);
	scene.Spawn(WeaponID::M16);
	scene.Player->GetComponent<PlayerGameData>()->SetIsUsingTouch(true);
	scene.Player->GetComponent<PlayerGameData>()->SetMultiplayerTeam(MultiplayerDefs::Team::Team1);
	engine::SceneObject& enemy = PutEnemy(scene.Player->Position() + Vector3(-3.0f, 0.0f, 0.0f));
	RunSeconds(0.5);
	const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
	item->SetAmmoCount(5);
	RunSeconds(8.0);
	EXPECT_EQ(item->AmmoCount(), 5) << "reloading now would leave the player defenceless";
	enemy.SetPosition(Vector3(-100.0f, 0.0f, 0.0f));
	RunSeconds(7.0);
	EXPECT_EQ(item->AmmoCount(), item->MagazineCapacity);
}

TEST(FirstPersonTest, ThrownKnivesBreakWindows)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::ThrowingKnife};
	scene.Spawn(WeaponID::M16);
	const engine::SceneObject& pane =
	    *engine::Template::Load("Level/Pane").Instantiate(scene.Player->Position() + Vector3(0.0f, 1.4f, 4.0f), {});
	const auto& glass = *pane.GetComponentInChildren<ObjectStatus>(true);
	scene.Input.Press(KeyCode::G, 0.1);
	RunSeconds(3.0);
	EXPECT_TRUE(glass.IsDeath());
}

TEST(FirstPersonTest, ThrowingIsAudible)
{
	for (const WeaponID weapon : {WeaponID::FragGrenade, WeaponID::ThrowingKnife})
	{
		FirstPersonScene scene;
		scene.Others = {weapon};
		scene.Spawn(WeaponID::M16);
		const engine::SceneObject& hands = scene.Selector().FindWeaponController(weapon)->Holder();
		const auto& sound = *hands.Find("Sound")->GetComponent<engine::AudioSource>();
		scene.Input.Press(KeyCode::G, 0.1);
		bool isAudible = false;
		for (int i = 0; i < 90; ++i)
		{
			RunFrame();
			isAudible = isAudible || sound.IsPlaying();
		}
		EXPECT_TRUE(isAudible) << engine::EnumName(weapon);
	}
}

TEST(FirstPersonTest, GrenadeBeepsAndGlowsUntilItExplodes)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::FragGrenade};
	scene.Spawn(WeaponID::M16);
	scene.Input.Press(KeyCode::G, 0.1);
	const GrenadeBullet* grenade = nullptr;
	for (int i = 0; i < 90 && grenade == nullptr; ++i)
	{
		RunFrame();
		grenade = engine::FindComponent<GrenadeBullet>();
	}
	ASSERT_NE(grenade, nullptr);
	const auto& lamp = *grenade->GetComponentInChildren<engine::Light>(true);
	const auto& beeps = *grenade->GetComponentInChildren<engine::AudioSource>(true);
	RunSeconds(0.2);
	EXPECT_TRUE(beeps.IsPlaying()) << "bots' grenades explode after 1.3 s";
	double lastBeep = 0.0;
	while (lamp.IsEnabled() && engine::Time::Now() < 30.0)
	{
		lastBeep = beeps.IsPlaying() ? engine::Time::Now() : lastBeep;
		RunFrame();
	}
	EXPECT_GT(lastBeep, engine::Time::Now() - 0.2) << "it beeps until the explosion";
	EXPECT_FALSE(beeps.IsPlaying());
}

TEST(FirstPersonTest, NoMoreGrenadesAreThrownThanCarried)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::FragGrenade};
	scene.Spawn(WeaponID::M16);
	WeaponSelector& hands = scene.Selector();
	const WeaponItem& grenades = *hands.FindWeaponController(WeaponID::FragGrenade)->WeaponItem();
	const int carried = grenades.AmmoCount() + grenades.TotalAmmoCount();
	int thrown = 0;
	for (int i = 0; i < carried + 2; ++i)
	{
		hands.SelectWeapon(WeaponID::FragGrenade, false); // as a client's command asks, which may be forged
		bool isFlying = false;
		for (int frame = 0; frame < 90; ++frame)
		{
			RunFrame();
			isFlying = isFlying || engine::FindComponent<GrenadeBullet>() != nullptr;
		}
		thrown += isFlying ? 1 : 0;
		hands.SelectWeapon(WeaponID::M16, true);
		RunSeconds(5.0);
	}
	EXPECT_EQ(thrown, carried);
}

TEST(FirstPersonTest, HandsDeactivatedWhileLoadingAreComplete)
{
	FirstPersonScene scene;
	scene.Ability = AbilityType::TripMine;
	scene.Others = {WeaponID::Glock};
	for (scene.BlinkAfter = 0; scene.BlinkAfter < 10; ++scene.BlinkAfter)
	{
		SCOPED_TRACE(scene.BlinkAfter);
		scene.Spawn(WeaponID::M16);
		RunSeconds(1.0);
		ASSERT_NE(scene.Weapon(), nullptr);
		EXPECT_EQ(scene.Weapon()->m_WeaponID, WeaponID::M16);
		std::map<WeaponID, int> weapons;
		for (const WeaponController* weapon : scene.Player->GetComponentsInChildren<WeaponController>(true))
		{
			EXPECT_EQ(++weapons[weapon->m_WeaponID], 1) << engine::EnumName(weapon->m_WeaponID);
		}
		EXPECT_EQ(scene.Player->GetComponentsInChildren<AbilityBase>(true).size(), 1u);
	}
}

TEST(FirstPersonTest, OutlineCameraFollowsTheFieldOfViewWhileAiming)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::Morrow55);
	const engine::SceneObject& eye = scene.Player->GetComponentInChildren<OutlineCamera>()->Holder();
	const auto width = [](const engine::SceneObject& inEye) {
		return inEye.GetComponent<engine::Camera>()->FieldOfView();
	};
	const float before = width(eye);
	scene.Input.Hold(KeyCode::MouseRight);
	for (int i = 0; i < 30; ++i)
	{
		RunFrame();
		ASSERT_EQ(width(*eye.Find("OutlineCamera")), width(eye)) << i;
	}
	EXPECT_LT(width(eye), before);
}

TEST(FirstPersonTest, MineLaidDuringAJumpLiesOnTheGround)
{
	FirstPersonScene scene;
	scene.Ability = AbilityType::TripMine;
	scene.Spawn(WeaponID::M16);
	scene.Input.Press(KeyCode::F, 0.1);
	RunSeconds(0.75);
	scene.Input.Press(KeyCode::Space, 0.1);
	const TripMineProjectile* mine = nullptr;
	for (int i = 0; i < 60 && mine == nullptr; ++i)
	{
		RunFrame();
		mine = engine::FindComponent<TripMineProjectile>();
	}
	ASSERT_NE(mine, nullptr);
	EXPECT_GT(scene.Player->Position().Y, 0.3f);
	EXPECT_NEAR(mine->Holder().Position().Y, 0.0f, 0.01f);
}

// For a second after a gesture, a gun ignores the command to stop firing.
TEST(FirstPersonTest, HolsteringAFiringGunStopsTheFiringAnimation)
{
	FirstPersonScene scene;
	scene.Ability = AbilityType::AmmoDrop;
	scene.Others = {WeaponID::FragGrenade};
	scene.Spawn(WeaponID::M16);
	const auto& data = *scene.Player->GetComponent<PlayerGameData>();
	scene.Input.Hold(KeyCode::MouseLeft);
	RunSeconds(0.3);
	EXPECT_TRUE(data.IsShooting());
	scene.Input.Press(KeyCode::F, 0.1);
	RunSeconds(0.9);
	scene.Input.Press(KeyCode::G, 0.1);
	RunSeconds(0.8);
	scene.Input.Release(KeyCode::MouseLeft);
	RunSeconds(3.0);
	EXPECT_FALSE(data.IsShooting());
}

// The second press comes before the gun may fire again.
TEST(FirstPersonTest, AutomaticGunFiresAfterAQuickDoublePress)
{
	FirstPersonScene scene;
	GunSoundRecorder recorder;
	const auto run = [](int inFrames) {
		for (int i = 0; i < inFrames; ++i)
		{
			engine::Frame::Run(1.0 / 60.0);
		}
	};
	for (const int pause : {1, 2, 3})
	{
		scene.Spawn(WeaponID::M16);
		const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
		scene.Input.Hold(KeyCode::MouseLeft);
		run(2);
		scene.Input.Release(KeyCode::MouseLeft);
		run(pause);
		scene.Input.Hold(KeyCode::MouseLeft);
		run(30);
		EXPECT_LT(item->AmmoCount(), item->MagazineCapacity - 3) << pause;
		scene.Input.Release(KeyCode::MouseLeft);
	}
	EXPECT_EQ(std::ranges::count(recorder.TakeBegun(), "dry"), 0) << "sounds as if the gun were empty";
}

// In the tutorial, players can't change their weapon, even after other locks have come and gone.
TEST(FirstPersonTest, LockedWeaponStaysInTheHand)
{
	FirstPersonScene scene;
	scene.Others = {WeaponID::Glock};
	scene.Spawn(WeaponID::M16);
	InputSystem::InputManager& input = *InputSystem::InputManager::Instance();
	input.BlockSwitchWeapon(true, *scene.Player->GetComponent<PlayerGameData>());
	const auto press = [&scene] {
		scene.Input.Press(KeyCode::Digit2, 0.1).Wait(0.2).TurnWheel(1.0f);
		RunSeconds(2.0);
		return scene.Weapon()->m_WeaponID;
	};
	EXPECT_EQ(press(), WeaponID::M16);
	for (const bool isLocked : {true, false})
	{
		input.BlockShooting(isLocked, *scene.Player->GetComponent<PlayerStatus>());
	}
	EXPECT_EQ(press(), WeaponID::M16);
}

// A lesson that ends with the connection lost can't unlock anything.
TEST(FirstPersonTest, WeaponLockOfALostLessonEndsWithTheNextSpawn)
{
	FirstPersonScene scene;
	engine::SceneObject& lesson = engine::SceneObject::Create("Lesson");
	InputSystem::InputManager::Instance()->BlockSwitchWeapon(true, lesson.AddComponent<engine::BoxCollider>());
	lesson.Destroy();
	RunFrame();
	scene.Others = {WeaponID::Glock};
	scene.Spawn(WeaponID::M16);
	scene.Input.Press(KeyCode::Digit2, 0.1);
	RunSeconds(2.0);
	EXPECT_EQ(scene.Weapon()->m_WeaponID, WeaponID::Glock);
}
