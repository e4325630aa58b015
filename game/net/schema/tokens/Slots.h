#pragma once

#include "engine/net/BitStream.h"
#include "game/defs/characters/ClassBuild.h"

// The levels and the skins of a build are sent as one byte each.
inline void WriteSlots(engine::BitWriter& outPacket, const ClassBuild::Slots& inSlots)
{
	for (const int value : inSlots)
	{
		outPacket.WriteByte(value);
	}
}

inline void ReadSlots(engine::BitReader& inPacket, ClassBuild::Slots& outSlots)
{
	for (int& value : outSlots)
	{
		value = inPacket.ReadByte();
	}
}
