#pragma once

#include <memory>

namespace engine
{

class AudioDevice;

// The way from the sources to the sound device.
class AudioOutput
{
public:
	// Before the first scene. Without a device nothing is worked out.
	static void SetDevice(std::unique_ptr<AudioDevice> inDevice);

	// For the frame alone.
	static void Update();
};

} // namespace engine
