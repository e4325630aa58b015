#include "tests/game/player/FirstPersonScene.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Time.h"
#include "engine/render/Screen.h"
#include "game/player/control/PlayerController.h"
#include "game/player/shooters/ReloaderBase.h"
#include "game/settings/controls/Controlls.h"
#include "tests/support/AllocationCount.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using engine::KeyCode;
using engine::Vector3;
using WeaponDefs::WeaponID;

namespace
{

constexpr WeaponID GUNS[] = {WeaponID::Glock,      WeaponID::Beretta, WeaponID::PaleComet,  WeaponID::Emblem38,
                             WeaponID::Sentinel44, WeaponID::Rage,    WeaponID::Vesper11,   WeaponID::Drummond60,
                             WeaponID::M16,        WeaponID::G36,     WeaponID::AK5,        WeaponID::AK74,
                             WeaponID::Selenko,    WeaponID::SPAS12,  WeaponID::Valverde10, WeaponID::Volkov10G,
                             WeaponID::Kestrel77,  WeaponID::Morrow55};

// A gamepad that counts how often it is shaken, beside the script of the other devices.
class ShakenGamepad final : public engine::InputSource
{
public:
	explicit ShakenGamepad(engine::ScriptedInput& outScript) : m_Script(outScript) { engine::Input::SetSource(this); }

	void Feed(engine::InputFeed& outFeed) override { m_Script.Feed(outFeed); }
	void Rumble(float, double) override { ++Count; }
	bool CanRumble() const override { return true; }

	int Count = 0;

private:
	engine::ScriptedInput& m_Script;
};

} // namespace

TEST(FirstPersonTest, EveryPressMakesHimJumpHoweverShortTheOneBefore)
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

// Every gun empties its magazine at its own pace while the button is held, and then fills it from the reserve.
TEST(FirstPersonTest, GunsFireAtTheirPaceAndReloadInTheirTime)
{
	FirstPersonScene scene;
	for (const WeaponID gun : GUNS)
	{
		SCOPED_TRACE(engine::EnumName(gun));
		scene.Spawn(gun);
		ASSERT_NE(scene.Weapon(), nullptr);
		const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
		ASSERT_EQ(item->AmmoCount(), item->MagazineCapacity);
		const int reserve = item->TotalAmmoCount();

		scene.Input.Hold(KeyCode::MouseLeft);
		double first = 0.0;
		double last = 0.0;
		const double limit = engine::Time::Now() + 20.0;
		for (int left = item->AmmoCount(); left > 0 && engine::Time::Now() < limit;)
		{
			RunFrame();
			if (item->AmmoCount() != left)
			{
				EXPECT_LT(item->AmmoCount(), left);
				first = first == 0.0 ? engine::Time::Now() : first;
				last = engine::Time::Now();
				left = item->AmmoCount();
			}
		}
		scene.Input.Release(KeyCode::MouseLeft);
		ASSERT_EQ(item->AmmoCount(), 0);
		const double pace = 60.0 / item->RoundsPerMinute;
		const double measured = (last - first) / (item->MagazineCapacity - 1);
		EXPECT_GT(measured, pace * 0.9);
		EXPECT_LT(measured, pace + engine::Time::SERVER_FRAME * 1.01) << "a shot begins with a frame";

		const double end = engine::Time::Now();
		while (item->AmmoCount() < item->MagazineCapacity && engine::Time::Now() < end + 20.0)
		{
			RunFrame();
		}
		EXPECT_EQ(item->AmmoCount(), item->MagazineCapacity);
		// Nobody runs out of rounds for a sidearm.
		const bool isSidearm = WeaponDefs::GetWeaponSlot(gun) == WeaponDefs::WeaponSlot::Small;
		EXPECT_EQ(item->TotalAmmoCount(), isSidearm ? reserve : reserve - item->MagazineCapacity);
		// The rounds are in a little before the hands are back.
		const bool isByShells = item->AmmoType == AmmoBaseType::Shotgun12;
		const bool isTimeOfOne = isByShells && item->ReloadTime < 1.0f;
		const double whole = item->ReloadTime * (isTimeOfOne ? item->MagazineCapacity : 1);
		EXPECT_GT(engine::Time::Now() - end, whole * 0.5);
		EXPECT_LT(engine::Time::Now() - end, whole * 1.05 + (isByShells ? 1.0 : 0.3));
		EXPECT_GT(scene.Weapon()->GetComponent<ReloaderBase>()->GetReloadLength(), 0.0f);
	}
}

TEST(FirstPersonTest, EveryShotIsFelt)
{
	FirstPersonScene scene;
	ShakenGamepad gamepad(scene.Input);
	for (const WeaponID gun : {WeaponID::M16, WeaponID::SPAS12})
	{
		SCOPED_TRACE(engine::EnumName(gun));
		scene.Spawn(gun);
		gamepad.Count = 0;
		const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
		scene.Input.Press(KeyCode::MouseLeft, 1.0);
		RunSeconds(1.5);
		EXPECT_GT(gamepad.Count, 0);
		EXPECT_EQ(gamepad.Count, item->MagazineCapacity - item->AmmoCount());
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

	// However often the picture is drawn.
	const auto turn = [&](int inFramesPerSecond) {
		const float before = scene.Player->GetComponent<PlayerController>()->GetYaw();
		scene.Input.MoveMouse({500.0f, 0.0f}, 0.5);
		for (int i = 0; i < inFramesPerSecond; ++i)
		{
			engine::Frame::Run(1.0 / inFramesPerSecond);
		}
		return scene.Player->GetComponent<PlayerController>()->GetYaw() - before;
	};
	const float slow = turn(30);
	EXPECT_GT(slow, 15.0f);
	EXPECT_LT(slow, 90.0f);
	EXPECT_NEAR(turn(60), slow, slow * 0.1f);
}

TEST(FirstPersonTest, AShotAllocatesNothing)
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
		EXPECT_EQ(shooting, countWhile(1.0)) << "compared with a second of rest";
	}
}

TEST(FirstPersonTest, TwoThumbsPlayToo)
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

	// Where the layout for phones has the button.
	const int rounds = scene.Weapon()->WeaponItem()->AmmoCount();
	const engine::Vector2 fire = Settings::Controlls::GetTouchControl(Settings::ActionControlType::Fire)->Position();
	scene.Input.Tap(2, {fire.X * 1280.0f, fire.Y * 720.0f}, 0.3);
	RunSeconds(1.0);
	EXPECT_LT(scene.Weapon()->WeaponItem()->AmmoCount(), rounds);
}

// A round's first weapon is taken while shooting is still locked.
TEST(FirstPersonTest, AThumbFindsAButtonToReloadOnceShootingIsAllowed)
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
