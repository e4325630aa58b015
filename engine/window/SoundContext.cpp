#include "engine/window/SoundContext.h"

#include "engine/core/Log.h"

#include <AL/alext.h>

#include <cstdlib>
#include <filesystem>
#include <system_error>

namespace engine
{

namespace
{

// Finds a function that not every version of the library has.
template <class Function>
Function Find(const char* inName)
{
	return reinterpret_cast<Function>(alcGetProcAddress(nullptr, inName));
}

// OpenAL reads the settings next to the program last, so they would override the player's own ones. Only the file that
// ALSOFT_CONF names takes precedence, so this sets it to the player's file.
void PreferPlayersSettings()
{
	const auto folder = [](const char* inVariable) {
		const char* const path = std::getenv(inVariable);
		return std::filesystem::path(path != nullptr ? path : "");
	};
	const std::filesystem::path home = folder("HOME");
	const std::filesystem::path settings = folder("XDG_CONFIG_HOME");
	for (const std::filesystem::path& file :
	     {(settings.empty() ? home / ".config" : settings) / "alsoft.conf", home / ".alsoftrc"})
	{
		std::error_code none;
		if (std::filesystem::exists(file, none))
		{
			setenv("ALSOFT_CONF", file.c_str(), 0);
			return;
		}
	}
}

} // namespace

SoundContext::SoundContext(ALCdevice* inDevice, const ALCint* inAttributes)
    : m_Device(inDevice), m_Context(inDevice != nullptr ? alcCreateContext(inDevice, inAttributes) : nullptr)
{
}

std::shared_ptr<SoundContext> SoundContext::Open()
{
	PreferPlayersSettings();
	// OpenAL 1.24 names the default device as its stream's target, so PipeWire would keep the stream there.
	setenv("PIPEWIRE_PROPS", "{ target.object = null }", 0);
	std::shared_ptr<SoundContext> context = TryOpen();
	if (context == nullptr)
	{
		Log::Warning("There is no sound device");
	}
	return context;
}

std::shared_ptr<SoundContext> SoundContext::TryOpen()
{
	std::shared_ptr<SoundContext> context(new SoundContext(alcOpenDevice(nullptr), nullptr));
	return context->m_Context != nullptr ? context : nullptr;
}

std::shared_ptr<SoundContext> SoundContext::OpenForRecording(int inFrequency)
{
	const auto open = Find<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT");
	const ALCint attributes[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
	                             ALC_SHORT_SOFT,           ALC_FREQUENCY,   inFrequency,
	                             ALC_OUTPUT_LIMITER_SOFT,  ALC_FALSE,       0};
	const std::shared_ptr<SoundContext> context(
	    new SoundContext(open != nullptr ? open(nullptr) : nullptr, attributes));
	if (context->m_Context == nullptr)
	{
		Log::Error("The sound library cannot record");
		return nullptr;
	}
	return context;
}

SoundContext::~SoundContext()
{
	if (s_Current == this)
	{
		alcMakeContextCurrent(nullptr);
		s_Current = nullptr;
	}
	if (m_Context != nullptr)
	{
		alcDestroyContext(m_Context);
	}
	if (m_Device != nullptr)
	{
		alcCloseDevice(m_Device);
	}
}

bool SoundContext::IsConnected() const
{
	ALCint isConnected = ALC_TRUE; // if the library cannot tell
	alcGetIntegerv(m_Device, ALC_CONNECTED, 1, &isConnected);
	return isConnected != ALC_FALSE;
}

void SoundContext::MakeCurrent()
{
	if (s_Current != this)
	{
		alcMakeContextCurrent(m_Context);
		s_Current = this;
	}
}

std::vector<std::int16_t> SoundContext::Render(int inCount)
{
	static const auto render = Find<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT");
	std::vector<std::int16_t> samples(static_cast<std::size_t>(inCount) * 2);
	render(m_Device, samples.data(), inCount);
	return samples;
}

} // namespace engine
