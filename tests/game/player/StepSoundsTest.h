#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"

#include "tests/support/Frames.h"
#include "tests/support/OwnData.h"

#include <gtest/gtest.h>

#include <string>

// Expects the component to play five steps in two seconds of walking, and none while standing.
inline void ExpectAStepPerMetre(const std::string& inComponent)
{
	engine::SceneObject& ground = engine::SceneObject::Create("Ground");
	ground.SetPosition({0.0f, -0.5f, 0.0f});
	ground.AddComponent<engine::BoxCollider>().SetSize({60.0f, 1.0f, 60.0f});
	ReplaceData(
	    "templates/Tests/Walker.xml",
	    R"(<Object name="Walker">
			<CharacterController Center="0 0.95 0" Height="1.9" Radius="0.3"/><AudioSource PlaysOnWake="false"/>
			<)" +
	        inComponent +
	        R"( m_StepAudioSource="."><m_SoundHolders><Item><m_AudioClips><Item>Sounds/Weapons/dry</Item></m_AudioClips></Item></m_SoundHolders></)" +
	        inComponent + "></Object>");
	engine::SceneObject& walker =
	    *engine::Template::Load("Tests/Walker").Instantiate(engine::Vector3(0.0f, 0.05f, 0.0f), {});
	auto& body = *walker.GetComponent<engine::CharacterController>();
	auto& source = *walker.GetComponent<engine::AudioSource>();
	// Returns how many steps are heard within two seconds.
	const auto countSteps = [&](float inSpeed) {
		int steps = 0;
		for (double passed = 0.0; passed < 2.0; passed += engine::Time::SERVER_FRAME)
		{
			body.SimpleMove({0.0f, 0.0f, inSpeed});
			RunFrame();
			steps += source.IsPlaying() ? 1 : 0;
			source.Stop();
		}
		return steps;
	};
	countSteps(0.0f); // lets the walker land
	EXPECT_EQ(countSteps(0.0f), 0);
	EXPECT_NEAR(countSteps(2.7f), 5, 1);
}
