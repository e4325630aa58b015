#pragma once

#include <AL/alc.h>

#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

// A way out of the sound library. The library serves one at a time, so whoever speaks to it makes his own current
// before.
class SoundContext
{
public:
	// To the loudspeakers. None, and one logged line, on a machine without a sound card.
	static std::shared_ptr<SoundContext> Open();
	// The same without that line, for any thread.
	static std::shared_ptr<SoundContext> TryOpen();
	// To memory, in stereo, and no further than `Render` asks.
	static std::shared_ptr<SoundContext> OpenForRecording(int inFrequency);
	SoundContext(const SoundContext&) = delete;
	SoundContext& operator=(const SoundContext&) = delete;
	~SoundContext();

	// Not any more when the sound server has ended, or somebody has pulled the loudspeakers out.
	bool IsConnected() const;
	void MakeCurrent();
	ALCdevice* Device() const { return m_Device; }

	// The next samples, left and right by turns.
	std::vector<std::int16_t> Render(int inCount);

private:
	SoundContext(ALCdevice* inDevice, const ALCint* inAttributes);

	ALCdevice* m_Device;
	ALCcontext* m_Context;
	static inline SoundContext* s_Current = nullptr;
};

} // namespace engine
