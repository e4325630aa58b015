/*
 * Sends weapon descriptions through a bit packet and checks what arrives, then feeds the reader
 * hand-made packets. The reader has to throw PacketError on bad content, and must not rely on the
 * announced number of entries.
 */
#include "unused/defs/weapons/WeaponDescriptionsToken.h"
#include "engine/net/BitStream.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItemDescription.h"

#include <gtest/gtest.h>

using WeaponDefs::WeaponID;

TEST(WeaponDescriptionsToken, CarriesOnlyTheStats)
{
	WeaponDescriptionsToken sent;
	const auto rifle = ItemDescription::Create<WeaponItemDescription>(
	    "AK74",
	    R"({"Name": "Rifle", "Magazine": -5, "RPM": 600, "Stamina": 1.5, "Spread": 9, "AmmoType": "Rifle762"})");
	(*sent.WeaponItemDescriptions())[WeaponID::AK74] = rifle;
	(*sent.WeaponItemDescriptions())[WeaponID::M16] = std::make_shared<WeaponItemDescription>(WeaponID::M16);
	engine::BitWriter packet;
	sent.Write(packet);

	WeaponDescriptionsToken received;
	engine::BitReader reader(packet.Bytes());
	received.Read(reader);
	ASSERT_EQ(received.WeaponItemDescriptions()->size(), 2u);
	const WeaponItemDescription& copy = *received.WeaponItemDescriptions()->at(WeaponID::AK74);
	EXPECT_EQ(copy.m_ID, WeaponID::AK74);
	EXPECT_EQ(copy.m_Category, WeaponDefs::WeaponSlot::Big);
	EXPECT_EQ(copy.m_AmmoType, AmmoBaseType::Rifle762);
	EXPECT_EQ(copy.m_MagazineCapacity, -5);
	EXPECT_EQ(copy.m_RPM, 600);
	EXPECT_EQ(copy.m_StaminaMod, 1.5f);
	// The 9 from the sent description does not come through.
	EXPECT_EQ(copy.m_Spread, 1.0f);
	EXPECT_EQ(copy.Guid(), "");
	EXPECT_TRUE(received.WeaponUpgradeDescriptions()->empty());
}

TEST(WeaponDescriptionsToken, InvalidPacketsAreRefused)
{
	// Writes the given numbers, fills up with zeros and tells whether reading throws PacketError.
	const auto refuses = [](const std::vector<int>& inStart, int inMore) {
		engine::BitWriter packet;
		for (const int value : inStart)
		{
			packet.WriteInt(value);
		}
		for (int i = 0; i < inMore; ++i)
		{
			packet.WriteInt(0);
		}
		WeaponDescriptionsToken token;
		engine::BitReader reader(packet.Bytes());
		try
		{
			token.Read(reader);
			return false;
		}
		catch (const engine::PacketError&)
		{
			return true;
		}
	};
	// A negative count is read as an empty list.
	EXPECT_FALSE(refuses({-3}, 0));
	// One weapon with valid numbers; the next case differs only in the weapon's number, so that
	// alone causes the refusal.
	EXPECT_FALSE(refuses({1, 11, 11, 2, 4}, 20));
	EXPECT_TRUE(refuses({1, 50, 11, 2, 4}, 20)) << "there is no weapon with this number";
	EXPECT_TRUE(refuses({2000000000}, 0)) << "the packet is too short";
	// The zeros give each entry the same weapon number, so reading must stop at the second entry
	// instead of going on to the announced count.
	EXPECT_TRUE(refuses({2000000000}, 100000)) << "the same weapon is repeated";
}
