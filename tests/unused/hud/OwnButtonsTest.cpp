// Touch buttons that custom layouts may have and ours doesn't, in a single-player scene.

#include "tests/game/player/FirstPersonScene.h"
#include "tests/support/OwnData.h"
#include "tests/support/Processes.h"

#include "engine/ui/Image.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/hud/touch/ButtonManager.h"

#include <gtest/gtest.h>

using engine::SceneObject;
using InputSystem::InputManager;
using WeaponDefs::WeaponID;

namespace
{

// Puts the given component markup on the object Control of a made-up layout and returns the root
// of the new instance. Paths in that markup start at Control, so its siblings are reached with
// "../". The template data has to be replaced before Load, which reads the layout by name.
SceneObject& ShowButton(const std::string& inComponent)
{
	SceneObject::Create("Buttons").AddComponent<InputSystem::ButtonManager>();
	ReplaceData("templates/HUD/OwnButton.xml",
	            R"(<Object name="OwnButton"><Canvas/><Object name="Control">)" + inComponent + R"(</Object>
			<Object name="Place"><UiRect Size="100 100"/><Image/><Object name="Picture"><UiRect/></Object></Object>
			<Object name="Ready"><Image Kind="Filled"/></Object><Object name="Rest"><Image Kind="Filled"/></Object></Object>)");
	return *engine::Template::Load("HUD/OwnButton").Instantiate();
}

} // namespace

TEST(AimButtonTest, AppearsForWeaponsWithASight)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponID::M16);
	// The weapon is already in hand when the button is created, so the first check covers the
	// starting state and not a change of weapon.
	SceneObject& hud = ShowButton(R"(<AimButton m_Button="../Place" m_ActionControlType="Aim"/>)");
	const SceneObject& picture = *hud.Find("Place/Picture");
	PlayerGameData& player = *PlayerGameData::CurrentClient();
	RunFrame();
	EXPECT_FALSE(picture.IsActive());
	// No frame runs between the change and the check: the picture has to follow the weapon at
	// once.
	player.SetCurrentWeapon(WeaponID::Kestrel77);
	EXPECT_TRUE(picture.IsActive());
	player.SetCurrentWeapon(WeaponID::Glock);
	EXPECT_FALSE(picture.IsActive());

	// If a weapon is drawn while shooting is locked, the button appears after unlocking.
	InputSystem::InputLocking& locking = *InputManager::Instance()->InputLocking();
	locking.LockShooting(player);
	player.SetCurrentWeapon(WeaponID::Morrow55);
	// The frame gives the button a chance to appear too early, so the check proves that the lock
	// holds it back.
	RunFrame();
	EXPECT_FALSE(picture.IsActive());
	locking.UnlockShooting(player);
	RunFrame();
	EXPECT_TRUE(picture.IsActive());
}

TEST(SpecialAbilityButtonTest, FillsDuringTheCooldownAndTurnsRedWithoutPower)
{
	FirstPersonScene scene;
	scene.Ability = AbilityType::HealSelf;
	scene.Spawn(WeaponID::M16);
	// The ability is looked up anew on each call because it is null until some time after the
	// spawn.
	const auto find = [] {
		return AbilityManager::CurrentClient()->GetAbility(Settings::ActionControlType::SpecialAbility);
	};
	ASSERT_TRUE(RunFramesUntil([&] { return find() != nullptr; }, 5.0));
	SceneObject& hud = ShowButton(R"(<SpecialAbilityButton m_Button="../Place" m_ActionControlType="SpecialAbility"
		m_ButtonType="SpecialAbility"><m_MainImage><Item>../Ready</Item></m_MainImage>
		<m_SecondaryImage><Item>../Rest</Item></m_SecondaryImage></SpecialAbilityButton>)");
	const auto& ready = *hud.Find("Ready")->GetComponent<engine::Image>();
	const auto& rest = *hud.Find("Rest")->GetComponent<engine::Image>();
	auto& status = *scene.Player->GetComponent<PlayerStatus>();
	const engine::Color white = engine::Color();
	status.SetPower(100.0f);
	RunFrame();
	EXPECT_EQ(ready.FillAmount(), 1.0f);
	EXPECT_EQ(ready.Color(), white);
	EXPECT_TRUE(ready.IsEnabled());
	EXPECT_FALSE(rest.IsEnabled());
	// Without power the fill is not what changes: the image is tinted, and its green part falls
	// below one half.
	status.SetPower(0.0f);
	RunFrame();
	EXPECT_LT(ready.Color().G, 0.5f);

	// The heal gets full power and a wounded player to work on. The rest of the test needs Execute
	// to succeed, hence the assertion.
	status.SetPower(100.0f);
	status.SetActualHP(50.0f);
	ASSERT_TRUE(find()->Execute());
	// The fill is read after the ability has ended, when the cooldown is still near its beginning.
	ASSERT_TRUE(RunFramesUntil([&] { return !find()->IsAbilityRunning(); }, 8.0));
	RunFrame();
	const float begun = ready.FillAmount();
	EXPECT_LT(begun, 0.5f);
	// The two images complement each other: if one is filled to 0.2, the other shows 0.8.
	EXPECT_NEAR(rest.FillAmount(), 1.0f - begun, 0.001f);
	EXPECT_TRUE(rest.IsEnabled());
	// The comparison is exact, so the fill has to end at 1 itself and not just close to it. The
	// second image is switched off by then.
	EXPECT_TRUE(RunFramesUntil([&] { return ready.FillAmount() == 1.0f; }, 60.0));
	EXPECT_FALSE(rest.IsEnabled());
	// Picture is not below Control, so it does not vanish with it by itself. The button has to
	// hide it when it is deactivated.
	hud.Find("Control")->SetActive(false);
	EXPECT_FALSE(hud.Find("Place/Picture")->IsActive());
}
