#pragma once

#include "engine/audio/AudioDevice.h"

#include <map>

namespace engine
{

// Null device: plays without output, so that `AudioOutput::OnPlayback` works without a sound card.
class NullAudioDevice : public AudioDevice
{
public:
	Voice Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
	            float inDelaySeconds) override;
	bool Update(Voice inVoice, const VoiceSettings& inSettings) override;
	void Seek(Voice inVoice, float inSecond) override;
	void SetPaused(Voice inVoice, bool inIsPaused) override { m_Voices.at(inVoice).IsPaused = inIsPaused; }
	void Stop(Voice inVoice) override { m_Voices.erase(inVoice); }
	void SetAllPaused(bool) override {}

private:
	struct Playing
	{
		float Length = 0.0f;
		float Place = 0.0f;
		double Time = 0.0; // when it was at Place; future while delayed
		bool IsPaused = false;
	};

	std::map<Voice, Playing> m_Voices;
	Voice m_LastVoice = 0;
};

} // namespace engine
