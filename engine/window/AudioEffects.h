#pragma once

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/efx.h>

namespace engine
{

// Air absorption (low-pass filter) and reverb, with OpenAL's EFX extension. Does nothing if that is missing.
class AudioEffects
{
public:
	void Open(ALCdevice* inDevice);
	// Call it while the OpenAL context still exists.
	void Close();
	void Apply(ALuint inSource, float inBrightness, float inEcho) const;

private:
	LPALGENFILTERS m_GenFilters = nullptr;
	LPALDELETEFILTERS m_DeleteFilters = nullptr;
	LPALFILTERI m_Filteri = nullptr;
	LPALFILTERF m_Filterf = nullptr;
	LPALGENEFFECTS m_GenEffects = nullptr;
	LPALDELETEEFFECTS m_DeleteEffects = nullptr;
	LPALEFFECTI m_Effecti = nullptr;
	LPALEFFECTF m_Effectf = nullptr;
	LPALGENAUXILIARYEFFECTSLOTS m_GenSlots = nullptr;
	LPALDELETEAUXILIARYEFFECTSLOTS m_DeleteSlots = nullptr;
	LPALAUXILIARYEFFECTSLOTI m_Sloti = nullptr;

	// Sources copy the values of a filter, so that one filter serves all of them.
	ALuint m_Filter = 0;
	ALuint m_Echo = 0;
	ALuint m_Slot = 0;
};

} // namespace engine
