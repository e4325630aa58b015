#pragma once

#include "game/net/schema/EventListeners.h"

#include <string>

// What phones have and desktops lack. Scenes may hold them all the same, and nothing happens.

// Where a match that is to be filmed by the phone itself would begin its film.
class ReplayKitRecordingStarter final : public GlobalEventListener
{
};

// Where that film would end.
class ReplayKitRecordingStopper final : public engine::Component
{
};

// Keeps why the phone refused to film.
class ReplayKitBehavior final : public engine::Component
{
public:
	static inline std::string _lastException;
};

struct KeychainPluginPath
{
};
