#pragma once

// The game's way to the audio mixer: keeps its volumes in step with the player's settings.
class AudioMixerController
{
public:
	// Once a process, by the settings as soon as they are loaded. Without a mixer, as on a server, nothing happens.
	static void Initialize();
};
