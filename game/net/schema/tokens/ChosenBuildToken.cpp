/*
 * Converts a player's card and class build to a packet and back. The packet has no field names or
 * version, so Read must mirror Write call by call, in order and in width. A field added to just
 * one of them would shift everything after it.
 */
#include "game/net/schema/tokens/ChosenBuildToken.h"

#include "engine/net/BitStream.h"
#include "game/net/schema/tokens/Slots.h"

void ChosenBuildToken::Write(engine::BitWriter& outPacket) const
{
	// Read doesn't turn 255 back into -1, so receivers have to compare with 255.
	outPacket.WriteByte(PlayerIndex);
	outPacket.WriteUtf8(PlayFabID);
	outPacket.WriteUtf8(Name);
	outPacket.WriteByte(PlayerIconId);
	outPacket.WriteBool(IsReady);
	// This and the following IDs travel as one byte each, so their enumerators have to stay within
	// 0 to 255.
	outPacket.WriteByte(static_cast<int>(ClassBuild.PlayerCharacter));
	outPacket.WriteByte(static_cast<int>(ClassBuild.MaskID));
	outPacket.WriteByte(static_cast<int>(ClassBuild.ThrowableID));
	outPacket.WriteByte(static_cast<int>(ClassBuild.ArmorID));
	outPacket.WriteByte(static_cast<int>(ClassBuild.PrimaryID));
	outPacket.WriteByte(static_cast<int>(ClassBuild.SecondaryID));
	outPacket.WriteByte(static_cast<int>(ClassBuild.AbilityType));
	WriteSlots(outPacket, ClassBuild.Levels);
	WriteSlots(outPacket, ClassBuild.SkinIDs);
}

void ChosenBuildToken::Read(engine::BitReader& inPacket)
{
	PlayerIndex = inPacket.ReadByte();
	PlayFabID = inPacket.ReadUtf8();
	Name = inPacket.ReadUtf8();
	PlayerIconId = inPacket.ReadByte();
	IsReady = inPacket.ReadBool();
	ClassBuild.PlayerCharacter = static_cast<PlayerDefs::PlayerCharacter>(inPacket.ReadByte());
	ClassBuild.MaskID = static_cast<MaskDefs::MaskID>(inPacket.ReadByte());
	// Throwable, primary and secondary share the type WeaponID, so the compiler wouldn't notice if
	// two of these lines were swapped.
	ClassBuild.ThrowableID = static_cast<WeaponDefs::WeaponID>(inPacket.ReadByte());
	ClassBuild.ArmorID = static_cast<ArmorDefs::ArmorID>(inPacket.ReadByte());
	ClassBuild.PrimaryID = static_cast<WeaponDefs::WeaponID>(inPacket.ReadByte());
	ClassBuild.SecondaryID = static_cast<WeaponDefs::WeaponID>(inPacket.ReadByte());
	ClassBuild.AbilityType = static_cast<AbilityType>(inPacket.ReadByte());
	ReadSlots(inPacket, ClassBuild.Levels);
	ReadSlots(inPacket, ClassBuild.SkinIDs);
}
