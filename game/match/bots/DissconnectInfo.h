#pragma once

#include "engine/maths/Quaternion.h"

#include <memory>
#include <string>

struct ClientHolder;
struct PlayerDataHolder;

// State of a player when they disconnected, for the takeover by a stand-in bot. Empty for ordinary bots.
struct DissconnectInfo
{
	std::string PlayFabID;
	std::string PlayerName;
	std::shared_ptr<::PlayerDataHolder> PlayerDataHolder; // the roster's own if there was a body
	int PlayerIconID = 0;

	// State of the body.
	engine::Vector3 TransformPosition;
	engine::Quaternion TransformRotation;
	float ActualHp = 0.0f;
	float ActualSp = 0.0f;
	float MaximumHp = 0.0f;
	float MaximumSp = 0.0f;
	bool IsDeath = false;
	bool IsBulldozer = false;  // in a heavy form
	bool IsFromPlayer = false; // the body was in the level

	// Bodies are kept high above the level until they spawn, and when they are dead.
	static bool IsInLevel(const engine::Vector3& inPosition);

	static DissconnectInfo GetDissconnectInfoFromPlayerData(const ClientHolder& inClient);
	// For a player who left before having a body. The bot gets the first build of the player's side; the player's own
	// choice is kept for their return.
	static DissconnectInfo GetDissconnectInfoFromNewData(ClientHolder& inClient);
};
