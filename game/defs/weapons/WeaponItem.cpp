#include "game/defs/weapons/WeaponItem.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/core/data/DataNode.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/defs/weapons/WeaponUpgradeDescription.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

using DataParsing::DataNode;

namespace
{

// Upgrade lists may come from other peers, and each unknown upgrade is logged.
constexpr int MAX_LISTED_UPGRADES = 36;

bool IsUpgradeSlot(int inSlot)
{
	return inSlot >= 0 && inSlot < WeaponItem::UPGRADE_SLOTS;
}

// Key of a slot in saved weapons.
std::string SlotName(int inSlot)
{
	return std::string(engine::EnumName(static_cast<WeaponUpgradeSlot>(inSlot)));
}

// Rounds towards zero. Handles NaN and huge values, because the values come from data.
int Truncate(float inValue)
{
	constexpr float LIMIT = 1000000.0f;
	return inValue == inValue ? static_cast<int>(std::clamp(inValue, -LIMIT, LIMIT)) : 0;
}

} // namespace

WeaponItem::WeaponItem(std::shared_ptr<WeaponItemDescription> inDescription, int inLevel, std::string inInstanceId,
                       int inSkinID)
    : Item(inDescription, std::move(inInstanceId)), m_WeaponDescription(std::move(inDescription)), m_Level(inLevel),
      m_SkinID(inSkinID)
{
	RecalcData();
	RefillAmmo();
}

void WeaponItem::RecalcData()
{
	if (m_WeaponDescription == nullptr)
	{
		throw std::logic_error("WeaponItem has no description");
	}
	const WeaponItemDescription& description = *m_WeaponDescription;
	static_cast<WeaponStatistics&>(*this) = {
	    .WeaponID = description.m_ID,
	    .Category = description.m_Category,
	    .AmmoType = description.m_AmmoType,
	    .DamageMin = description.m_DamageMin,
	    .DamageMax = description.m_DamageMax,
	    .DamageIncreasePerLevel = description.m_DamageIncreasePerLevel,
	    .FalloffMin = description.m_FalloffMin,
	    .FalloffMax = description.m_FalloffMax,
	    .MagazineCapacity = description.m_MagazineCapacity,
	    .MaxAmmo = description.m_MaxAmmoCapacity,
	    .ZoomModifier = description.m_ZoomModifier,
	    .WeaponStabilizationModifier = description.m_WeaponStabilizer,
	    .AimStabilizationModifier = description.m_AimStabilizer,
	    .AccuracyModifier = description.m_AccuracyMultiplier,
	    .RoundsPerMinute = static_cast<float>(description.m_RPM),
	    .Pellets = description.m_Pellets,
	    .ReloadTime = description.m_ReloadTime,
	    .HeadshotMult = description.m_HeadshotMult,
	    .Spread = description.m_Spread,
	    .SpreadIncrease = description.m_SpreadIncrease,
	    .KnockBackChance = description.m_Knockback,
	    .StaminaConsumptionMultiplier = description.m_StaminaMod,
	};
	for (const std::shared_ptr<WeaponUpgradeDescription>& upgrade : m_Upgrades)
	{
		if (upgrade != nullptr)
		{
			for (const auto& [effect, value] : upgrade->m_UpgradeValues)
			{
				Apply(effect, value);
			}
		}
	}
}

void WeaponItem::Apply(WeaponUpgradeEffect inEffect, float inValue)
{
	switch (inEffect)
	{
	case WeaponUpgradeEffect::None:
		return;
	case WeaponUpgradeEffect::Accuracy:
		AccuracyModifier *= inValue;
		return;
	case WeaponUpgradeEffect::Damage:
		DamageMin *= inValue;
		DamageMax *= inValue;
		return;
	case WeaponUpgradeEffect::Magazine:
		MagazineCapacity = static_cast<std::int16_t>(MagazineCapacity + Truncate(inValue));
		return;
	case WeaponUpgradeEffect::RateOfFire:
	case WeaponUpgradeEffect::ReloadSpeed: // raises the fire rate, not the reload speed
		RoundsPerMinute *= inValue;
		return;
	case WeaponUpgradeEffect::Silencer:
		HasSilencer = true;
		return;
	}
	throw std::out_of_range("Unknown weapon upgrade effect " + std::to_string(static_cast<int>(inEffect)));
}

void WeaponItem::SetUpgrades(const std::string& inUpgradeGuids)
{
	if (inUpgradeGuids.empty())
	{
		return;
	}
	std::istringstream guids(inUpgradeGuids);
	std::string guid;
	for (int left = MAX_LISTED_UPGRADES; left > 0 && std::getline(guids, guid, ','); --left)
	{
		SetUpgrade(guid);
	}
	RecalcData();
}

void WeaponItem::SetUpgrade(int inSlot, const std::string& inUpgradeGuid)
{
	if (!IsUpgradeSlot(inSlot))
	{
		engine::Log::Error("Wrong weapon upgrade index!");
		return;
	}
	m_Upgrades[static_cast<std::size_t>(inSlot)] =
	    inUpgradeGuid.empty() ? nullptr : ItemFactory::Weapons::GetWeaponUpgradeDescription(inUpgradeGuid);
}

void WeaponItem::SetUpgrade(const std::string& inUpgradeGuid)
{
	const std::shared_ptr<WeaponUpgradeDescription> upgrade =
	    ItemFactory::Weapons::GetWeaponUpgradeDescription(inUpgradeGuid);
	if (upgrade == nullptr)
	{
		return;
	}
	const int slot = static_cast<int>(upgrade->m_Slot);
	if (!IsUpgradeSlot(slot))
	{
		engine::Log::Warning("Weapon upgrade " + inUpgradeGuid + " has an invalid slot: " + std::to_string(slot));
		return;
	}
	m_Upgrades[static_cast<std::size_t>(slot)] = upgrade;
}

std::shared_ptr<WeaponUpgradeDescription> WeaponItem::GetWeaponUpgrade(int inSlot) const
{
	if (!IsUpgradeSlot(inSlot))
	{
		engine::Log::Error("Wrong weapon upgrade index!");
		return nullptr;
	}
	return m_Upgrades[static_cast<std::size_t>(inSlot)];
}

std::vector<std::string> WeaponItem::GetModelNameList() const
{
	std::vector<std::string> names;
	for (const std::shared_ptr<WeaponUpgradeDescription>& upgrade : m_Upgrades)
	{
		if (upgrade != nullptr)
		{
			names.push_back(m_WeaponDescription->GetUpgradeName(upgrade->Guid(), upgrade->m_ModelName));
		}
	}
	std::erase(names, "");
	return names;
}

void WeaponItem::SetAmmoCount(int inCount)
{
	m_AmmoCount = inCount;
	OnAmmoCountInWeaponChanged(m_AmmoCount);
}

void WeaponItem::SetTotalAmmoCount(int inCount)
{
	m_TotalAmmoCount = std::clamp(inCount, 0, std::max<int>(MaxAmmo, 0));
	OnTotalAmmoCountChanged(m_TotalAmmoCount);
}

bool WeaponItem::CanReload(int inMinimalCount) const
{
	return m_AmmoCount < MagazineCapacity && m_TotalAmmoCount >= inMinimalCount;
}

void WeaponItem::ReloadWeapon(int inCount)
{
	if (m_AmmoCount >= MagazineCapacity || m_TotalAmmoCount == 0)
	{
		return;
	}
	const int limit = inCount >= 1 ? std::min<int>(inCount, MaxAmmo) : MaxAmmo;
	const int moved = std::min({MagazineCapacity - m_AmmoCount, limit, m_TotalAmmoCount});
	// The secondary weapon has an unlimited reserve.
	if (moved >= 1 && WeaponDefs::GetWeaponSlot(WeaponID) != WeaponDefs::WeaponSlot::Small)
	{
		SetTotalAmmoCount(m_TotalAmmoCount - moved);
	}
	SetAmmoCount(m_AmmoCount + moved);
	OnWeaponReloaded(*this, moved);
}

void WeaponItem::ConsumeThrowable()
{
	SetAmmoCount(std::max(0, m_AmmoCount - 1));
	ReloadWeapon(1);
}

void WeaponItem::RefillAmmo()
{
	SetAmmoCount(MagazineCapacity);
	SetTotalAmmoCount(MaxAmmo);
}

void WeaponItem::FillExtraAmmo(float inMultiplier)
{
	// A fifth of 90 may be slightly less than 18 as a float, which must not cost a round.
	constexpr float ROUNDING = 1e-3f;
	SetTotalAmmoCount(m_TotalAmmoCount + Truncate(static_cast<float>(MaxAmmo) * inMultiplier + ROUNDING));
}

void WeaponItem::FillExtraAmmoAndMagazine(float inMultiplier)
{
	SetAmmoCount(MagazineCapacity);
	FillExtraAmmo(inMultiplier);
}

DataNode WeaponItem::Serialize() const
{
	DataNode node = Item::Serialize();
	node.AddInt("Level", m_Level);
	for (int slot = 0; slot < UPGRADE_SLOTS; ++slot)
	{
		if (const std::shared_ptr<WeaponUpgradeDescription> upgrade = GetWeaponUpgrade(slot))
		{
			node.AddString(SlotName(slot), upgrade->Guid());
		}
	}
	return node;
}

void WeaponItem::Deserialize(const DataNode& inNode)
{
	Item::Deserialize(inNode);
	m_Level = inNode.FindIntValue("Level", 1);
	for (int slot = 0; slot < UPGRADE_SLOTS; ++slot)
	{
		SetUpgrade(slot, inNode.FindValue(SlotName(slot)).value_or(""));
	}
	RecalcData();
}

void WeaponItem::Deserialize(const std::string& inInstanceId, const CustomData& inCustomData)
{
	Item::Deserialize(inInstanceId, inCustomData);
	for (int slot = 0; slot < UPGRADE_SLOTS; ++slot)
	{
		const auto found = inCustomData.find(SlotName(slot));
		SetUpgrade(slot, found != inCustomData.end() ? found->second : "");
	}
	RecalcData();
}
