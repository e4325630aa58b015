#pragma once

#include "engine/core/Storage.h"
#include "engine/core/TemporaryFolder.h"

#include <cstdlib>
#include <string>

// Makes a test program hermetic: tests, and the programs that they start, see the same environment on every machine.
// The developer's language, proxy, display, settings and saved files don't count, and are left alone.
class HermeticEnvironment
{
public:
	HermeticEnvironment()
	{
		// The graphics driver keeps compiled shaders there, without which tests take longer.
		if (const char* home = std::getenv("HOME"))
		{
			setenv("XDG_CACHE_HOME", (std::string(home) + "/.cache").c_str(), 0);
		}
		for (const char* variable :
		     {"LANGUAGE", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER",
		      "http_proxy", "https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY", "no_proxy", "NO_PROXY", "TMPDIR"})
		{
			unsetenv(variable);
		}
		setenv("LC_ALL", "C.UTF-8", 1);
		setenv("HOME", m_Folder.Path().c_str(), 1);
		engine::Storage::SetFolder(m_Folder.Path());
	}

private:
	// Not in TMPDIR, which may contain spaces or belong to another user.
	engine::TemporaryFolder m_Folder{"heist-test", "/tmp"};
};
