#pragma once

#include "engine/net/ProtocolToken.h"
#include "game/defs/characters/ClassBuild.h"

#include <string>

// The chosen build of a player or bot, sent to the players on the same side.
struct ChosenBuildToken final : engine::ProtocolToken
{
	ChosenBuildToken() = default;
	ChosenBuildToken(int inPlayerIndex, std::string inPlayFabID, std::string inName, int inPlayerIconId, bool inIsReady,
	                 const ::ClassBuild& inClassBuild)
	    : ClassBuild(inClassBuild), PlayerIndex(inPlayerIndex), PlayFabID(std::move(inPlayFabID)),
	      Name(std::move(inName)), PlayerIconId(inPlayerIconId), IsReady(inIsReady)
	{
	}

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	::ClassBuild ClassBuild;
	int PlayerIndex = 0; // -1 (received as 255) removes the player's card
	std::string PlayFabID;
	std::string Name;
	int PlayerIconId = 0;
	bool IsReady = false;
};
