/*
 * Carries a team and a side over the network as one byte each. Read and Write must keep the same
 * order, because nothing in the packet tells the two bytes apart.
 */
#pragma once

#include "engine/net/BitStream.h"
#include "engine/net/ProtocolToken.h"
#include "game/defs/match/MultiplayerDefs.h"

// The owner of a sentry gun, a trip mine or a healing object.
struct AbilityToken final : engine::ProtocolToken
{
	AbilityToken() = default;
	AbilityToken(MultiplayerDefs::Team inTeam, MultiplayerDefs::Side inSide) : Team(inTeam), Side(inSide) {}

	void Read(engine::BitReader& inPacket) override
	{
		Team = static_cast<MultiplayerDefs::Team>(inPacket.ReadByte());
		Side = static_cast<MultiplayerDefs::Side>(inPacket.ReadByte());
	}
	void Write(engine::BitWriter& outPacket) const override
	{
		outPacket.WriteByte(static_cast<int>(Team));
		outPacket.WriteByte(static_cast<int>(Side));
	}

	// Value-initialized, so a default-constructed token holds zeros until Read fills it.
	MultiplayerDefs::Team Team{};
	MultiplayerDefs::Side Side{};
};
