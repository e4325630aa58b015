#pragma once

#include <memory>

namespace engine
{
class SceneObject;
struct AudioMixerGroup;
} // namespace engine

// Access to the audio mixer: its groups by type, with volumes from the player's settings.
class AudioMixerController
{
public:
	// The names must equal those of the groups in the mixer.
	enum class AudioGroup
	{
		Master = 0,
		Music = 1,
		Speech = 2,
		Effects = 3,
		Player = 4,
		Footsteps = 5,
		Environment = 6,
		Enemies = 7,
		SpeechFPV = 8,   // the local player's
		SpeechRadio = 9, // of the two voices on the radio
		Speech3PV = 10,  // the other players'
		MenuEffects = 11,
		MenuSpeech = 12,
		FlashGrenade = 13
	};

	// Called when the settings are loaded. Repeated calls do nothing.
	static void Initialize();

	// Returns nullptr and logs an error if the mixer has no such group.
	static std::shared_ptr<engine::AudioMixerGroup> GetGroup(AudioGroup inGroup);
	// Sets the group of all audio sources on the object and its children.
	static void SetAudioGroup(engine::SceneObject& outObject, const std::shared_ptr<engine::AudioMixerGroup>& inGroup);

	// Converts a linear volume to decibels. Returns silence if it is disabled.
	static float CalculateVolume(float inVolume, bool inIsEnabled);

	// --- Not called yet ---
	// Logs an error for each audio source in the loaded scenes that has no group.
	static void PerformAudioCheck();
};
