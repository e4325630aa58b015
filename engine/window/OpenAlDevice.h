#pragma once

#include "engine/audio/AudioDevice.h"
#include "engine/window/AudioEffects.h"

#include <AL/al.h>

#include <memory>
#include <vector>

namespace engine
{

struct SampleBuffer;
class SoundContext;
class StreamedVoice;

// Sounds through OpenAL.
class OpenAlDevice final : public AudioDevice
{
public:
	// None without a context.
	static std::unique_ptr<OpenAlDevice> Open(const std::shared_ptr<SoundContext>& inContext);
	~OpenAlDevice() override;

	Voice Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
	            float inDelaySeconds) override;
	bool Update(Voice inVoice, const VoiceSettings& inSettings) override;
	void Seek(Voice inVoice, float inSecond) override;
	void SetPaused(Voice inVoice, bool inIsPaused) override;
	void Stop(Voice inVoice) override;
	void SetAllPaused(bool inIsPaused) override;
	std::unique_ptr<AudioDevice> FindReplacement() override;

private:
	// A voice's number is its source's name.
	struct Channel
	{
		ALuint Source = 0;
		bool IsInUse = false;
		bool IsPaused = false;
		bool IsFading = false; // stopped, and on its way to silence
		ALint FadesFrom = 0;   // the sample that played when it was stopped
		std::shared_ptr<SampleBuffer> Clip;
		std::shared_ptr<StreamedVoice> Music; // in place of the clip
		// Plays before the clip, so that a sound for later begins to the very sample.
		std::shared_ptr<SampleBuffer> Silence;
	};

	explicit OpenAlDevice(std::shared_ptr<SoundContext> inContext);
	Channel* FindFree(bool inIsLasting);
	Channel* Find(Voice inVoice);
	void Apply(const Channel& inChannel, const VoiceSettings& inSettings) const;
	static void Free(Channel& outChannel);
	void FreeFaded();

	std::shared_ptr<SoundContext> m_Context;
	AudioEffects m_Effects;
	std::vector<Channel> m_Channels;
};

} // namespace engine
