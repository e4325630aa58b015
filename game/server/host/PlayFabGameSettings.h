#pragma once

#include "engine/core/Component.h"

#include "game/core/data/OrderedMap.h"

#include <string>

// The length of rounds, from the backend's title data.
struct PlayFabGameSettings
{
	static constexpr int DEFAULT_ROUND_TIME = 180;

	static inline int RoundTimeSecs = DEFAULT_ROUND_TIME;
	static inline bool SuccessfullyLoaded = false;
};

// Loads the settings once, when it is created.
class PlayFabGameSettingsSync final : public engine::Component
{
public:
	void HandleCreated() override { StartTask(Sync()); }

	static engine::Task Sync();
	static void ExtractJson(const OrderedMap<std::string>& inTitleData);
};
