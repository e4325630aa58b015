#include "game/characters/models/AssetLoader_3pvModel.h"

#include "engine/animation/AnimatorController.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/MaskEquipAnimator.h"
#include "game/characters/appearance/MaskShotHandler.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/Physics.h"
#include "game/core/scene/PseudoObjectLinker.h"
#include "game/defs/characters/EnemyAnimationDefs.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/entities/combat/NetDamage.h"
#include "game/net/schema/CombatEvents.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/presentation/lighting/ShadowRenderer.h"
#include "game/settings/options/VideoSettings.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/OwnData.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

using DestructionDefs::DamageType;
using engine::SceneObject;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;
using PlayerDefs::PlayerCharacter;
using ::testing::IsEmpty;

namespace
{

constexpr const char* PLAYER = "People/Tested";

// A player in third person, on a floor and dressed by the game's own data.
class PeopleTest : public ::testing::Test
{
protected:
	PeopleTest()
	{
		engine::Template::Load("Level/Assets").Instantiate();
		SceneObject& floor = SceneObject::Create("Floor");
		floor.SetPosition({0.0f, -0.5f, 0.0f});
		floor.AddComponent<engine::BoxCollider>().SetSize({40.0f, 1.0f, 40.0f});
	}

	SceneObject& Dress(PlayerCharacter inCharacter, MaskDefs::MaskID inMask,
	                   ArmorDefs::ArmorID inArmor = ArmorDefs::ArmorID::NoArmour)
	{
		m_Player = engine::Template::Load(PLAYER).Instantiate();
		auto& loader = *m_Player->GetComponent<AssetLoader_3pvModel>();
		loader.Load3pvModel(inCharacter, {{WeaponDefs::WeaponID::M16, 1, "", 30, 150, 0.5f}}, inMask, inArmor, {},
		                    nullptr, nullptr);
		RunSeconds(1.0);
		return *loader.PlayerModel();
	}
	HumanStatus& Status() const { return *m_Player->GetComponent<HumanStatus>(); }

	LogLines m_Log;
	engine::Ref<SceneObject> m_Player;
};

Vector3 PlaceOf(const SceneObject& inModel, engine::BodyBone inBone)
{
	return inModel.GetComponent<engine::Animator>()->Bone(inBone)->Position();
}

} // namespace

TEST_F(PeopleTest, EveryCharacterLoadsAndCanBeHitInTheHead)
{
	for (const PlayerCharacter character : PlayerDefs::CharacterList())
	{
		// Any character may wear any armour of either side.
		const std::vector<ArmorDefs::ArmorID>& armors = ArmorDefs::ArmorListCops();
		const ArmorDefs::ArmorID armor =
		    character == PlayerCharacter::OwenTrask ? ArmorDefs::ArmorID::FlakJacket : armors.back();
		SceneObject& model = Dress(character, PlayerDefs::GetMaskForCharacter(character), armor);
		EXPECT_NE(TransformUtilities::FindDeepChild(model, "3PV_Weapon_M16"), nullptr);
		const Vector3 head = PlaceOf(model, engine::BodyBone::Head) + Vector3(0.0f, 0.12f, 0.0f);
		const auto hit = engine::PhysicsWorld::Raycast({head + Vector3(0.0f, 0.0f, 3.0f), Vector3(0.0f, 0.0f, -1.0f)},
		                                               10.0f, 1 << 17);
		ASSERT_TRUE(hit.has_value());
		EXPECT_EQ(hit->Collider->GetComponent<BodyPartStatus>()->BoneType(), engine::BodyBone::Head);

		// Damage to any body part reaches the player.
		const float health = Status().ActualHP();
		hit->Collider->GetComponent<BodyPartStatus>()->DoDamage(30.0f, DamageType::ShotSmall, nullptr);
		EXPECT_FLOAT_EQ(Status().ActualHP(), health - 30.0f);
		m_Player->Destroy();
		RunFrame();
	}
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(PeopleTest, FeetDoNotSlide)
{
	SceneObject& model = Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::None);
	auto& animator = *model.GetComponent<engine::Animator>();
	// Bots walk at 2 metres a second, strafe at 3.4 and run at 5, players at 6, with two keys at once in both
	// directions.
	for (const Vector3 speed :
	     {Vector3(0, 0, 2), Vector3(2, 0, 0), Vector3(-1.41f, 0, -1.41f), Vector3(3.4f, 0, 0), Vector3(-3.4f, 0, 0),
	      Vector3(0, 0, 5), Vector3(0, 0, 6), Vector3(6, 0, 0), Vector3(0, 0, -6), Vector3(4.24f, 0, 4.24f),
	      Vector3(6, 0, 6), Vector3(-6, 0, 6), Vector3(6, 0, -6)})
	{
		animator.SetFloat("Speed", speed.Z);
		animator.SetFloat("Direction", speed.X);
		RunSeconds(1.0);
		// Foot sliding: while a foot is on the ground, its movement must cancel out the movement of the body.
		float slid = 0.0f;
		float walked = 0.0f;
		Vector3 left = PlaceOf(model, engine::BodyBone::LeftFoot);
		for (int i = 0; i < 60; ++i)
		{
			RunFrame();
			const Vector3 next = PlaceOf(model, engine::BodyBone::LeftFoot);
			const Vector3 way = speed * static_cast<float>(engine::Time::SERVER_FRAME);
			if (next.Y < 0.115f && left.Y < 0.115f)
			{
				const Vector3 slip = next - left + way;
				slid += Vector3(slip.X, 0.0f, slip.Z).Length();
				walked += way.Length();
			}
			left = next;
		}
		EXPECT_GT(walked, 0.0f) << speed.X << " " << speed.Z;
		EXPECT_LT(slid, 0.15f * walked) << speed.X << " " << speed.Z;
	}
}

TEST_F(PeopleTest, DyingCharacterBecomesARagdollAndStandsUpOnRespawn)
{
	// On a map, every place is in a sector.
	SceneObject& sector = SceneObject::Create("Sector");
	sector.SetLayer(Physics::SectorSystem);
	auto& volume = sector.AddComponent<engine::BoxCollider>();
	volume.SetTrigger(true);
	volume.SetSize({40.0f, 40.0f, 40.0f});
	SceneObject& model = Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::Marlow);
	auto& ragdoll = *model.GetComponent<RagdollController>();
	EXPECT_FALSE(ragdoll.RagdollActive());
	model.GetComponent<MaskEquipAnimator>()->OnMaskEquiped();
	Player_DamageEvent headShot;
	headShot.SetIsHead(true);
	m_Player->GetComponent<MaskShotHandler>()->HandleDamageEvent(headShot); // the mask falls off
	model.GetComponent<engine::Animator>()->SetBool("Death", true);
	Status().DoDamage(Status().ActualHP() + 1.0f, DamageType::Fire, nullptr);
	RunSeconds(0.3);
	EXPECT_FALSE(ragdoll.RagdollActive()) << "the death animation plays first";
	RunSeconds(1.2);
	EXPECT_TRUE(ragdoll.RagdollActive());
	RunSeconds(0.8);
	for (const engine::BodyBone bone : {engine::BodyBone::Hips, engine::BodyBone::Head, engine::BodyBone::LeftHand})
	{
		EXPECT_LT(PlaceOf(model, bone).Y, 0.45f);
		EXPECT_GT(PlaceOf(model, bone).Y, -0.05f);
	}
	Status().Restart();
	ragdoll.StandUp(false);
	model.GetComponent<engine::Animator>()->SetBool("Death", false);
	RunSeconds(0.5);
	EXPECT_GT(PlaceOf(model, engine::BodyBone::Head).Y, 1.3f);
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(PeopleTest, CharacterDyingInACrouchDoesNotStandUpFirst)
{
	// The first becomes a ragdoll at once, the second plays a death animation before.
	for (const DamageType cause : {DamageType::ShotBig, DamageType::Fire})
	{
		SceneObject& model = Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::None);
		auto& animator = *model.GetComponent<engine::Animator>();
		animator.SetBool("Crouch", true);
		RunSeconds(1.0);
		const float height = PlaceOf(model, engine::BodyBone::Hips).Y;
		animator.SetBool("Death", true);
		Status().DoDamage(Status().ActualHP() + 1.0f, cause, nullptr);
		float highest = 0.0f;
		for (int i = 0; i < 45; ++i)
		{
			RunFrame();
			highest = std::max(highest, PlaceOf(model, engine::BodyBone::Hips).Y);
		}
		EXPECT_LT(highest, height + 0.05f) << engine::EnumName(cause);
		m_Player->Destroy();
		RunFrame();
	}
}

TEST_F(PeopleTest, HandsOfARunningCharacterDoNotJumpAwayFromTheMask)
{
	SceneObject& model = Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::None);
	auto& animator = *model.GetComponent<engine::Animator>();
	animator.SetBool("Unarmed", true);
	for (const float speed : {1.0f, 6.0f})
	{
		animator.SetFloat("Speed", speed);
		animator.SetInteger("POI", 3);
		RunSeconds(1.7);
		animator.SetInteger("POI", 0);
		Vector3 last = PlaceOf(model, engine::BodyBone::LeftHand);
		for (int frame = 0; frame < 20; ++frame)
		{
			RunFrame();
			const Vector3 next = PlaceOf(model, engine::BodyBone::LeftHand);
			EXPECT_LT(engine::Distance(next, last), 0.16f) << speed;
			last = next;
		}
	}
}

// A heavy unit may turn back in the frame of its death, which hides its body.
TEST_F(PeopleTest, CharacterHiddenWhileDyingBecomesARagdollAtItsNextDeath)
{
	SceneObject& model = Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::None);
	auto& animator = *model.GetComponent<engine::Animator>();
	const auto kill = [this](DamageType inType) { Status().DoDamage(Status().ActualHP() + 1.0f, inType, nullptr); };
	const auto revive = [&] {
		model.SetActive(false);
		Status().Restart();
		animator.SetBool("Death", false);
		model.SetActive(true);
		RunSeconds(0.5);
	};
	for (const DamageType next : {DamageType::Fire, DamageType::ShotBig})
	{
		kill(DamageType::Fire);
		revive();
		animator.SetBool("Death", true);
		kill(next);
		RunSeconds(2.3);
		EXPECT_TRUE(model.GetComponent<RagdollController>()->RagdollActive());
		EXPECT_LT(PlaceOf(model, engine::BodyBone::Hips).Y, 0.45f) << "it falls to the ground";
		revive();
	}
}

TEST_F(PeopleTest, DeadBodiesDissolveAlongOneCuttingPlane)
{
	const auto* body =
	    Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::None).GetComponentInChildren<engine::Renderer>();
	Status().DoDamage(Status().ActualHP() + 1.0f, DamageType::ShotSmall, nullptr);
	const engine::PropertyId edge("_CutoffPlane");
	const auto hasEdge = [&](const auto& inMaterial) { return inMaterial->HasProperty(edge); };
	for (int i = 0; i < 50 && !std::ranges::any_of(body->SharedMaterials(), hasEdge); ++i)
	{
		RunSeconds(0.1);
	}
	EXPECT_TRUE(std::ranges::any_of(body->SharedMaterials(), hasEdge));
}

TEST_F(PeopleTest, DissolvingBodyGlowsWhereItLies)
{
	SceneObject& model = Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::None);
	model.GetComponent<engine::Animator>()->SetBool("Death", true);
	Status().DoDamage(Status().ActualHP() + 1.0f, DamageType::ShotSmall, nullptr);
	RunSeconds(1.2);
	const SceneObject* glow = engine::FindObject("Flare");
	ASSERT_NE(glow, nullptr);
	EXPECT_LT(engine::Distance(glow->Position(), PlaceOf(model, engine::BodyBone::Hips)), 0.1f);
}

TEST_F(PeopleTest, CharactersFallAwayFromTheShooter)
{
	for (const Vector3 shot : {Vector3(0, 0, 1), Vector3(0, 0, -1), Vector3(1, 0, 0), Vector3(-1, 0, 0)})
	{
		const SceneObject& model = Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::None);
		// The server reports the deadly shot. An earlier one came from the other side.
		const HitInfo earlier(nullptr, nullptr, Vector3::Up(), shot * -1.0f, shot, WeaponDefs::WeaponID::M16);
		Status().DoDamage(1.0f, DamageType::ShotMedium, &earlier);
		Player_DamageEvent event;
		event.SetSourceDirection(shot);
		NetStateUtils::RecordDamageEvent(Status(), event);
		model.GetComponent<engine::Animator>()->SetBool("Death", true);
		RunSeconds(1.2);
		const Vector3 lies = PlaceOf(model, engine::BodyBone::Head) - PlaceOf(model, engine::BodyBone::LeftFoot);
		EXPECT_GT(engine::Dot(lies, shot), 0.4f) << shot.X << ", " << shot.Z;
		m_Player->Destroy();
		RunFrame();
	}
}

TEST_F(PeopleTest, ContactShadowStaysOnTheGroundDuringAJump)
{
	const SceneObject& shadow = *Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::None).Find("Shadow");
	const float height = shadow.Position().Y;
	m_Player->SetPosition({0.0f, 0.6f, 0.0f});
	RunFrame();
	EXPECT_NEAR(shadow.Position().Y, height, 0.01f);
}

TEST_F(PeopleTest, BlindedPlayerCoversTheFaceUntilTheLastFlashIsOverButNotWhileFiring)
{
	const SceneObject& model = Dress(PlayerCharacter::Marlow, MaskDefs::MaskID::None);
	engine::Animator* animator = model.GetComponent<engine::Animator>();
	const auto coversFace = [&] {
		return engine::Distance(PlaceOf(model, engine::BodyBone::LeftHand), PlaceOf(model, engine::BodyBone::Head)) <
		       0.3f;
	};
	int flashes = 0;
	Status().StartTask(NetStateUtils::HandleFlash(1.5f, animator, flashes));
	RunSeconds(0.8);
	Status().StartTask(NetStateUtils::HandleFlash(3.0f, animator, flashes));
	RunSeconds(1.6); // each begins up to half a second late
	EXPECT_TRUE(coversFace());
	animator->SetBool("Shoot", true);
	RunSeconds(0.3);
	EXPECT_FALSE(coversFace());
	animator->SetBool("Shoot", false);
	RunSeconds(0.4);
	EXPECT_TRUE(coversFace());
	RunSeconds(2.0);
	EXPECT_FALSE(coversFace());
}

TEST(HumanAnimator, HasEveryStateThatTheCodeUses)
{
	// The state names in the controller must match those in the code.
	const auto controller = engine::Resources::Load<engine::AnimatorController>("Animations/Human");
	ASSERT_NE(controller, nullptr);
	std::vector<int> states;
	for (const engine::AnimatorLayer& layer : controller->Layers())
	{
		for (const engine::AnimatorState& state : layer.States)
		{
			states.push_back(state.FullPathHash);
		}
	}
	namespace StatesID = EnemyDefs::StatesID;
	for (const int state : {StatesID::ID_LOCOMOTION, StatesID::ID_MOVE_TO_STAND_BIG2, StatesID::ID_LEAN_BACK_BIG_R2,
	                        StatesID::ID_THROW_GRENADE_NO_WEAPON, StatesID::ID_SHOOT_SNIPER_RIGLE,
	                        StatesID::ID_RELOAD_VALVERDE_2, StatesID::ID_RAGDOLL_OUT2, StatesID::ID_POI_ACTION_END_EAT,
	                        StatesID::ID_ATTACK_CLOSE_STOPPED, StatesID::KEY_ATTACK_CLOSE_WEAPON_MELEE_C1})
	{
		EXPECT_NE(std::find(states.begin(), states.end(), state), states.end()) << state;
	}
}

namespace
{

// A bot that does nothing by itself.
SceneObject& PutBot()
{
	engine::Template::Load("Level/Assets").Instantiate();
	engine::Template::Load("Server/Minds").Instantiate();
	SceneObject& floor = SceneObject::Create("Floor");
	floor.SetPosition({0.0f, -0.5f, 0.0f});
	floor.AddComponent<engine::BoxCollider>().SetSize({40.0f, 1.0f, 40.0f});
	ReplaceData("templates/Tests/Bot.xml",
	            R"(<Object name="Bot" template="Characters/Scripted_OwenTrask" layer="9" active="true">
			<Weapon3PVManipulatorWithLoader m_MainWeaponToUse="G36" m_SecondaryWeaponToUse="Glock" m_MeleeWeaponToLoad="FragGrenade"
				m_Mask="SwatCrime" m_Armor="BallisticVestCop" m_Character="OwenTrask"/>
			<MaskLoadedHandler m_ShouldAnimate="false"/>
			<Object name="Brain"><HumanBrain_Component m_Type="Empty"/></Object></Object>)");
	SceneObject& bot = *engine::Template::Load("Tests/Bot").Instantiate();
	RunSeconds(1.0);
	return bot;
}

} // namespace

// Only the animation decides when the grenade is visible.
TEST(BotInAction, ShowsTheGrenadeOnlyWhileThrowing)
{
	const SceneObject& bot = PutBot();
	const SceneObject* grenade = TransformUtilities::FindDeepChild(bot, "3PV_FragGrenadeEnemy");
	ASSERT_NE(grenade, nullptr);
	EXPECT_EQ(grenade->Parent()->Name(), "a_grenade_left");
	auto& animator = *bot.GetComponent<engine::Animator>();
	const auto isSeenAfter = [&](double inSeconds) {
		RunSeconds(inSeconds);
		return grenade->IsActive();
	};
	EXPECT_FALSE(grenade->IsActive());
	animator.SetInteger("Grenade", 2);
	EXPECT_TRUE(isSeenAfter(0.55));
	EXPECT_FALSE(isSeenAfter(0.5)) << "the grenade is in the air";

	animator.SetInteger("Grenade", 0);
	RunSeconds(1.0);
	animator.SetInteger("Grenade", 2);
	EXPECT_TRUE(isSeenAfter(0.55));
	bot.GetComponent<HumanStatus>()->DoDamage(10000.0f, DamageType::ShotSmall, nullptr);
	EXPECT_FALSE(isSeenAfter(1.0)) << "dead bots drop the grenade";
}

// The hidden body isn't rendered, so its shadow would stay frozen for as long as the heavy armour is worn.
TEST(BotInAction, BodyHiddenByHeavyArmourHasNoShadow)
{
	using Settings::VideoSettings;
	VideoSettings::m_Shadows.SetValue(Settings::ShadowQuality::Medium);
	SceneObject& bot = PutBot();
	const SceneObject& effects = *engine::Template::Load("Effects/Match").Instantiate();
	RunSeconds(0.5);
	const auto shadows = [&] { return effects.GetComponentsInChildren<FX::Shadows::ShadowRenderer>().size(); };
	VideoSettings::m_Shadows.SetValue(Settings::ShadowQuality::Low);
	ASSERT_EQ(shadows(), 1u);

	auto& loader = *bot.GetComponent<AssetLoader_3pvModel>();
	loader.Load3pvModelAbility(PlayerCharacter::Bulldozer, {{WeaponDefs::WeaponID::Bulldozer, 0, "", 0, 0, 0.0f}},
	                           nullptr);
	RunSeconds(1.0);
	loader.ShowBody(true);
	EXPECT_EQ(shadows(), 0u);
	loader.ShowBody(false);
	EXPECT_EQ(shadows(), 1u);
}

TEST_F(PeopleTest, FallingBodyIsHiddenWhenItsHeadTouchesTheCamera)
{
	SceneObject& eye = SceneObject::Create("Eye");
	eye.AddComponent<CameraProfileManager>().RegisterCameraType(CameraProfileManagerBase::CameraType::Player,
	                                                            eye.AddComponent<engine::Camera>());
	const SceneObject& model = Dress(PlayerCharacter::Kessel, MaskDefs::MaskID::None);
	SceneObject& rifle = *TransformUtilities::FindDeepChild(model, "3PV_Weapon_M16");
	rifle.SetActive(false); // heavy units hold another gun
	Status().ForceDeath(-1.0f, DamageType::Script, nullptr);
	// Cameras move late in the frame.
	SceneObject& target = SceneObject::Create("Target");
	eye.AddComponent<PseudoObjectLinker>().SetLinkedTransform(&target);
	for (const float distance : {0.4f, 1.6f})
	{
		target.SetPosition(PlaceOf(model, engine::BodyBone::Head) + Vector3::Up() * distance);
		RunFrame();
		EXPECT_EQ(model.Find("Body")->GetComponent<engine::Renderer>()->IsTooNear, distance < 1.0f) << distance;
		rifle.SetParent(nullptr);
	}
	EXPECT_FALSE(rifle.Find("Model")->GetComponent<engine::Renderer>()->IsTooNear) << "dropped next to the camera";
}

// The gun of a second model would have no owner.
TEST_F(PeopleTest, HeavyModelRequestedTwiceIsLoadedOnce)
{
	Dress(PlayerCharacter::NoraVance, MaskDefs::MaskID::None);
	auto& loader = *m_Player->GetComponent<AssetLoader_3pvModel>();
	int guns = 0;
	for (int i = 0; i < 2; ++i)
	{
		loader.Load3pvModelAbility(PlayerCharacter::Bulldozer, {{WeaponDefs::WeaponID::Bulldozer, 0, "", 0, 0, 0.0f}},
		                           [&](WeaponDefs::WeaponID, SceneObject&) { ++guns; });
	}
	RunSeconds(1.0);
	EXPECT_EQ(guns, 1);
}

// For players who join late, another player's drawn pistol may be loaded before the rifle.
TEST_F(PeopleTest, RifleLoadedAfterTheDrawnPistolStaysHidden)
{
	using WeaponDefs::WeaponID;
	m_Player = engine::Template::Load(PLAYER).Instantiate();
	auto& loader = *m_Player->GetComponent<AssetLoader_3pvModel>();
	// Shows the weapon that the player holds, as the network does.
	const auto showPistol = [&loader](WeaponID inWeapon, SceneObject& outWeapon) {
		outWeapon.SetActive(inWeapon == WeaponID::Glock);
		loader.PlayerAnimator()->SetBool("Unarmed", false);
	};
	loader.Load3pvModel(PlayerCharacter::Marlow,
	                    {{WeaponID::Glock, 1, "", 15, 60, 0.5f}, {WeaponID::M16, 1, "", 30, 150, 0.5f}},
	                    MaskDefs::MaskID::Marlow, ArmorDefs::ArmorID::NoArmour, {}, nullptr, showPistol);
	RunSeconds(1.0);
	loader.PlayerModel()->GetComponent<MaskEquipAnimator>()->OnMaskEquiped();
	RunSeconds(1.0);
	const SceneObject& hand = *TransformUtilities::FindDeepChild(*m_Player, "3PV_Weapon_M16")->Parent();
	EXPECT_TRUE(hand.Find("3PV_Weapon_Glock")->IsActive());
	EXPECT_FALSE(hand.Find("3PV_Weapon_M16")->IsActive());
}

TEST_F(PeopleTest, HelmetCoversTheHairOfAPlayerCalledFoxtail)
{
	constexpr auto CHARACTER = PlayerCharacter::LuciaMarr;
	const SceneObject& model = Dress(CHARACTER, PlayerDefs::GetMaskForCharacter(CHARACTER));
	m_Player->SetName("Player Foxtail (LuciaMarr)");
	model.GetComponent<MaskEquipAnimator>()->OnMaskEquiped();
	EXPECT_GT(TransformUtilities::FindDeepChild(model, "Tail")->LocalPosition().Z, -0.05f);
}
