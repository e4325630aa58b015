#pragma once

#include "engine/maths/Quaternion.h"

#include <memory>
#include <string>

struct ClientHolder;
struct PlayerDataHolder;

// What a player was like when he left, so that a bot can go on in his place. That of an ordinary bot is empty.
struct DissconnectInfo
{
	std::string PlayFabID;
	std::string PlayerName;
	std::shared_ptr<::PlayerDataHolder> PlayerDataHolder; // the roster's own, once he had a body
	int PlayerIconID = 0;

	// The body.
	engine::Vector3 TransformPosition;
	engine::Quaternion TransformRotation;
	float ActualHp = 0.0f;
	float ActualSp = 0.0f;
	float MaximumHp = 0.0f;
	float MaximumSp = 0.0f;
	bool IsDeath = false;
	bool IsBulldozer = false;  // in a heavy form
	bool IsFromPlayer = false; // there was a body

	// Bodies wait high above the level until somebody places them, and so do the dead.
	static bool IsInLevel(const engine::Vector3& inPosition);

	static DissconnectInfo GetDissconnectInfoFromPlayerData(const ClientHolder& inClient);
	// Of one who left before he had a body. The bot gets the first build of his side; what he has chosen himself waits
	// for him.
	static DissconnectInfo GetDissconnectInfoFromNewData(ClientHolder& inClient);
};
