/*
 * Carries weapon data between peers as one token: Write puts it into a packet, and Read fills a
 * token from one. Both must treat the same fields in the same order, since a bit stream carries no
 * names.
 */
#pragma once

#include "engine/net/ProtocolToken.h"
#include "game/defs/items/ItemFactory.h"

// Sends the stats of weapons to another peer, without texts, spread and upgrades.
class WeaponDescriptionsToken final : public engine::ProtocolToken
{
public:
	using WeaponDescriptions = std::shared_ptr<ItemFactory::Weapons::WeaponDescriptions>;
	using UpgradeDescriptions = std::shared_ptr<ItemFactory::Weapons::UpgradeDescriptions>;

	WeaponDescriptionsToken();
	// Shares the maps with the caller.
	WeaponDescriptionsToken(WeaponDescriptions inWeapons, UpgradeDescriptions inUpgrades);

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	const WeaponDescriptions& WeaponItemDescriptions() const { return m_WeaponItemDescriptions; }
	// Takes a share of the caller's map, so later changes to it show up here too. Pass a non-null
	// pointer to keep the member's promise.
	void SetWeaponItemDescriptions(WeaponDescriptions inWeapons) { m_WeaponItemDescriptions = std::move(inWeapons); }
	const UpgradeDescriptions& WeaponUpgradeDescriptions() const { return m_WeaponUpgradeDescriptions; }
	void SetWeaponUpgradeDescriptions(UpgradeDescriptions inUpgrades)
	{
		m_WeaponUpgradeDescriptions = std::move(inUpgrades);
	}

private:
	WeaponDescriptions m_WeaponItemDescriptions; // never nullptr
	// Has no such promise, so test it before use.
	UpgradeDescriptions m_WeaponUpgradeDescriptions;
};
