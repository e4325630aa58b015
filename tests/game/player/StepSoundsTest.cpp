#include "tests/game/player/StepSoundsTest.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/audio/SoundEvent.h"
#include "engine/render/ParticleSystem.h"
#include "game/defs/weapons/WeaponID.h"
#include "tests/game/player/FirstPersonScene.h"
#include "tests/support/OwnData.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

TEST(StepSoundsTest, StepIsHeardPerMetreOnTheGround)
{
	ExpectAStepPerMetre("StepSoundsControllerBasedOnSpeedPlayer");
}

// The collider of stairs is a slope, which the round end of the player's capsule touches above its lowest point.
TEST(StepSoundsTest, StepsOnStairsSoundLikeTheirMaterial)
{
	FirstPersonScene scene;
	ReplaceData("templates/Tests/Ramp.xml", R"(<Object name="Ramp" position="0 1 5" rotation="-29.05 0 0">
			<BoxCollider Size="4 0.3 20"/><SoundParticleMaterial m_Material="Wood"/></Object>)");
	engine::Template::Load("Tests/Ramp").Instantiate();
	engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
	scene.Spawn(WeaponDefs::WeaponID::M16);
	scene.Input.Hold(engine::KeyCode::W);
	RunSeconds(1.0);
	std::vector<std::string> steps;
	const engine::Callback<void(const engine::SoundEvent&)> note = [&](const engine::SoundEvent& inEvent) {
		if (inEvent.IsBeginning())
		{
			steps.push_back(inEvent.Clip.Name());
		}
	};
	engine::AudioOutput::OnPlayback.Add(note);
	RunSeconds(1.0);
	engine::AudioOutput::OnPlayback.Remove(note);
	engine::AudioOutput::SetDevice(nullptr);
	EXPECT_THAT(steps, testing::AllOf(testing::SizeIs(testing::Ge(2u)), testing::Each(testing::StartsWith("wood"))));
}

// The view sways with each step, 3.2 times per second. Sprinters who hold two keys run at 15 m/s.
TEST(StepSoundsTest, SprintersHearTheStepsThatTheySee)
{
	FirstPersonScene scene;
	engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
	scene.Spawn(WeaponDefs::WeaponID::M16);
	int steps = 0;
	const engine::Callback<void(const engine::SoundEvent&)> count = [&](const engine::SoundEvent& inEvent) {
		steps += inEvent.IsBeginning() && inEvent.Clip.Name().starts_with("stone") ? 1 : 0;
	};
	scene.Input.Hold(engine::KeyCode::W);
	scene.Input.Hold(engine::KeyCode::D);
	scene.Input.Hold(engine::KeyCode::LeftShift);
	RunSeconds(0.5);
	engine::AudioOutput::OnPlayback.Add(count);
	RunSeconds(10.0);
	engine::AudioOutput::OnPlayback.Remove(count);
	engine::AudioOutput::SetDevice(nullptr);
	EXPECT_NEAR(steps, 32, 1);
}

TEST(StepSoundsTest, PlayersHearThatTheyLandAfterAJump)
{
	FirstPersonScene scene;
	engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
	scene.Spawn(WeaponDefs::WeaponID::M16);
	RunSeconds(1.0);
	int steps = 0;
	const engine::Callback<void(const engine::SoundEvent&)> count = [&](const engine::SoundEvent& inEvent) {
		steps += inEvent.IsBeginning() && inEvent.Clip.Name().starts_with("stone") ? 1 : 0;
	};
	engine::AudioOutput::OnPlayback.Add(count);
	scene.Input.Press(engine::KeyCode::Space, 0.1);
	RunSeconds(2.0);
	engine::AudioOutput::OnPlayback.Remove(count);
	engine::AudioOutput::SetDevice(nullptr);
	EXPECT_EQ(steps, 1);
}

TEST(StepSoundsTest, TeleportingRaisesNoMoreDustThanRunning)
{
	ReplaceData("templates/Tests/Runner.xml",
	            R"(<Object name="Runner">
			<StepSoundsControllerBasedOnLegPosition m_ApproximateVelocity="true" m_ParticleTemplate="Effects/StepDust">
				<m_LegTransforms><Item>Leg</Item></m_LegTransforms>
			</StepSoundsControllerBasedOnLegPosition>
			<Object name="Leg"/>
		</Object>)");
	engine::SceneObject& runner = *engine::Template::Load("Tests/Runner").Instantiate({}, {});
	engine::SceneObject& leg = *runner.Find("Leg");
	const auto step = [&](float inWay, float inLegHeight) {
		runner.SetPosition(runner.Position() + engine::Vector3(0.0f, 0.0f, inWay));
		leg.SetLocalPosition({0.0f, inLegHeight, 0.0f});
		RunFrame();
	};
	for (int i = 0; i < 30; ++i)
	{
		step(0.1f, 0.2f);
	}
	step(0.1f, 0.1f);
	step(40.0f, 0.2f); // the foot has just touched the ground
	RunFrame();
	const auto* dust = leg.GetComponentInChildren<engine::ParticleSystem>(true);
	ASSERT_NE(dust, nullptr);
	EXPECT_LT(dust->StartSizeMax(), 0.5f);
}
