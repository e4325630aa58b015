#include "engine/audio/NullAudioDevice.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"

#include <cmath>

namespace engine
{

AudioDevice::Voice NullAudioDevice::Start(const AudioClip& inClip, const VoiceSettings&, float inFromSecond,
                                          float inDelaySeconds)
{
	m_Voices[++m_LastVoice] = {
	    .Length = inClip.Length(), .Place = inFromSecond, .Time = AudioSource::ClockNow() + inDelaySeconds};
	return m_LastVoice;
}

bool NullAudioDevice::Update(Voice inVoice, const VoiceSettings& inSettings)
{
	Playing& playing = m_Voices.at(inVoice);
	const double now = AudioSource::ClockNow();
	if (now > playing.Time)
	{
		playing.Place += playing.IsPaused ? 0.0f : static_cast<float>(now - playing.Time) * inSettings.Pitch;
		playing.Time = now;
	}
	if (inSettings.IsLooping)
	{
		playing.Place = std::fmod(playing.Place, playing.Length);
	}
	const bool goesOn = playing.Place < playing.Length;
	if (!goesOn)
	{
		m_Voices.erase(inVoice);
	}
	return goesOn;
}

void NullAudioDevice::Seek(Voice inVoice, float inSecond)
{
	m_Voices.at(inVoice).Place = inSecond;
}

} // namespace engine
