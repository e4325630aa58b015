#pragma once

#include <memory>

namespace engine
{
class SceneObject;
struct AudioMixerGroup;
} // namespace engine

// The game's way to the audio mixer: its groups by their kind, with volumes that follow the player's settings.
class AudioMixerController
{
public:
	// Each member's name is also its group's in the mixer.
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

	// Once a process, by the settings as soon as they are loaded; again does nothing.
	static void Initialize();

	// None, and a logged error, when the mixer has no such group.
	static std::shared_ptr<engine::AudioMixerGroup> GetGroup(AudioGroup inGroup);
	// Of every source on the object and below it.
	static void SetAudioGroup(engine::SceneObject& outObject, const std::shared_ptr<engine::AudioMixerGroup>& inGroup);
	// Logs every source of the loaded scenes that has no group.
	static void PerformAudioCheck();

	// From a fraction to decibels; switched off is silence.
	static float CalculateVolume(float inVolume, bool inIsEnabled);
};
