#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "unused/weapons/explosives/AbilityVomit.h"
#include "unused/weapons/explosives/AbilityVomitManager.h"

#include "tests/game/weapons/ShootingRange.h"

using VomitTest = ShootingRange;

TEST_F(VomitTest, PuddleBlocksFurtherVomitingNearbyUntilItDries)
{
	engine::SceneObject& ground = engine::SceneObject::Create("Ground");
	ground.SetPosition({0.0f, -0.5f, 0.0f});
	ground.AddComponent<engine::BoxCollider>().SetSize({30.0f, 1.0f, 30.0f});
	MakeTemplate("Drop", R"(<Object name="Drop"/>)");
	MakeTemplate("Puddle", R"(<Object name="Puddle">
		<AbilityVomitEnemyGround m_VomitGroundParticleSystem="Splash" m_VomitGroundParticleOffset="Drop"/>
		<Object name="Splash"><ParticleSystem Duration="3"/></Object>
	</Object>)");
	engine::SceneObject& stream = *MakeTemplate("Stream", R"(<Object name="Stream" active="false">
		<AbilityVomitEnemyMouth m_VomitParticleSystem="." m_GroundVomit="Puddle"/><ParticleSystem Duration="0.5"/>
	</Object>)")
	                                   .Instantiate();
	HumanStatus& sick = PutHuman(Side::Team2, {});
	auto& mouth = *stream.GetComponent<AbilityVomitEnemyMouth>();
	mouth.SetOwnerBrain(BrainOf(sick));
	mouth.SetLinkTransform(*sick.Holder().Find("Head"));
	mouth.SetDuration(1.0f);
	AbilityVomitManager& places = *AbilityVomitManager::Instance();
	EXPECT_TRUE(places.CanVomit({}));

	stream.SetActive(true);
	RunSeconds(0.3);
	EXPECT_EQ(stream.Position(), sick.Holder().Find("Head")->Position());
	const engine::SceneObject* puddle = engine::FindObject("Puddle");
	ASSERT_NE(puddle, nullptr);
	EXPECT_EQ(puddle->Position(), engine::Vector3::Forward());
	EXPECT_EQ(puddle->Children().size(), 5u) << "it spreads in four directions";
	EXPECT_FALSE(places.CanVomit({}));
	EXPECT_TRUE(places.CanVomit({0.0f, 0.0f, 8.0f}));
	RunSeconds(1.5);
	EXPECT_FALSE(stream.IsActive());
	RunSeconds(1.5);
	EXPECT_EQ(engine::FindObject("Puddle"), nullptr);
	EXPECT_TRUE(places.CanVomit({}));
}

TEST_F(VomitTest, BlockerPreventsVomitingInItsRadius)
{
	engine::SceneObject& zone =
	    *MakeTemplate("Zone", R"(<Object name="Zone"><AbilityVomitEnemyGroundBlocker m_Radius="3"/></Object>)")
	         .Instantiate(engine::Vector3(10.0f, 0.0f, 0.0f), {});
	const AbilityVomitManager& places = *AbilityVomitManager::Instance();
	EXPECT_FALSE(places.CanVomit({12.9f, 0.0f, 0.0f}));
	EXPECT_TRUE(places.CanVomit({13.1f, 0.0f, 0.0f}));
	zone.SetActive(false);
	EXPECT_TRUE(places.CanVomit({10.0f, 0.0f, 0.0f}));
	zone.SetActive(true);
	EXPECT_FALSE(places.CanVomit({10.0f, 0.0f, 0.0f}));
	zone.Destroy();
	RunFrame();
	EXPECT_TRUE(places.CanVomit({10.0f, 0.0f, 0.0f}));
}
