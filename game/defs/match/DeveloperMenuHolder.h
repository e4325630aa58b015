#pragma once

#include "game/defs/match/MultiplayerDefs.h"

#include <string>

// Debug options that a developer has chosen for the match.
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

	// The current options. They last until the process ends.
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
