#pragma once

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/efx.h>

namespace engine
{

// What the way to the ear does to a sound: the air takes its high tones, and the surroundings give some of it back.
// Does nothing where the sound library can't do that.
class AudioEffects
{
public:
	void Open(ALCdevice* inDevice);
	// While the context is still there.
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

	// Sources copy a filter's values, so that one serves all of them.
	ALuint m_Filter = 0;
	ALuint m_Echo = 0;
	ALuint m_Slot = 0;
};

} // namespace engine
