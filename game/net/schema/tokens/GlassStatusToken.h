#pragma once

#include "engine/net/ProtocolToken.h"
#include "game/defs/match/GlassState.h"

#include <vector>

// The states of a group's window panes, in the group's order; at most 255 of them.
struct GlassStatusToken final : engine::ProtocolToken
{
	GlassStatusToken() = default;
	explicit GlassStatusToken(std::vector<GlassState> inStatuses) : Statuses(std::move(inStatuses)) {}

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	std::vector<GlassState> Statuses;
};
