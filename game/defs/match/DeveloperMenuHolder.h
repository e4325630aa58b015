#pragma once

#include "game/defs/match/MultiplayerDefs.h"

#include <string>

// What a developer chose for his match.
struct DeveloperMenuHolder
{
	enum class ScalingMode
	{
		Disabled = 0,
		SetResolution1080 = 1,
		RenderTexture1080 = 2,
		SetResolution720 = 3,
		RenderTexture720 = 4,
		SetResolution360 = 5,
		RenderTexture360 = 6
	};

	// The present choice, for as long as the program runs.
	static DeveloperMenuHolder& Instance()
	{
		static DeveloperMenuHolder instance;
		return instance;
	}

	MultiplayerDefs::Side Side = MultiplayerDefs::Side::NoSide;
	std::string LevelName; // as the menu shows it
	bool InfiniteTime = false;
	bool InfiniteAmmo = false;
	bool GodMode = false;
	bool DisableBots = false;
	bool SingleShooting = false;
	bool StaticAi = false;
	bool ForcedMatchMaking = false;
	bool InactivityTimeout = false;
	ScalingMode Scaling = ScalingMode::Disabled;
};
