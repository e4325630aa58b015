#include "game/weapons/thirdperson/WeaponAudioPitchManager.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/ComponentType.h"

#include <algorithm>

namespace
{

const engine::Registration<WeaponAudioPitchManager> PITCH_MANAGER_REGISTRATION("WeaponAudioPitchManager");

bool Contains(const std::vector<engine::Ref<engine::AudioSource>>& inSources, const engine::AudioSource* inSource)
{
	return std::any_of(inSources.begin(), inSources.end(),
	                   [&](const engine::Ref<engine::AudioSource>& inEach) { return inEach.Get() == inSource; });
}

} // namespace

WeaponAudioPitchManager::WeaponHolder* WeaponAudioPitchManager::Find(WeaponDefs::WeaponID inWeapon)
{
	const auto found = std::find_if(m_WeaponHolders.begin(), m_WeaponHolders.end(),
	                                [&](const WeaponHolder& inEach) { return inEach.m_WeaponID == inWeapon; });
	return found != m_WeaponHolders.end() ? &*found : nullptr;
}

float WeaponAudioPitchManager::GetPitchForWeapon(WeaponDefs::WeaponID inWeapon, engine::AudioSource& inSource)
{
	WeaponHolder* weapon = Find(inWeapon);
	if (weapon == nullptr)
	{
		weapon = &m_WeaponHolders.emplace_back();
		weapon->m_WeaponID = inWeapon;
		for (int i = 0; i < PITCH_COUNT; ++i)
		{
			weapon->m_PitchHolders[static_cast<std::size_t>(i)].m_Pitch =
			    1.0f + static_cast<float>(i + 1) * PITCH_INCREASE;
		}
	}
	auto& pitches = weapon->m_PitchHolders;
	const auto own = std::find_if(pitches.begin(), pitches.end(), [&](const PitchHolder& inEach) {
		return Contains(inEach.m_AudioSources, &inSource);
	});
	if (own != pitches.end())
	{
		return own->m_Pitch;
	}
	PitchHolder& rarest = *std::min_element(pitches.begin(), pitches.end(), [](const auto& inA, const auto& inB) {
		return inA.m_AudioSources.size() < inB.m_AudioSources.size();
	});
	rarest.m_AudioSources.emplace_back(inSource);
	return rarest.m_Pitch;
}

void WeaponAudioPitchManager::ReturnPitch(WeaponDefs::WeaponID inWeapon, const engine::AudioSource* inSource)
{
	if (WeaponHolder* weapon = Find(inWeapon))
	{
		for (PitchHolder& pitch : weapon->m_PitchHolders)
		{
			std::erase_if(pitch.m_AudioSources, [&](const engine::Ref<engine::AudioSource>& inEach) {
				return !inEach || inEach.Get() == inSource;
			});
		}
	}
}
