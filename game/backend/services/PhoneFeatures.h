#pragma once

#include "game/net/schema/EventListeners.h"

#include <string>

// What phones have and desktops lack. Scenes may hold them all the same, and nothing happens.

class ReplayKitRecordingStarter final : public GlobalEventListener
{
};

class ReplayKitRecordingStopper final : public engine::Component
{
};

class ReplayKitBehavior final : public engine::Component
{
public:
	static inline std::string _lastException;
};

struct KeychainPluginPath
{
};
