#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/Resources.h"
#include "engine/core/Template.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

// Maps are full of these. If they were audible everywhere, players could not tell a near one from a distant one.
TEST(DistantSoundsTest, FrequentSoundsAreInaudibleFromFarAway)
{
	engine::AudioOutput::SetDevice(std::make_unique<engine::NullAudioDevice>());
	float gain = 0.0f;
	const engine::Callback<void(const engine::SoundEvent&)> note = [&](const engine::SoundEvent& inEvent) {
		gain = inEvent.IsBeginning() ? inEvent.Gain : gain;
	};
	engine::AudioOutput::OnPlayback.Add(note);
	engine::SceneObject::Create("Ears").AddComponent<engine::AudioListener>();
	const auto clip = engine::Resources::Load<engine::AudioClip>("Sounds/Level/door_steel");
	for (const char* name : {"g_door_anim", "g_door_glass", "Tripmine", "FragGrenade"})
	{
		const engine::Template entity = engine::Template::Load(std::string("Entities/") + name);
		const auto play = [&](float inDistance) {
			engine::SceneObject& object = *entity.Instantiate({0.0f, 0.0f, inDistance}, {});
			object.GetComponentInChildren<engine::AudioSource>(true)->PlayOneShot(clip);
			RunFrame();
			object.Destroy();
			return gain;
		};
		EXPECT_GE(play(1.0f), 0.4f) << name;
		EXPECT_LE(play(60.0f), 0.04f) << name;
	}
	engine::AudioOutput::OnPlayback.Remove(note);
	engine::AudioOutput::SetDevice(nullptr);
}
