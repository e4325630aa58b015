#pragma once

#include "engine/core/Component.h"

#include "game/core/data/OrderedMap.h"

#include <string>

// What the backend says of the length of matches.
struct PlayFabGameSettings
{
	static constexpr int DEFAULT_ROUND_TIME = 180;

	static inline int RoundTimeSecs = DEFAULT_ROUND_TIME;
	static inline bool SuccessfullyLoaded = false;
};

// Asks for it once.
class PlayFabGameSettingsSync final : public engine::Component
{
public:
	void HandleCreated() override { StartTask(Sync()); }

	static engine::Task Sync();
	static void ExtractJson(const OrderedMap<std::string>& inTitleData);
};
