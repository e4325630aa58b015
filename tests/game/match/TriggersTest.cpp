#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/match/heist/GlassStatus.h"
#include "game/match/triggers/MovingDoor.h"
#include "game/match/triggers/TriggerArea.h"
#include "game/weapons/explosives/GrenadeBullet.h"

#include "tests/game/match/TriggersTest.h"
#include "tests/support/Frames.h"
#include "tests/support/OwnData.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using TriggerDefs::Message;

namespace
{

// Has the components by which triggers detect a character.
SceneObject& MakeVisitor(int inLayer = 13)
{
	SceneObject& visitor = SceneObject::Create("Visitor");
	visitor.SetPosition({0.0f, 1.0f, 50.0f});
	visitor.SetLayer(inLayer);
	visitor.AddComponent<engine::RigidBody>().SetKinematic(true);
	visitor.AddComponent<engine::SphereCollider>().SetTrigger(true);
	return visitor;
}

void MoveTo(SceneObject& outVisitor, float inZ)
{
	outVisitor.SetPosition({0.0f, 1.0f, inZ});
	RunSeconds(0.1);
}

// Throws a grenade forward over the origin. Returns how far it gets in half a second.
float ThrowGrenade(const char* inName)
{
	SceneObject& grenade = *engine::Template::Load(inName).Instantiate();
	grenade.SetPosition({0.0f, 0.2f, -3.0f});
	grenade.GetComponent<GrenadeBullet>()->Activate();
	grenade.GetComponent<engine::RigidBody>()->SetVelocity({0.0f, 2.0f, 12.0f});
	RunSeconds(0.5);
	const float end = grenade.Position().Z;
	grenade.Destroy();
	return end;
}

} // namespace

TEST(TriggerArea, ReportsTheFirstToEnterAndTheLastToLeave)
{
	const SceneObject& top = *MakeTemplate("Area", R"(<Object name="Top">
		<Receiver/>
		<Object name="Area">
			<BoxCollider IsTrigger="true" Size="4 4 4"/>
			<TriggerArea m_TriggerCount="2">
				<m_EnteringMessage><Item>TriggerEnter</Item><Item>On</Item></m_EnteringMessage>
				<m_LeavingMessage><Item>TriggerLeave</Item></m_LeavingMessage>
				<m_MessageReceivers><Item>..</Item></m_MessageReceivers>
			</TriggerArea>
		</Object>
	</Object>)")
	                              .Instantiate();
	std::vector<Message>& heard = top.GetComponent<Receiver>()->Heard;
	SceneObject& anna = MakeVisitor();
	SceneObject& boris = MakeVisitor(14);
	SceneObject& crate = MakeVisitor(23);
	MoveTo(crate, 0.0f);
	EXPECT_THAT(heard, IsEmpty());
	MoveTo(anna, 0.0f);
	MoveTo(boris, 0.0f);
	MoveTo(anna, 50.0f);
	EXPECT_THAT(heard, ElementsAre(Message::TriggerEnter, Message::On));
	MoveTo(boris, 50.0f);
	EXPECT_THAT(heard, ElementsAre(Message::TriggerEnter, Message::On, Message::TriggerLeave));
	// m_TriggerCount limits it to two activations.
	for (int i = 0; i < 2; ++i)
	{
		MoveTo(anna, 0.0f);
		MoveTo(anna, 50.0f);
	}
	EXPECT_EQ(heard.size(), 6u);
}

TEST(MovingDoor, OpensForPlayersAndClosesBehindThem)
{
	const SceneObject& object = *engine::Template::Load("Entities/g_door_anim").Instantiate();
	MovingDoor& door = *object.GetComponent<MovingDoor>();
	const SceneObject& leaf = *object.Find("Leaf");
	SceneObject& anna = MakeVisitor();
	MoveTo(anna, 1.0f);
	RunSeconds(0.7);
	EXPECT_EQ(door.DoorActualState(), MovingDoor::ActualState::Opened);
	EXPECT_GT(leaf.LocalPosition().X, 1.7f);
	// If the player comes back before the door closes, the delay starts again.
	MoveTo(anna, 50.0f);
	RunSeconds(1.0);
	MoveTo(anna, 1.0f);
	RunSeconds(2.0);
	EXPECT_EQ(door.DoorActualState(), MovingDoor::ActualState::Opened);
	MoveTo(anna, 50.0f);
	RunSeconds(2.4);
	EXPECT_EQ(door.DoorActualState(), MovingDoor::ActualState::Closed);
	EXPECT_NEAR(leaf.LocalPosition().X, 0.0f, 0.01f);

	// A locked door opens as soon as it is unlocked, if a player is waiting.
	door.FireTriggerMessage(Message::Disable, nullptr);
	MoveTo(anna, 1.0f);
	RunSeconds(1.0);
	EXPECT_EQ(door.DoorActualState(), MovingDoor::ActualState::Closed);
	door.FireTriggerMessage(Message::Enable, nullptr);
	RunSeconds(1.0);
	EXPECT_EQ(door.DoorActualState(), MovingDoor::ActualState::Opened);

	// A door that is deactivated while it moves must not get stuck.
	MoveTo(anna, 50.0f);
	RunSeconds(1.7);
	EXPECT_EQ(door.DoorActualState(), MovingDoor::ActualState::Closing);
	door.Holder().SetActive(false);
	RunSeconds(1.0);
	door.Holder().SetActive(true);
	door.FireTriggerMessage(Message::Toggle, nullptr);
	RunSeconds(0.8);
	EXPECT_EQ(door.DoorActualState(), MovingDoor::ActualState::Opened);
}

TEST(DeadZone, KillsItsTargetsDespiteTheirArmour)
{
	SceneObject& water = *MakeTemplate("Water", R"(<Object name="Water">
		<BoxCollider IsTrigger="true" Size="4 4 4"/><DeadZone m_KillEnemy="false"/>
	</Object>)")
	                          .Instantiate();
	SceneObject& player = MakeVisitor(9);
	SceneObject& soldier = MakeVisitor(10);
	for (SceneObject* victim : {&player, &soldier})
	{
		victim->AddComponent<ObjectStatusWrapper>().ResetSP(300.0f);
		MoveTo(*victim, water.Position().Z);
	}
	EXPECT_TRUE(player.GetComponent<ObjectStatus>()->IsDeath());
	EXPECT_FALSE(soldier.GetComponent<ObjectStatus>()->IsDeath());
}

TEST(DeadZone, PlaysItsSoundWhereAPlayerFallsIn)
{
	engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
	int splashes = 0;
	const engine::Callback<void(const engine::SoundEvent&)> count = [&](const engine::SoundEvent& inEvent) {
		splashes += inEvent.IsBeginning() && inEvent.Clip.Name() == "splash" ? 1 : 0;
	};
	engine::AudioOutput::OnPlayback.Add(count);
	ReplaceData("templates/Tests/Water.xml", R"(<Object name="Water">
		<BoxCollider IsTrigger="true" Size="4 4 4"/><DeadZone m_Sound="Sounds/Level/splash"/>
	</Object>)");
	const SceneObject& water = *engine::Template::Load("Tests/Water").Instantiate();
	SceneObject& player = MakeVisitor(9);
	player.AddComponent<ObjectStatusWrapper>();
	player.AddComponent<engine::AudioListener>();
	MoveTo(player, water.Position().Z);
	RunSeconds(0.5);
	engine::AudioOutput::OnPlayback.Remove(count);
	engine::AudioOutput::SetDevice(nullptr);
	EXPECT_EQ(splashes, 1);
}

TEST(Glass, CracksBreaksAndCanBeRestored)
{
	const SceneObject& pane = *engine::Template::Load("Level/Pane").Instantiate();
	GlassStatus& glass = *pane.GetComponent<GlassStatus>();
	// Shots hit the collider's object, not the pane itself.
	ObjectStatus& solid = *pane.Find("Solid")->GetComponent<ObjectStatus>();
	std::vector<GlassState> story;
	glass.OnStateChanged.Add([&](GlassState inState) { story.push_back(inState); });
	const auto shoot = [&] { solid.DoDamage(25.0f, DestructionDefs::DamageType::ShotBig, nullptr); };
	shoot();
	shoot();
	EXPECT_TRUE(pane.Find("Cracked")->IsActive());
	shoot();
	EXPECT_FALSE(pane.Find("Solid")->IsActive());
	glass.SetStatus(GlassState::Original, false);
	glass.SetStatus(GlassState::Original, false);
	EXPECT_TRUE(pane.Find("Glass")->IsActive());
	shoot();
	EXPECT_THAT(story, ElementsAre(GlassState::Cracked, GlassState::Broken, GlassState::Original, GlassState::Cracked));
}

TEST(Glass, GrenadeBreaksItAndFliesOn)
{
	const SceneObject& pane = *engine::Template::Load("Level/Pane").Instantiate();
	for (const char* name : {"Entities/FragGrenade", "Entities/FlashGrenade"})
	{
		pane.GetComponent<GlassStatus>()->SetStatus(GlassState::Original, false);
		EXPECT_GT(ThrowGrenade(name), 1.5f) << name;
		EXPECT_EQ(pane.GetComponent<GlassStatus>()->GetStatus(), GlassState::Broken) << name;
	}
}

TEST(Grenade, FliesThroughTheSpaceThatIsKeptFreeForADrill)
{
	engine::Template::Load("Entities/g_drill").Instantiate();
	EXPECT_GT(ThrowGrenade("Entities/FragGrenade"), 1.5f);
}

TEST(Grenade, ReboundsFromAWallAtAnyDistance)
{
	SceneObject& wall = SceneObject::Create("Wall");
	wall.AddComponent<engine::BoxCollider>().SetSize({4.0f, 4.0f, 0.2f});
	constexpr float SPEED = 12.0f;
	for (const float share : {0.0f, 0.25f, 0.5f, 0.75f}) // of a physics step
	{
		SceneObject& grenade = *engine::Template::Load("Entities/FragGrenade").Instantiate();
		grenade.SetPosition({0.0f, 0.5f, -2.0f - share * SPEED * static_cast<float>(engine::Time::PHYSICS_STEP)});
		grenade.GetComponent<GrenadeBullet>()->Activate();
		grenade.GetComponent<engine::RigidBody>()->SetVelocity({0.0f, 0.0f, SPEED});
		RunSeconds(0.3);
		EXPECT_NEAR(grenade.GetComponent<engine::RigidBody>()->Velocity().Z, -0.3f * SPEED, 0.6f) << share;
		grenade.Destroy();
	}
}
