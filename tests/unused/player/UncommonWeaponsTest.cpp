/*
 * Tries out unusual weapons in a first-person scene by putting their components in place of the
 * M16's and then spawning an M16. The replacement has to be made before the spawn. Input is
 * simulated with a key and a hold time, frames are run, and the ammunition count tells whether and
 * when a shot was fired. Where a weapon depends on its animations, the test supplies a small
 * controller with known state lengths.
 */
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"
#include "game/player/viewmodel/WeaponAnimators.h"
#include "game/weapons/bullets/Bullet.h"
#include "unused/player/shooters/BowShooters.h"
#include "unused/player/shooters/ChainsawShooter.h"
#include "unused/player/shooters/TripMineShooter.h"
#include "unused/player/viewmodel/BowAnimator.h"
#include "unused/player/viewmodel/MeleeWeaponAnimator.h"

#include "tests/game/player/FirstPersonScene.h"
#include "tests/game/player/UncommonWeaponsTest.h"
#include "tests/support/OwnData.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

using engine::KeyCode;

namespace
{

// Returns the seconds from pressing the button to the first shot, or -1 if there was none.
double SecondsToFirstShot(FirstPersonScene& ioScene, double inHold)
{
	const std::shared_ptr<WeaponItem> item = ioScene.Weapon()->WeaponItem();
	// The weapon need not be full: a shot is noticed as any change from this count.
	const int full = item->AmmoCount();
	const double start = engine::Time::Now();
	// The button stays down while the frames below run. If a shot comes early, the function
	// returns with the button still held.
	ioScene.Input.Press(KeyCode::MouseLeft, inHold);
	// Waits up to one second beyond the release, so that a shot fired late is noticed too. A shot
	// counts at the end of its frame, so the result can be up to a frame too long.
	while (item->AmmoCount() == full && engine::Time::Now() < start + inHold + 1.0)
	{
		RunFrame();
	}
	return item->AmmoCount() < full ? engine::Time::Now() - start : -1.0;
}

} // namespace

TEST(UncommonWeaponsTest, ChainsawSpinsUpBeforeItCuts)
{
	FirstPersonScene scene;
	PutInPlaceOfM16(R"(<ChainsawShooter m_MainAudioSource="Sound" m_Bullet="Weapons/Bullet" m_BaseFireRate="0.2"
		m_ShootSound="Sounds/Weapons/dry" m_IdleLoopSound="Sounds/Weapons/dry" m_StartingSound="Sounds/Weapons/dry"/>)");
	scene.Spawn(WeaponDefs::WeaponID::M16);
	ASSERT_NE(scene.Weapon(), nullptr);
	// The helper's -1 for no shot is what makes the result negative.
	EXPECT_LT(SecondsToFirstShot(scene, 0.3), 0.0) << "released while it spins up";
	RunSeconds(1.0);
	const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
	const double first = SecondsToFirstShot(scene, 2.5);
	EXPECT_NEAR(first, 0.55, 0.1);
	const int before = item->AmmoCount();
	// The button was pressed for 2.5 seconds and about 0.55 have passed, so the saw cuts
	// throughout this second. One shot every 0.2 seconds makes 5, give or take one at the ends.
	RunSeconds(1.0);
	EXPECT_NEAR(before - item->AmmoCount(), 5, 1);
	// About 3.55 seconds after the press the button has long been released, and from here on the
	// count must stand still.
	RunSeconds(2.0);
	const int after = item->AmmoCount();
	RunSeconds(1.0);
	EXPECT_EQ(item->AmmoCount(), after);
}

TEST(UncommonWeaponsTest, ChargedGunFiresOnceCharged)
{
	FirstPersonScene scene;
	PutInPlaceOfM16(R"(<QuickShotShooterCharged m_ChargeSound="Sounds/Weapons/M16_reload"/>
		<QuickShotShooter m_MainAudioSource="Sound" m_Bullet="Weapons/Bullet" m_ShootSound="Sounds/Weapons/M16_shot"/>)");
	scene.Spawn(WeaponDefs::WeaponID::M16);
	ASSERT_NE(scene.Weapon(), nullptr);
	// The charging time is the length of the charge sound, so it is read from the clip and the
	// test follows if the sound changes.
	const float charge = engine::AudioClip::LoadResource("Sounds/Weapons/M16_reload")->Length();
	// Released halfway through the charge, the gun must not fire, not even within the second after
	// that.
	EXPECT_LT(SecondsToFirstShot(scene, charge * 0.5), 0.0);
	RunSeconds(charge + 1.0);
	EXPECT_NEAR(SecondsToFirstShot(scene, charge + 1.0), charge, 0.2);
}

TEST(UncommonWeaponsTest, DrawingABowIsAudible)
{
	FirstPersonScene scene;
	// Shoot starts the draw, and Aim Idle then loops until Shoot turns false. Only the release
	// therefore leads to the Shoot state.
	ReplaceData("Animations/Hands/Bow.animator", R"(<Controller>
		<Bool Name="Shoot"/><Bool Name="Aim"/><Bool Name="Holster"/><Float Name="Shoot_Handling" Value="1"/>
		<Layer Name="Actions">
			<State Name="Idle" Length="1" Loop="true"><To State="Aim In Tree" When="Shoot"/></State>
			<State Name="Aim In Tree" Length="0.5"><To State="Aim Idle" Exit="1"/></State>
			<State Name="Aim Idle" Length="0.2" Loop="true"><To State="Shoot Tree" When="!Shoot"/></State>
			<Tree Name="Shoot Tree"><State Name="Shoot" Length="0.4"><To State="Idle" Exit="1"/></State></Tree>
		</Layer>
	</Controller>)");
	PutInPlaceOfM16(
	    R"(<BowShooter m_BaseShotDuration="0.4" m_MainAudioSource="Sound" m_Bullet="Weapons/Bullet" m_ShootSound="Sounds/Weapons/M16_shot"
		m_BowInSound="Sounds/Weapons/draw"/>)",
	    R"(BowAnimator m_CanReload="false")", "Animations/Hands/Bow");
	scene.Spawn(WeaponDefs::WeaponID::M16);
	ASSERT_NE(scene.Weapon(), nullptr);
	scene.Input.Press(KeyCode::MouseLeft, 1.0);
	RunSeconds(0.2);
	const auto& source = *scene.Weapon()->GetComponentInChildren<engine::AudioSource>();
	EXPECT_TRUE(source.IsPlaying());
	const int full = scene.Weapon()->WeaponItem()->AmmoCount();
	// 0.9 seconds after the press the half-second draw is over, but the button is still held until
	// 1.0.
	RunSeconds(0.7);
	EXPECT_EQ(scene.Weapon()->WeaponItem()->AmmoCount(), full) << "the bow is still drawn";
	// Now at 1.5 seconds, half a second after the release: exactly one arrow is gone.
	RunSeconds(0.6);
	EXPECT_EQ(scene.Weapon()->WeaponItem()->AmmoCount(), full - 1);
}

TEST(UncommonWeaponsTest, SwordSwingsInTheMovementDirectionAndFromAboveWhenAiming)
{
	using MeleeBigType = PlayerAnimationDefs::MeleeBigType;
	FirstPersonScene scene;
	// The swings to the left and right are single states. The one from above has two, and its
	// first part waits until Chop is back at 0.
	ReplaceData("Animations/Hands/Sword.animator", R"(<Controller>
		<Integer Name="Chop"/><Bool Name="Holster"/><Float Name="Chop_Handling" Value="1"/>
		<Layer Name="Actions">
			<State Name="Idle" Length="1" Loop="true"><To State="Chop_Left_Katana_01" When="Chop = 5"/>
				<To State="Chop_Right_Katana_01" When="Chop = 4"/><To State="Chop_Front_Katana_01_Start" When="Chop = 3"/></State>
			<State Name="Chop_Left_Katana_01" Length="0.3"><To State="Idle" Exit="1"/></State>
			<State Name="Chop_Right_Katana_01" Length="0.3"><To State="Idle" Exit="1"/></State>
			<State Name="Chop_Front_Katana_01_Start" Length="0.3"><To State="Chop_Front_Katana_01_End" When="Chop = 0"/></State>
			<State Name="Chop_Front_Katana_01_End" Length="0.3"><To State="Idle" Exit="1"/></State>
		</Layer>
	</Controller>)");
	PutInPlaceOfM16(R"(<OneShotShooter m_MainAudioSource="Sound"/>)", "MeleeWeaponAnimator", "Animations/Hands/Sword");
	scene.Spawn(WeaponDefs::WeaponID::M16);
	ASSERT_NE(scene.Weapon(), nullptr);
	std::vector<MeleeBigType> begun;
	int ended = 0;
	scene.Weapon()->GetComponent<MeleeWeaponAnimator>()->OnBigMeleeStateChanged.Add(
	    [&](ReactionDefs::AnimatorStateProgress inProgress, MeleeBigType inType) {
		    if (inProgress == ReactionDefs::AnimatorStateProgress::Began)
		    {
			    begun.push_back(inType);
		    }
		    // Counts the ends of all types together. With the list of beginnings it shows that the
		    // two states of the swing from above are reported as one swing.
		    ended += inProgress == ReactionDefs::AnimatorStateProgress::Ended ? 1 : 0;
	    });
	// A with the left button swings left and D swings right. A with the right button still swings
	// from above, so aiming takes precedence over the direction.
	for (const auto& [way, button] :
	     {std::pair(KeyCode::A, KeyCode::MouseLeft), std::pair(KeyCode::D, KeyCode::MouseLeft),
	      std::pair(KeyCode::A, KeyCode::MouseRight)})
	{
		// The direction is held for 0.6 seconds and the button pressed after 0.3, so the player is
		// moving when the swing is chosen. The pause after it is longer than both 0.3-second parts
		// of the swing from above.
		scene.Input.Press(way, 0.6);
		RunSeconds(0.3);
		scene.Input.Press(button, 0.1);
		RunSeconds(1.2);
	}
	EXPECT_THAT(begun,
	            testing::ElementsAre(MeleeBigType::LeftKatana, MeleeBigType::RightKatana, MeleeBigType::UpKatana));
	EXPECT_EQ(ended, 3);
}

TEST(UncommonWeaponsTest, MineIsAttachedToAWallWithinReach)
{
	FirstPersonScene scene;
	ReplaceData("templates/Tests/Mine.xml", R"(<Object name="Mine"><Bullet/></Object>)");
	PutInPlaceOfM16(
	    R"(<TripMineShooter m_MainAudioSource="Sound" m_ShootSound="Sounds/Weapons/dry" m_Bullet="Tests/Mine"
		m_TripMineTransform="Weapon"/>)");
	scene.Spawn(WeaponDefs::WeaponID::M16);
	ASSERT_NE(scene.Weapon(), nullptr);
	const std::shared_ptr<WeaponItem> item = scene.Weapon()->WeaponItem();
	const int full = item->AmmoCount();
	const engine::SceneObject& inHand = *scene.Weapon()->Holder().Find("Weapon");
	// As the event of the throwing clip does.
	const auto open = [&] { scene.Weapon()->GetComponent<FirearmWeaponAnimator>()->OnExplosiveActionBegin(); };
	// Without a wall in front, the throw event must do nothing: no mine is used up and the one in
	// the hand stays visible.
	EXPECT_FALSE(scene.Weapon()->CanBeWeaponUsed());
	open();
	EXPECT_EQ(item->AmmoCount(), full);
	EXPECT_TRUE(inHand.IsActive());

	engine::SceneObject& wall = engine::SceneObject::Create("Wall");
	const engine::Vector3 way = scene.Player->Forward();
	// The wall's centre is 1.3 ahead and it is 0.2 thick, so its near face is 1.2 away, the
	// distance expected of the mine below.
	wall.SetPose(scene.Player->Position() + way * 1.3f, scene.Player->Rotation());
	wall.AddComponent<engine::BoxCollider>().SetSize({6.0f, 6.0f, 0.2f});
	// The weapon needs a frame to notice the new wall.
	RunFrame();
	EXPECT_TRUE(scene.Weapon()->CanBeWeaponUsed());
	// The player looks away during the throw: the mine still goes to the position found before.
	wall.SetActive(false);
	RunFrame();
	open();
	EXPECT_EQ(item->AmmoCount(), full - 1);
	EXPECT_FALSE(inHand.IsActive());
	const auto isOnWall = [&](const Bullet* inMine) {
		// Only the distance along the view is compared, so the height of the mine doesn't matter.
		// Its forward direction has to point back at the player, away from the wall.
		const engine::Vector3 place = inMine->Holder().Position() - scene.Player->Position();
		return std::abs(Dot(place, way) - 1.2f) < 0.05f && Dot(inMine->Holder().Forward(), way) < -0.99f;
	};
	const std::vector<Bullet*> mines = engine::FindComponents<Bullet>(true);
	EXPECT_EQ(std::count_if(mines.begin(), mines.end(), isOnWall), 1);
}
