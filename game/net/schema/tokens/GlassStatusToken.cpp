/*
 * Sends a list of pane states as a count byte followed by one byte for each pane.
 */
#include "game/net/schema/tokens/GlassStatusToken.h"

#include "engine/net/BitStream.h"

#include <algorithm>

void GlassStatusToken::Write(engine::BitWriter& outPacket) const
{
	// The count has to fit in a byte: of 300 panes, the first 255 are sent.
	const std::size_t panes = std::min<std::size_t>(Statuses.size(), 255);
	outPacket.WriteByte(static_cast<int>(panes));
	std::for_each_n(Statuses.begin(), panes,
	                [&](GlassState inState) { outPacket.WriteByte(static_cast<int>(inState)); });
}

void GlassStatusToken::Read(engine::BitReader& inPacket)
{
	Statuses.resize(static_cast<std::size_t>(inPacket.ReadByte()));
	std::generate(Statuses.begin(), Statuses.end(), [&] { return static_cast<GlassState>(inPacket.ReadByte()); });
}
