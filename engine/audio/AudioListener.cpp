#include "engine/audio/AudioListener.h"

#include "engine/core/ComponentType.h"

#include <vector>

namespace engine
{

namespace
{

const Registration<AudioListener> AUDIO_LISTENER_REGISTRATION("AudioListener");

std::vector<AudioListener*> g_Listeners; // in the order in which they were enabled

} // namespace

AudioListener* AudioListener::Current()
{
	return !g_Listeners.empty() ? g_Listeners.back() : nullptr;
}

void AudioListener::HandleEnabled()
{
	g_Listeners.push_back(this);
}

void AudioListener::HandleDisabled()
{
	std::erase(g_Listeners, this);
}

} // namespace engine
