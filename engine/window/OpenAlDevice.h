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

// Audio device that uses OpenAL. Supports hot-plugging: after the output device was lost, its replacement reconnects.
class OpenAlDevice final : public AudioDevice
{
public:
	// Returns nullptr without a context.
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
	// A sound that can be played. The OpenAL name of the source is the voice's ID.
	struct Channel
	{
		ALuint Source = 0;
		bool IsInUse = false;
		bool IsPaused = false;
		bool IsFading = false; // stopped, but still fading out
		ALint FadesFrom = 0;   // sample that was playing when it was stopped
		std::shared_ptr<SampleBuffer> Clip;
		std::shared_ptr<StreamedVoice> Music; // instead of Clip, for long compressed clips
		// Plays before the clip, so that a delayed start is accurate to the sample.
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
