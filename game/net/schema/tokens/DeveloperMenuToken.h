#pragma once

#include "game/defs/match/DeveloperMenuHolder.h"
#include "game/net/schema/tokens/NetConnectToken.h"

// A connect token that also says what a developer wants of the match. Forced matchmaking and scaling stay at home.
struct DeveloperMenuToken final : NetConnectToken
{
	using NetConnectToken::NetConnectToken;

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	DeveloperMenuHolder Holder;
};
