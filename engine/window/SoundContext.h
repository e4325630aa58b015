#pragma once

#include <AL/alc.h>

#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

// An OpenAL device with its context. Only one context is current at a time, so call MakeCurrent() before other OpenAL
// functions.
class SoundContext
{
public:
	// Opens the audio output. Returns nullptr and logs a warning on a machine without a sound card.
	static std::shared_ptr<SoundContext> Open();
	// Like Open, but logs no warning. Can be called from any thread.
	static std::shared_ptr<SoundContext> TryOpen();
	// Opens a loopback device, which mixes stereo sound into memory whenever `Render` is called.
	static std::shared_ptr<SoundContext> OpenForRecording(int inFrequency);
	SoundContext(const SoundContext&) = delete;
	SoundContext& operator=(const SoundContext&) = delete;
	~SoundContext();

	// Returns false once the sound server has ended or the output was unplugged.
	bool IsConnected() const;
	void MakeCurrent();
	ALCdevice* Device() const { return m_Device; }

	// Returns the next samples, left and right interleaved.
	std::vector<std::int16_t> Render(int inCount);

private:
	SoundContext(ALCdevice* inDevice, const ALCint* inAttributes);

	ALCdevice* m_Device;
	ALCcontext* m_Context;
	static inline SoundContext* s_Current = nullptr;
};

} // namespace engine
