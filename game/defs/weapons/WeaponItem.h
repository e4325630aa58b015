#pragma once

#include "engine/core/Event.h"
#include "game/defs/items/Item.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponUpgradeTypes.h"

#include <array>
#include <cstdint>
#include <vector>

class WeaponItemDescription;
class WeaponUpgradeDescription;

// Stats of a weapon, with its upgrades applied.
struct WeaponStatistics
{
	WeaponDefs::WeaponID WeaponID{};
	WeaponDefs::WeaponSlot Category = WeaponDefs::WeaponSlot::None;
	AmmoBaseType AmmoType = AmmoBaseType::None;
	float DamageMin = 0.0f; // at long range, before the level is applied
	float DamageMax = 0.0f; // at close range
	float DamageIncreasePerLevel = 0.0f;
	float FalloffMin = 0.0f;
	float FalloffMax = 0.0f;
	std::int16_t MagazineCapacity = 0;
	std::int16_t MaxAmmo = 0; // in reserve
	float ZoomModifier = 0.0f;
	float WeaponStabilizationModifier = 0.0f;
	float AimStabilizationModifier = 0.0f;
	float AccuracyModifier = 0.0f;
	float RoundsPerMinute = 0.0f; // of thrown weapons: the fuse in seconds
	std::int16_t Pellets = 0;
	float ReloadTime = 0.0f; // seconds; 0 or less: as long as the animation
	float HeadshotMult = 0.0f;
	float Spread = 0.0f;
	float SpreadIncrease = 0.0f;
	float KnockBackChance = 0.0f;
	float StaminaConsumptionMultiplier = 0.0f;
	bool HasSilencer = false;
	bool BodyExploder = false;
	bool PersistentFire = false;
};

// An instance of a weapon that a character owns, with its upgrades and ammo.
class WeaponItem final : public Item, public WeaponStatistics
{
public:
	static constexpr int UPGRADE_SLOTS = static_cast<int>(WeaponUpgradeSlot::MaxValidCount);

	// The next two are raised by each call of a setter, even if the count stays the same.
	engine::Event<int> OnAmmoCountInWeaponChanged;
	engine::Event<int> OnTotalAmmoCountChanged;
	engine::Event<WeaponItem&, int> OnWeaponReloaded; // with the number of rounds loaded
	engine::Event<WeaponItem&> OnWeaponReloadingStarted;

	// Starts with a full magazine and a full reserve.
	WeaponItem(std::shared_ptr<WeaponItemDescription> inDescription, int inLevel, std::string inInstanceId,
	           int inSkinID);

	const std::shared_ptr<WeaponItemDescription>& WeaponDescription() const { return m_WeaponDescription; }
	int Level() const { return m_Level; }
	void SetLevel(int inLevel) { m_Level = inLevel; }
	int SkinID() const { return m_SkinID; }

	// --- Upgrades ---
	// Recomputes the stats from the description and the upgrades. The ammo stays as it is.
	void RecalcData();
	// `inUpgradeGuids` are comma-separated IDs. Each upgrade goes into its own slot.
	void SetUpgrades(const std::string& inUpgradeGuids);
	// Call `RecalcData` afterwards. An empty or unknown ID clears the slot.
	void SetUpgrade(int inSlot, const std::string& inUpgradeGuid);
	void SetUpgrade(const std::string& inUpgradeGuid);
	std::shared_ptr<WeaponUpgradeDescription> GetWeaponUpgrade(int inSlot) const;

	// --- Ammo ---
	int AmmoCount() const { return m_AmmoCount; } // in the magazine
	void SetAmmoCount(int inCount);
	int TotalAmmoCount() const { return m_TotalAmmoCount; } // in reserve
	void SetTotalAmmoCount(int inCount);
	int RoundsLeft() const { return m_AmmoCount + m_TotalAmmoCount; }
	float MagazineRatio() const { return static_cast<float>(m_AmmoCount) / static_cast<float>(MagazineCapacity); }
	bool CanReload(int inMinimalCount) const;
	// Loads at most `inCount` rounds into the magazine; 0: as many as fit.
	void ReloadWeapon(int inCount);
	// Uses one up and takes the next one from the reserve.
	void ConsumeThrowable();
	void RefillAmmo();
	// Adds a fraction of the maximum reserve.
	void FillExtraAmmo(float inMultiplier);
	void FillExtraAmmoAndMagazine(float inMultiplier);
	void ReloadingStarted() { OnWeaponReloadingStarted(*this); }

	void OnSelectedWeapon() {}
	void OnDeselectedWeapon() {}

	DataParsing::DataNode Serialize() const override;
	void Deserialize(const DataParsing::DataNode& inNode) override;
	void Deserialize(const std::string& inInstanceId, const CustomData& inCustomData) override;

	float m_PreferredWeaponDamageMultiplier = 1.0f;

	// --- Not called yet ---
	void SetSkinID(int inSkinID) { m_SkinID = inSkinID; }
	// Returns the parts of the model that show the upgrades.
	std::vector<std::string> GetModelNameList() const;

private:
	void Apply(WeaponUpgradeEffect inEffect, float inValue);

	std::shared_ptr<WeaponItemDescription> m_WeaponDescription;
	std::array<std::shared_ptr<WeaponUpgradeDescription>, UPGRADE_SLOTS> m_Upgrades;
	int m_Level = 0;
	int m_SkinID = 0;
	int m_AmmoCount = 0;
	int m_TotalAmmoCount = 0;
};
