#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <array>
#include <vector>

namespace engine
{
class AudioSource;
}

// Gives each of several identical guns another pitch, so that they don't sound like one.
class WeaponAudioPitchManager final : public Singletons::ComponentSingleton<WeaponAudioPitchManager>
{
public:
	static constexpr int PITCH_COUNT = 4;
	static constexpr float PITCH_INCREASE = 0.05f;

	void ReturnPitch(WeaponDefs::WeaponID inWeapon, const engine::AudioSource* inSource);

	// --- Not called yet ---
	// Returns the same pitch again for a source that has one already.
	float GetPitchForWeapon(WeaponDefs::WeaponID inWeapon, engine::AudioSource& inSource);

private:
	struct PitchHolder
	{
		float m_Pitch = 1.0f;
		std::vector<engine::Ref<engine::AudioSource>> m_AudioSources;
	};
	struct WeaponHolder
	{
		WeaponDefs::WeaponID m_WeaponID{};
		std::array<PitchHolder, PITCH_COUNT> m_PitchHolders;
	};

	WeaponHolder* Find(WeaponDefs::WeaponID inWeapon);

	std::vector<WeaponHolder> m_WeaponHolders;
};
