#pragma once

#include "engine/audio/AudioDevice.h"
#include "engine/window/AirEffects.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <memory>
#include <vector>

namespace engine
{

struct SampleBuffer;
class StreamedVoice;

// Sounds through OpenAL.
class OpenAlDevice final : public AudioDevice
{
public:
	// None, and one logged line, on a machine without a sound card.
	static std::unique_ptr<OpenAlDevice> Open();
	~OpenAlDevice() override;

	Voice Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
	            float inDelaySeconds) override;
	bool Update(Voice inVoice, const VoiceSettings& inSettings) override;
	void Seek(Voice inVoice, float inSecond) override;
	void SetPaused(Voice inVoice, bool inIsPaused) override;
	void Stop(Voice inVoice) override;
	void SetAllPaused(bool inIsPaused) override;

private:
	// A voice's number is its source's name.
	struct Channel
	{
		ALuint Source = 0;
		bool IsInUse = false;
		bool IsPaused = false;
		std::shared_ptr<SampleBuffer> Clip;
		std::shared_ptr<StreamedVoice> Music; // in place of the clip
		// Plays before the clip, so that a sound for later begins to the very sample.
		std::shared_ptr<SampleBuffer> Silence;
	};

	OpenAlDevice() = default;
	Channel* FindFree(bool inIsLasting);
	Channel* Find(Voice inVoice);
	void Apply(const Channel& inChannel, const VoiceSettings& inSettings) const;

	ALCdevice* m_Device = nullptr;
	ALCcontext* m_Context = nullptr;
	AirEffects m_Air;
	std::vector<Channel> m_Channels;
};

} // namespace engine
