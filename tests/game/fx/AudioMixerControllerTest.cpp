#include "game/fx/audio/AudioMixerController.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/UiManager.h"
#include "game/fx/audio/AudioUtilities.h"
#include "game/settings/options/AudioSettings.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

using namespace engine;
using Settings::AudioSettings;

TEST(AudioMixerControllerTest, ConvertsVolumesToDecibels)
{
	const std::pair<float, float> volumes[] = {
	    {1.0f, 0.0f}, {0.5f, -6.0206f}, {0.01f, -40.0f}, {0.0099f, -80.0f}, {0.0f, -80.0f}};
	for (const auto& [volume, decibels] : volumes)
	{
		EXPECT_NEAR(AudioMixerController::CalculateVolume(volume, true), decibels, 1e-3f);
	}
	EXPECT_EQ(AudioMixerController::CalculateVolume(1.0f, false), -80.0f);
}

TEST(AudioMixerControllerTest, HasEveryGroupAndFollowsTheSettings)
{
	const LogLines log;
	AudioMixerController::Initialize();
	AudioMixerController::Initialize();
	ForEachEnumerator<AudioMixerController::AudioGroup>([](auto inGroup, std::string_view inName) {
		EXPECT_NE(AudioMixerController::GetGroup(inGroup), nullptr) << inName;
	});
	EXPECT_TRUE(log.Complaints().empty());

	const auto mixer = Resources::Load<AudioMixer>("AudioMixer");
	AudioSettings::m_EffectsVolume.SetValue(0.5f);
	AudioSettings::m_EffectsEnabled.SetValue(false);
	for (const char* silent : {"Effects", "FlashGrenade", "MenuEffects"})
	{
		EXPECT_EQ(mixer->Parameter(silent), AudioMixer::SILENCE) << silent;
	}
	EXPECT_EQ(mixer->Parameter("Music"), 0.0f);
	AudioSettings::m_EffectsEnabled.SetValue(true);
	EXPECT_NEAR(mixer->Parameter("Effects"), -6.02f, 0.01f);
}

TEST(AudioMixerControllerTest, ButtonsAreSilentWithoutEffects)
{
	AudioMixerController::Initialize();
	const auto* buttons = UiManager::Container().GetComponent<AudioSource>();
	ASSERT_NE(buttons->OutputGroup(), nullptr);
	EXPECT_EQ(buttons->OutputGroup()->Gain(), 1.0f);
	AudioSettings::m_EffectsEnabled.SetValue(false);
	EXPECT_EQ(buttons->OutputGroup()->Gain(), 0.0f);
}

TEST(AudioUtilitiesTest, ClonedSourceKeepsItsSpatialSettings)
{
	auto& source = SceneObject::Create("Gun").AddComponent<AudioSource>();
	source.SetSpatialBlend(1.0f);
	source.SetMaxDistance(80.0f);
	source.SetVolume(0.3f);
	source.SetCustomRolloff(Curve({{0.0f, 1.0f}, {1.0f, 0.0f}}));
	EXPECT_TRUE(AudioUtilities::CloneAudioSource(source).CustomRolloff().Keys().empty());
	source.SetRolloff(AudioRolloff::Custom);
	const AudioSource& copy = AudioUtilities::CloneAudioSource(source, &SceneObject::Create("Muzzle"));
	EXPECT_EQ(copy.Holder().Name(), "Muzzle");
	EXPECT_EQ(copy.CustomRolloff().Keys().size(), 2u);
	EXPECT_EQ(copy.Rolloff(), AudioRolloff::Custom);
	EXPECT_EQ(copy.MaxDistance(), 80.0f);
	EXPECT_EQ(copy.Volume(), 1.0f);
}
