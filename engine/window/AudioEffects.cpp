#include "engine/window/AudioEffects.h"

namespace engine
{

namespace
{

// Reverb of a large stone hall, open to the street.
constexpr float ECHO_SECONDS = 1.3f;
constexpr float ECHO_GAIN = 0.35f;
constexpr float ECHO_BRIGHTNESS = 0.45f;

template <class Function>
bool Find(Function& outFunction, const char* inName)
{
	outFunction = reinterpret_cast<Function>(alGetProcAddress(inName));
	return outFunction != nullptr;
}

} // namespace

void AudioEffects::Open(ALCdevice* inDevice)
{
	const bool isThere =
	    alcIsExtensionPresent(inDevice, ALC_EXT_EFX_NAME) == ALC_TRUE && Find(m_GenFilters, "alGenFilters") &&
	    Find(m_DeleteFilters, "alDeleteFilters") && Find(m_Filteri, "alFilteri") && Find(m_Filterf, "alFilterf") &&
	    Find(m_GenEffects, "alGenEffects") && Find(m_DeleteEffects, "alDeleteEffects") &&
	    Find(m_Effecti, "alEffecti") && Find(m_Effectf, "alEffectf") && Find(m_GenSlots, "alGenAuxiliaryEffectSlots") &&
	    Find(m_DeleteSlots, "alDeleteAuxiliaryEffectSlots") && Find(m_Sloti, "alAuxiliaryEffectSloti");
	if (!isThere)
	{
		return;
	}
	m_GenFilters(1, &m_Filter);
	m_Filteri(m_Filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
	m_GenEffects(1, &m_Echo);
	m_Effecti(m_Echo, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
	m_Effectf(m_Echo, AL_REVERB_DECAY_TIME, ECHO_SECONDS);
	m_Effectf(m_Echo, AL_REVERB_GAIN, ECHO_GAIN);
	m_Effectf(m_Echo, AL_REVERB_GAINHF, ECHO_BRIGHTNESS);
	m_GenSlots(1, &m_Slot);
	m_Sloti(m_Slot, AL_EFFECTSLOT_EFFECT, static_cast<ALint>(m_Echo));
}

void AudioEffects::Close()
{
	if (m_Slot != 0)
	{
		m_DeleteSlots(1, &m_Slot);
		m_DeleteEffects(1, &m_Echo);
		m_DeleteFilters(1, &m_Filter);
		m_Slot = 0;
	}
}

void AudioEffects::Apply(ALuint inSource, float inBrightness, float inEcho) const
{
	if (m_Slot == 0)
	{
		return;
	}
	m_Filterf(m_Filter, AL_LOWPASS_GAIN, 1.0f);
	m_Filterf(m_Filter, AL_LOWPASS_GAINHF, inBrightness);
	alSourcei(inSource, AL_DIRECT_FILTER, static_cast<ALint>(m_Filter));
	m_Filterf(m_Filter, AL_LOWPASS_GAIN, inEcho);
	alSource3i(inSource, AL_AUXILIARY_SEND_FILTER, inEcho > 0.0f ? static_cast<ALint>(m_Slot) : AL_EFFECTSLOT_NULL, 0,
	           static_cast<ALint>(m_Filter));
}

} // namespace engine
