#include "game/net/schema/tokens/PlayerToken.h"

#include "engine/net/BitStream.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/Slots.h"

#include <algorithm>

namespace
{

std::string ShownName(const std::string& inName)
{
	return inName.empty() ? "???" : NetConnectToken::CutName(inName);
}

void Write(engine::BitWriter& outPacket, const WeaponDataHolder& inWeapon)
{
	outPacket.WriteByte(static_cast<int>(inWeapon.m_ID));
	outPacket.WriteUtf8(inWeapon.m_Upgrades);
	outPacket.WriteShort(inWeapon.m_MaxAmmoCapacity);
	outPacket.WriteShort(inWeapon.m_MagazineCapacity);
	outPacket.WriteFloat(inWeapon.m_Accuracy);
	outPacket.WriteShort(inWeapon.m_Level);
}

void Read(engine::BitReader& inPacket, WeaponDataHolder& outWeapon)
{
	outWeapon.m_ID = static_cast<WeaponDefs::WeaponID>(inPacket.ReadByte());
	outWeapon.m_Upgrades = inPacket.ReadUtf8();
	outWeapon.m_MaxAmmoCapacity = static_cast<std::int16_t>(inPacket.ReadShort());
	outWeapon.m_MagazineCapacity = static_cast<std::int16_t>(inPacket.ReadShort());
	outWeapon.m_Accuracy = inPacket.ReadFloat();
	outWeapon.m_Level = static_cast<std::int16_t>(inPacket.ReadShort());
}

} // namespace

PlayerToken::PlayerToken(PlayerDefs::PlayerCharacter inCharacter, MultiplayerDefs::Team inTeam,
                         std::vector<WeaponDataHolder> inWeaponData, ArmorDefs::ArmorID inArmor,
                         MaskDefs::MaskID inMaskID, AbilityType inAbility, std::string inPlayerName, int inPlayerIconID,
                         const ClassBuild::Slots& inItemLevels, const ClassBuild::Slots& inSkinIDs)
    : PlayerCharacter(inCharacter), Team(inTeam), WeaponData(std::move(inWeaponData)),
      PlayerName(std::move(inPlayerName)), PlayerIconID(inPlayerIconID), Armor(inArmor), MaskID(inMaskID),
      Ability(inAbility), ItemLevels(inItemLevels), SkinIDs(inSkinIDs)
{
}

void PlayerToken::Write(engine::BitWriter& outPacket) const
{
	outPacket.WriteByte(static_cast<int>(PlayerCharacter));
	outPacket.WriteByte(static_cast<int>(Team));
	const std::size_t weapons = std::min<std::size_t>(WeaponData.size(), 255);
	outPacket.WriteByte(static_cast<int>(weapons));
	std::for_each_n(WeaponData.begin(), weapons, [&](const auto& inWeapon) { ::Write(outPacket, inWeapon); });
	outPacket.WriteByte(static_cast<int>(MaskID));
	outPacket.WriteByte(static_cast<int>(Ability));
	outPacket.WriteUtf16(ShownName(PlayerName));
	outPacket.WriteByte(PlayerIconID);
	outPacket.WriteByte(static_cast<int>(Armor));
	WriteSlots(outPacket, ItemLevels);
	WriteSlots(outPacket, SkinIDs);
}

void PlayerToken::Read(engine::BitReader& inPacket)
{
	PlayerCharacter = static_cast<PlayerDefs::PlayerCharacter>(inPacket.ReadByte());
	Team = static_cast<MultiplayerDefs::Team>(inPacket.ReadByte());
	WeaponData.resize(static_cast<std::size_t>(inPacket.ReadByte()));
	std::for_each(WeaponData.begin(), WeaponData.end(), [&](auto& outWeapon) { ::Read(inPacket, outWeapon); });
	MaskID = static_cast<MaskDefs::MaskID>(inPacket.ReadByte());
	Ability = static_cast<AbilityType>(inPacket.ReadByte());
	PlayerName = ShownName(inPacket.ReadUtf16());
	PlayerIconID = inPacket.ReadByte();
	Armor = static_cast<ArmorDefs::ArmorID>(inPacket.ReadByte());
	ReadSlots(inPacket, ItemLevels);
	ReadSlots(inPacket, SkinIDs);
}
