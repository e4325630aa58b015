// Procedural animation of the hands and the weapon in first person. A weapon that doesn't move looks glued to the
// screen.

#include "tests/game/player/FirstPersonScene.h"

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/core/Resources.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/player/camera/CameraAnimator.h"
#include "game/player/viewmodel/AssetLoader_Weapon.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>

using engine::KeyCode;
using engine::Vector3;
using ParameterKind = engine::AnimatorParameter::Kind;
using WeaponDefs::WeaponID;

namespace
{

struct WrittenParameter
{
	const char* Name;
	ParameterKind Type;
};

// The engine silently ignores writes to a parameter that the controller doesn't have.
void ExpectParameters(const std::string& inController, std::initializer_list<WrittenParameter> inParameters)
{
	const auto controller = engine::Resources::Load<engine::AnimatorController>(inController);
	ASSERT_NE(controller, nullptr) << inController;
	for (const WrittenParameter& parameter : inParameters)
	{
		const auto& known = controller->Parameters();
		const auto found = std::ranges::find(known, parameter.Name, &engine::AnimatorParameter::Name);
		ASSERT_NE(found, known.end()) << inController << ": " << parameter.Name;
		EXPECT_EQ(found->Type, parameter.Type) << inController << ": " << parameter.Name;
	}
}

// Pose of the weapon relative to the camera.
struct WeaponPose
{
	Vector3 Place;
	engine::Quaternion Turned;
};

class HandsInMotionTest : public testing::Test
{
protected:
	WeaponPose WeaponInView() const
	{
		const engine::SceneObject& eyes = m_Scene.Player->GetComponent<PlayerGameData>()->SceneCamera()->Holder();
		const engine::SceneObject& weapon =
		    *Extensions::GetSceneObjectInChildren(m_Scene.Weapon()->Holder(), "Weapon", false, true);
		return {eyes.Rotation().Inverse() * (weapon.Position() - eyes.Position()),
		        eyes.Rotation().Inverse() * weapon.Rotation()};
	}

	// Returns the largest movement and the largest rotation of the weapon away from its current pose.
	WeaponPose Farthest(double inSeconds, double inFrame = engine::Time::SERVER_FRAME) const
	{
		const WeaponPose start = WeaponInView();
		WeaponPose farthest;
		float degrees = 0.0f;
		for (double passed = 0.0; passed < inSeconds; passed += inFrame)
		{
			engine::Frame::Run(inFrame);
			const WeaponPose now = WeaponInView();
			const Vector3 way = now.Place - start.Place;
			farthest.Place = way.SquaredLength() > farthest.Place.SquaredLength() ? way : farthest.Place;
			const engine::Quaternion turned = start.Turned.Inverse() * now.Turned;
			if (engine::Angle(engine::Quaternion(), turned) > degrees)
			{
				degrees = engine::Angle(engine::Quaternion(), turned);
				farthest.Turned = turned;
			}
		}
		return farthest;
	}

	// Returns the largest change of the field of view from one frame to the next, in degrees.
	float LargestZoom(double inSeconds) const
	{
		const engine::Camera& camera = *m_Scene.Player->GetComponent<PlayerGameData>()->SceneCamera();
		float largest = 0.0f;
		for (double passed = 0.0; passed < inSeconds; passed += engine::Time::SERVER_FRAME)
		{
			const float before = camera.FieldOfView();
			RunFrame();
			largest = std::max(largest, std::abs(camera.FieldOfView() - before));
		}
		return largest;
	}

	static float Degrees(const WeaponPose& inPose) { return engine::Angle(engine::Quaternion(), inPose.Turned); }

	FirstPersonScene m_Scene;
};

} // namespace

TEST(AnimatorParametersTest, ControllersHaveTheParametersThatTheCodeWrites)
{
	int weapons = 0;
	for (const auto& file : std::filesystem::directory_iterator("data/Animations/Hands"))
	{
		const std::string name = file.path().stem().string();
		if (file.path().extension() != ".animator" || name == "View")
		{
			continue;
		}
		++weapons;
		ExpectParameters("Animations/Hands/" + name, {{"Shoot", ParameterKind::Bool},
		                                              {"Aim", ParameterKind::Bool},
		                                              {"Run", ParameterKind::Bool},
		                                              {"Holster", ParameterKind::Bool},
		                                              {"Holster_Speed", ParameterKind::Float},
		                                              {"Speed", ParameterKind::Float},
		                                              {"Direction", ParameterKind::Float},
		                                              {"Locomotion", ParameterKind::Bool},
		                                              {"Death", ParameterKind::Bool},
		                                              {"Turn", ParameterKind::Integer},
		                                              {"Ability", ParameterKind::Integer},
		                                              {"Shoot_Handling", ParameterKind::Float},
		                                              {"Reload", ParameterKind::Bool},
		                                              {"Full", ParameterKind::Bool}});
	}
	EXPECT_GT(weapons, 10);
	ExpectParameters("Animations/Hands/View", {{"Aim", ParameterKind::Bool},
	                                           {"Run", ParameterKind::Bool},
	                                           {"Shoot", ParameterKind::Bool},
	                                           {"Crouch", ParameterKind::Bool},
	                                           {"Death", ParameterKind::Bool},
	                                           {"Locomotion", ParameterKind::Bool},
	                                           {"Shoot_Handling", ParameterKind::Float},
	                                           {"Aim_Handling", ParameterKind::Float},
	                                           {"Steady_Aim", ParameterKind::Float},
	                                           {"Speed", ParameterKind::Float},
	                                           {"Direction", ParameterKind::Float},
	                                           {"CameraSceneFOV", ParameterKind::Float},
	                                           {"CameraWeaponFOV", ParameterKind::Float},
	                                           {"Weapon_Type", ParameterKind::Integer},
	                                           {"Melee", ParameterKind::Integer},
	                                           {"Chop", ParameterKind::Integer}});
	// The parameters of third-person bodies that network entities write. The animator parts of bots have their own
	// names for the rest.
	ExpectParameters("Animations/Human",
	                 {{"Holster", ParameterKind::Bool},      {"Weapon_Type", ParameterKind::Integer},
	                  {"Weapon_ID", ParameterKind::Integer}, {"ReloadSpeedMultiplier", ParameterKind::Float},
	                  {"Shoot", ParameterKind::Bool},        {"Reload", ParameterKind::Bool},
	                  {"Full", ParameterKind::Bool},         {"POI", ParameterKind::Integer},
	                  {"Death", ParameterKind::Bool},        {"Shoot_Handling", ParameterKind::Float},
	                  {"Turn", ParameterKind::Integer},      {"Grenade", ParameterKind::Integer},
	                  {"Flash", ParameterKind::Bool},        {"Obstacle", ParameterKind::Integer},
	                  {"Speed", ParameterKind::Float},       {"Direction", ParameterKind::Float},
	                  {"Crouch", ParameterKind::Bool},       {"Run", ParameterKind::Bool},
	                  {"Aim", ParameterKind::Bool},          {"Unarmed", ParameterKind::Bool}});
}

TEST_F(HandsInMotionTest, WeaponLagsBehindTheView)
{
	m_Scene.Spawn(WeaponID::M16);
	EXPECT_LT(Degrees(Farthest(1.0)), 0.7f) << "only the breathing motion is left";
	m_Scene.Input.MoveMouse({500.0f, 0.0f}, 0.5);
	const WeaponPose aside = Farthest(0.6);
	EXPECT_GT(Degrees(aside), 1.5f);
	EXPECT_LT(Degrees(aside), 8.0f);
	EXPECT_LT(aside.Place.X, -0.003f) << "to the left while turning right";
	RunSeconds(1.5);
	m_Scene.Input.MoveMouse({500.0f, 0.0f}, 0.5);
	EXPECT_NEAR(Degrees(Farthest(0.6, 0.01)), Degrees(aside), 0.2f * Degrees(aside)) << "at 100 frames a second";
	RunSeconds(1.5);
	m_Scene.Input.MoveMouse({0.0f, 500.0f}, 0.5);
	const float pitch = m_Scene.Player->GetComponent<PlayerGameData>()->SceneCamera()->Holder().Forward().Y;
	const WeaponPose upOrDown = Farthest(0.6);
	const bool looksUp = m_Scene.Player->GetComponent<PlayerGameData>()->SceneCamera()->Holder().Forward().Y > pitch;
	EXPECT_EQ(upOrDown.Place.Y < 0.0f, looksUp);
	EXPECT_GT(Degrees(upOrDown), 1.0f);
	RunSeconds(2.0);
	EXPECT_LT(Degrees(Farthest(1.0)), 0.7f) << "comes to rest";
}

TEST_F(HandsInMotionTest, WeaponPutAwayWhileTurningIsDrawnStraight)
{
	m_Scene.Others = {WeaponID::Glock};
	m_Scene.Spawn(WeaponID::M16);
	const WeaponPose held = WeaponInView();
	m_Scene.Input.MoveMouse({1500.0f, 0.0f}, 1.0).Press(KeyCode::Digit2, 0.1);
	RunSeconds(3.0);
	m_Scene.Input.Press(KeyCode::Digit1, 0.1);
	RunSeconds(2.0);
	ASSERT_EQ(m_Scene.Weapon()->m_WeaponID, WeaponID::M16);
	EXPECT_LT(engine::Angle(held.Turned, WeaponInView().Turned), 1.5f);
}

TEST_F(HandsInMotionTest, WeaponSwingsWithAHalfTurnAndDipsOnLanding)
{
	m_Scene.Spawn(WeaponID::M16);
	m_Scene.Input.Press(KeyCode::Z, 0.1);
	EXPECT_GT(Degrees(Farthest(0.5)), 8.0f);
	RunSeconds(1.0);
	m_Scene.Player->SetPosition({0.0f, 4.0f, 0.0f});
	const engine::SceneObject& weapons = *TransformUtilities::FindDeepChild(*m_Scene.Player, "Weapons_Holder");
	float lowest = 0.0f;
	for (double passed = 0.0; passed < 2.0; passed += engine::Time::SERVER_FRAME)
	{
		RunFrame();
		lowest = std::min(lowest, weapons.LocalPosition().Y);
	}
	EXPECT_LT(lowest, -0.02f);
}

// Switching hands must not drop the weapon, for example when the normal hands come back after an ability.
TEST_F(HandsInMotionTest, OnlyDeathDropsTheWeapon)
{
	m_Scene.Spawn(WeaponID::M16);
	const WeaponPose held = WeaponInView();
	m_Scene.Selector().SwitchHands(nullptr);
	RunSeconds(1.0);
	EXPECT_LT(engine::Distance(WeaponInView().Place, held.Place), 0.02f);
	auto& status = *m_Scene.Player->GetComponent<PlayerStatus>();
	status.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	RunSeconds(1.0);
	EXPECT_GT(engine::Distance(WeaponInView().Place, held.Place), 0.2f);
	status.Restart();
	RunSeconds(2.0);
	EXPECT_LT(engine::Distance(WeaponInView().Place, held.Place), 0.02f);
}

TEST_F(HandsInMotionTest, EmptyHandsAreHidden)
{
	m_Scene.Spawn(WeaponID::M16);
	const engine::SceneObject& hands = *m_Scene.Selector().OriginalHands();
	EXPECT_TRUE(hands.IsActive());
	m_Scene.Selector().HolsterWeapon();
	RunSeconds(2.0);
	EXPECT_FALSE(hands.IsActive());
	m_Scene.Selector().SelectWeapon(WeaponID::M16, false);
	RunSeconds(2.0);
	EXPECT_TRUE(hands.IsActive());
	m_Scene.Selector().HolsterWeapon(true);
	EXPECT_FALSE(hands.IsActive()) << "at once";
	m_Scene.Selector().SelectWeapon(WeaponID::M16, true);
	EXPECT_TRUE(hands.IsActive());
	m_Scene.Selector().PurgeAllWeapons();
	EXPECT_FALSE(hands.IsActive());
}

// An ability's item may be loaded in the middle of a fight.
TEST_F(HandsInMotionTest, WeaponLoadedLateLeavesTheCurrentOneInHand)
{
	using Loader = Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon;
	m_Scene.Others = {WeaponID::Emblem38};
	m_Scene.Spawn(WeaponID::M16);
	const auto* hands = m_Scene.Selector().OriginalHands()->GetComponentInChildren<engine::Animator>(true);
	const auto holdIt = [hands] { return hands->IsEnabled() && hands->Controller() != nullptr; };
	EXPECT_TRUE(holdIt()) << "the revolver was loaded after the rifle was drawn";
	m_Scene.Selector().SelectWeapon(WeaponID::Emblem38, true);
	bool isThere = false;
	m_Scene.Selector().GetComponent<Loader>()->LoadWeaponWithCallback(
	    WeaponID::Tripmine, [&](WeaponItem&) { isThere = true; }, 1);
	while (!isThere)
	{
		RunFrame();
	}
	EXPECT_TRUE(holdIt());
}

// Death camera: at standing height, where no furniture is in the way, and right above the body, where there can't be a
// wall.
TEST_F(HandsInMotionTest, DeathCameraIsLevelAndAboveTheBody)
{
	m_Scene.Spawn(WeaponID::M16);
	const engine::SceneObject& eyes = m_Scene.Player->GetComponent<PlayerGameData>()->SceneCamera()->Holder();
	const Vector3 alive = eyes.Position();
	m_Scene.Player->GetComponent<PlayerStatus>()->DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	RunSeconds(2.0);
	EXPECT_NEAR(eyes.Right().Y, 0.0f, 0.02f);
	EXPECT_NEAR(eyes.Forward().Y, 0.0f, 0.05f);
	EXPECT_GE(eyes.Position().Y, alive.Y);
	EXPECT_LT((eyes.Position() - alive).Length(), 0.3f);
}

TEST_F(HandsInMotionTest, NearPlaneCutsNoHolesIntoATouchedPillar)
{
	m_Scene.Spawn(WeaponID::M16);
	const engine::Camera& camera = *m_Scene.Player->GetComponent<PlayerGameData>()->SceneCamera();
	const float inOpenSpace = camera.NearPlane();
	engine::SceneObject& pillar = engine::SceneObject::Create("Pillar");
	pillar.SetPosition(camera.Holder().Position() + camera.Holder().Right() * 0.6f);
	pillar.AddComponent<engine::BoxCollider>().SetSize({0.5f, 4.0f, 0.5f});
	RunSeconds(0.1);
	EXPECT_LT(camera.NearPlane(), 0.06f);
	EXPECT_EQ(camera.Holder().Find("OutlineCamera")->GetComponent<engine::Camera>()->NearPlane(), camera.NearPlane())
	    << "both use the same depth buffer";
	pillar.Destroy();
	RunSeconds(0.1);
	EXPECT_EQ(camera.NearPlane(), inOpenSpace);
}

TEST_F(HandsInMotionTest, DeathCameraTurnsAwayFromNearObstacles)
{
	m_Scene.Spawn(WeaponID::M16);
	const engine::SceneObject& eyes = m_Scene.Player->GetComponent<PlayerGameData>()->SceneCamera()->Holder();
	const Vector3 before = eyes.Forward();
	// A corner: blocked ahead and to the right.
	for (const Vector3& way : {eyes.Forward(), eyes.Right()})
	{
		engine::SceneObject& shelf = engine::SceneObject::Create("Shelf");
		shelf.SetPose(eyes.Position() + way * 0.8f, engine::Quaternion::LookRotation(way));
		shelf.AddComponent<engine::BoxCollider>().SetSize({4.0f, 4.0f, 0.4f});
	}
	auto& status = *m_Scene.Player->GetComponent<PlayerStatus>();
	status.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	RunSeconds(2.0);
	EXPECT_FALSE(engine::PhysicsWorld::Raycast({eyes.Position(), eyes.Forward()}, 3.0f, 1 << 0));
	EXPECT_GT(Dot(m_Scene.Player->Forward(), before), 0.99f) << "the body keeps its rotation";
	status.Restart();
	RunSeconds(1.0);
	EXPECT_GT(Dot(eyes.Forward(), before), 0.99f);
}

// A steadier aim sways less.
TEST_F(HandsInMotionTest, ScopedViewSwaysAndRecoils)
{
	m_Scene.Spawn(WeaponID::Kestrel77);
	const engine::SceneObject& eyes = m_Scene.Player->GetComponent<PlayerGameData>()->SceneCamera()->Holder();
	const auto sway = [&](double inSeconds) {
		const Vector3 start = eyes.Forward();
		float farthest = 0.0f;
		for (double passed = 0.0; passed < inSeconds; passed += engine::Time::SERVER_FRAME)
		{
			RunFrame();
			farthest = std::max(farthest, engine::Angle(start, eyes.Forward()));
		}
		return farthest;
	};
	EXPECT_LT(sway(2.0), 0.01f);
	m_Scene.Input.Hold(KeyCode::MouseRight);
	RunSeconds(1.0);
	const float usual = sway(5.0);
	EXPECT_GT(usual, 0.05f);
	EXPECT_LT(usual, 0.5f);
	const engine::SceneObject& view = *TransformUtilities::FindDeepChild(*m_Scene.Player, "Bob");
	m_Scene.Input.Press(KeyCode::MouseLeft, 0.1);
	float thrown = 0.0f;
	for (int i = 0; i < 15; ++i)
	{
		RunFrame();
		thrown = std::min(thrown, view.LocalPosition().Z);
	}
	EXPECT_LT(thrown, -0.01f);
	RunSeconds(2.0);
	auto& rig = *m_Scene.Player->GetComponentInChildren<CameraAnimator>();
	rig.SetSteadyAim(2.0f);
	RunSeconds(0.2);
	EXPECT_LT(sway(5.0), usual * 0.2f);
}

TEST_F(HandsInMotionTest, MaskIsVisibleUntilItIsOnTheFace)
{
	m_Scene.Mask = MaskDefs::MaskID::Rigby;
	m_Scene.Spawn(WeaponID::M16);
	m_Scene.Selector().DoMaskAction();
	const auto size = [] {
		const engine::SceneObject* held = engine::FindObject("FPV_Mask_Rigby");
		return held != nullptr ? held->GetComponentInChildren<engine::MeshRenderer>()->Holder().WorldScale().X : 0.0f;
	};
	RunSeconds(0.5);
	EXPECT_NEAR(size(), 1.0f, 0.01f);
	RunSeconds(0.8);
	EXPECT_LT(size(), 0.01f);
}

TEST_F(HandsInMotionTest, GrenadesAndMasksLeaveTheFieldOfViewAlone)
{
	m_Scene.Others = {WeaponID::FragGrenade};
	m_Scene.Mask = MaskDefs::MaskID::Rigby;
	m_Scene.Spawn(WeaponID::M16);
	m_Scene.Selector().SelectWeapon(WeaponID::FragGrenade, false);
	EXPECT_LT(LargestZoom(2.0), 0.1f);
	m_Scene.Selector().DoMaskAction();
	EXPECT_LT(LargestZoom(4.0), 0.1f);
}

TEST_F(HandsInMotionTest, ScopeZoomsWithoutJumps)
{
	m_Scene.Others = {WeaponID::Glock};
	m_Scene.Spawn(WeaponID::Kestrel77);
	m_Scene.Input.Press(KeyCode::MouseRight, 0.1);
	EXPECT_LT(LargestZoom(1.0), 15.0f);
	m_Scene.Input.Press(KeyCode::MouseRight, 2.0);
	RunSeconds(1.0);
	m_Scene.Input.Press(KeyCode::Digit2, 0.1);
	EXPECT_LT(LargestZoom(2.0), 15.0f);
}

// The weapon must not move on to the eye while the view already zooms out.
TEST_F(HandsInMotionTest, ShortTapRaisesTheScopeOnlyHalfway)
{
	m_Scene.Spawn(WeaponID::Kestrel77);
	const auto raise = [this](double inSeconds) {
		m_Scene.Input.Press(KeyCode::MouseRight, inSeconds);
		return Farthest(1.0).Place.Length();
	};
	EXPECT_LT(raise(0.1), 0.7f * raise(0.5));
}

TEST_F(HandsInMotionTest, ScopeIsWholeUntilItDisappearsAtTheEye)
{
	m_Scene.Spawn(WeaponID::Kestrel77);
	const engine::SceneObject& tube =
	    *Extensions::GetSceneObjectInChildren(m_Scene.Weapon()->Holder(), "Scope", false, true);
	const float size = tube.LocalScale().X;
	const auto isHidden = [&] { return tube.LocalScale().X < 0.01f * size; };
	m_Scene.Input.Hold(KeyCode::MouseRight);
	for (int frame = 0; frame < 10 && !isHidden(); ++frame)
	{
		EXPECT_FLOAT_EQ(tube.LocalScale().X, size) << frame;
		RunFrame();
	}
	EXPECT_TRUE(isHidden());
}

TEST_F(HandsInMotionTest, GunIsLoweredAgainAfterAGestureInASprint)
{
	m_Scene.Ability = AbilityType::AmmoDrop;
	m_Scene.Spawn(WeaponID::M16);
	const WeaponPose held = WeaponInView();
	m_Scene.Input.Hold(KeyCode::W).Hold(KeyCode::LeftShift);
	RunSeconds(1.0);
	m_Scene.Input.Press(KeyCode::F, 0.1);
	RunSeconds(2.5);
	EXPECT_GT(engine::Angle(held.Turned, WeaponInView().Turned), 20.0f);
}

TEST_F(HandsInMotionTest, GunIsLoweredDuringAGestureIfAnotherOneIsSelected)
{
	m_Scene.Ability = AbilityType::AmmoDrop;
	m_Scene.Others = {WeaponID::Glock};
	m_Scene.Spawn(WeaponID::M16);
	const WeaponPose held = WeaponInView();
	m_Scene.Input.Press(KeyCode::F, 0.1).Wait(0.1).Press(KeyCode::Digit2, 0.1);
	RunSeconds(0.6);
	ASSERT_EQ(m_Scene.Weapon()->m_WeaponID, WeaponID::M16);
	EXPECT_LT(WeaponInView().Place.Y, held.Place.Y - 0.1f);
}

TEST_F(HandsInMotionTest, PrimaryWeaponComesUpAtOnceAfterARespawn)
{
	m_Scene.Others = {WeaponID::Glock, WeaponID::FragGrenade};
	m_Scene.Ability = AbilityType::Bulldozer; // loads the heavy unit's gun
	m_Scene.Spawn(WeaponID::M16);
	auto& status = *m_Scene.Player->GetComponent<PlayerStatus>();
	for (const WeaponID held : {WeaponID::Glock, WeaponID::FragGrenade, WeaponID::Bulldozer})
	{
		m_Scene.Selector().SelectWeapon(held, false);
		RunSeconds(1.0);
		status.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
		RunSeconds(2.0);
		ASSERT_EQ(m_Scene.Weapon()->m_WeaponID, held);
		status.Restart();
		RunSeconds(0.1);
		EXPECT_EQ(m_Scene.Weapon()->m_WeaponID, WeaponID::M16);
		RunSeconds(2.0);
	}
}

TEST_F(HandsInMotionTest, DeathEndsLoadingShells)
{
	m_Scene.Others = {WeaponID::Glock};
	for (const bool isPutAway : {false, true})
	{
		m_Scene.Spawn(WeaponID::SPAS12);
		m_Scene.Weapon()->WeaponItem()->SetAmmoCount(1);
		m_Scene.Input.Press(KeyCode::R, 0.1);
		RunSeconds(1.0);
		const auto& player = *m_Scene.Player->GetComponent<PlayerGameData>();
		ASSERT_TRUE(player.IsReloading());
		if (isPutAway)
		{
			m_Scene.Input.Press(KeyCode::Digit2, 0.1);
			RunSeconds(0.3);
		}
		m_Scene.Player->GetComponent<PlayerStatus>()->DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
		RunSeconds(3.0);
		EXPECT_FALSE(player.IsReloading()) << (isPutAway ? "put away" : "in the hands");
	}
}

// On a server, the heavy unit's gun comes first if another player has the same one and joined earlier.
TEST_F(HandsInMotionTest, RifleLoadedAfterTheHeavyUnitsGunStaysInHandAfterARespawn)
{
	using Loader = Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon;
	m_Scene.Ability = AbilityType::Bulldozer;
	m_Scene.Spawn(WeaponID::Glock);
	m_Scene.Selector().GetComponent<Loader>()->LoadWeaponWithCallback(
	    WeaponID::M16, [](WeaponItem&) {}, 1);
	RunSeconds(4.0); // the player puts on the mask and draws the rifle
	auto& status = *m_Scene.Player->GetComponent<PlayerStatus>();
	status.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr);
	RunSeconds(2.0);
	ASSERT_EQ(m_Scene.Weapon()->m_WeaponID, WeaponID::M16);
	status.Restart();
	RunSeconds(1.0);
	ASSERT_EQ(m_Scene.Weapon()->m_WeaponID, WeaponID::M16);
	EXPECT_TRUE(m_Scene.Weapon()->Holder().IsActive());
}
