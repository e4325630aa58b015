#pragma once

#include "game/net/schema/EventListeners.h"

#include <string>

// Features of phones. Scenes may also contain these components on desktops, where they do nothing.

// Marks where the phone's screen recording of a match would start.
class ReplayKitRecordingStarter final : public GlobalEventListener
{
};

// Marks where that recording would stop.
class ReplayKitRecordingStopper final : public engine::Component
{
};

// Stores why the phone refused to record.
class ReplayKitBehavior final : public engine::Component
{
public:
	static inline std::string _lastException;
};

struct KeychainPluginPath
{
};
