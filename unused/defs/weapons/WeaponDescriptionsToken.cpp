/*
 * Sends the descriptions of all weapons in a packet. Write puts the count first, then for each
 * weapon its key, ID, category, ammo type and stats; Read takes them in the same order and
 * rebuilds the map. Both use VisitFigures for the stats, so their order is defined once. The
 * upgrade descriptions aren't part of the packet: Read only clears them.
 */
#include "unused/defs/weapons/WeaponDescriptionsToken.h"

#include "engine/core/EnumNames.h"
#include "engine/net/BitStream.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItemDescription.h"

#include <string>

namespace
{

// Visits all serialized stats, in their order in the packet.
template <class Short, class Float, class Int, class Description>
void VisitFigures(Description& outDescription, Short inShort, Float inFloat, Int inInt)
{
	// Moving, adding or removing a line here changes the packet's layout, so sender and receiver
	// must be built with the same list.
	inShort(outDescription.m_MagazineCapacity);
	inFloat(outDescription.m_AccuracyMultiplier);
	inShort(outDescription.m_MaxAmmoCapacity);
	inFloat(outDescription.m_ZoomModifier);
	inShort(outDescription.m_Pellets);
	inFloat(outDescription.m_DamageMax);
	inFloat(outDescription.m_DamageMin);
	inFloat(outDescription.m_FalloffMin);
	inFloat(outDescription.m_FalloffMax);
	inInt(outDescription.m_RPM);
	inFloat(outDescription.m_ReloadTime);
	inFloat(outDescription.m_HeadshotMult);
	inFloat(outDescription.m_DamageIncreasePerLevel);
	inFloat(outDescription.m_WeaponStabilizer);
	inFloat(outDescription.m_AimStabilizer);
	inFloat(outDescription.m_Knockback);
	inFloat(outDescription.m_StaminaMod);
}

template <class E>
E ReadMember(engine::BitReader& inPacket)
{
	const E value = static_cast<E>(inPacket.ReadInt());
	// The number comes from the packet, and the cast accepts values that no enumerator has. Such a
	// value has no name and ends the reading with an exception.
	if (engine::EnumName(value).empty())
	{
		throw engine::PacketError("Weapon descriptions: unknown " + std::string(engine::EnumTypeName<E>()) + " " +
		                          std::to_string(static_cast<int>(value)));
	}
	return value;
}

} // namespace

// Creates empty maps, so that Read has something to fill.
WeaponDescriptionsToken::WeaponDescriptionsToken()
    : WeaponDescriptionsToken(std::make_shared<ItemFactory::Weapons::WeaponDescriptions>(),
                              std::make_shared<ItemFactory::Weapons::UpgradeDescriptions>())
{
}

// Read and Write use both or one of the maps without a check, so neither pointer may be null. Read
// changes the maps in place, which everyone who shares them will see.
WeaponDescriptionsToken::WeaponDescriptionsToken(WeaponDescriptions inWeapons, UpgradeDescriptions inUpgrades)
    : m_WeaponItemDescriptions(std::move(inWeapons)), m_WeaponUpgradeDescriptions(std::move(inUpgrades))
{
}

void WeaponDescriptionsToken::Read(engine::BitReader& inPacket)
{
	// Entries from an earlier packet would otherwise be taken for duplicates below.
	m_WeaponItemDescriptions->clear();
	m_WeaponUpgradeDescriptions->clear();
	const int count = inPacket.ReadInt();
	// A count of zero or less leaves the map empty.
	for (int i = 0; i < count; ++i)
	{
		// The key and the description's own ID are sent separately, and nothing here requires them
		// to be equal. Separate statements fix the order of the two reads.
		const auto key = ReadMember<WeaponDefs::WeaponID>(inPacket);
		const auto description = std::make_shared<WeaponItemDescription>(ReadMember<WeaponDefs::WeaponID>(inPacket));
		description->m_Category = ReadMember<WeaponDefs::WeaponSlot>(inPacket);
		description->m_AmmoType = ReadMember<AmmoBaseType>(inPacket);
		// The lambdas take references, so the visitor fills the new description; those in Write
		// take values from a const one.
		VisitFigures(
		    *description, [&](std::int16_t& outValue) { outValue = static_cast<std::int16_t>(inPacket.ReadShort()); },
		    [&](float& outValue) { outValue = inPacket.ReadFloat(); },
		    [&](int& outValue) { outValue = inPacket.ReadInt(); });
		// This also limits the count, because there are only so many weapon IDs.
		if (!m_WeaponItemDescriptions->emplace(key, description).second)
		{
			throw engine::PacketError("Weapon descriptions: duplicate " + std::string(engine::EnumName(key)));
		}
	}
}

void WeaponDescriptionsToken::Write(engine::BitWriter& outPacket) const
{
	outPacket.WriteInt(static_cast<int>(m_WeaponItemDescriptions->size()));
	for (const auto& [key, description] : *m_WeaponItemDescriptions)
	{
		outPacket.WriteInt(static_cast<int>(key));
		outPacket.WriteInt(static_cast<int>(description->m_ID));
		outPacket.WriteInt(static_cast<int>(description->m_Category));
		outPacket.WriteInt(static_cast<int>(description->m_AmmoType));
		VisitFigures(
		    *description, [&](std::int16_t inValue) { outPacket.WriteShort(inValue); },
		    [&](float inValue) { outPacket.WriteFloat(inValue); }, [&](int inValue) { outPacket.WriteInt(inValue); });
	}
}
