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

// The figures that a weapon fights with: those of its kind after the upgrades.
struct WeaponStatistics
{
	WeaponDefs::WeaponID WeaponID = WeaponDefs::WeaponID::Error;
	WeaponDefs::WeaponSlot Category = WeaponDefs::WeaponSlot::None;
	AmmoBaseType AmmoType = AmmoBaseType::None;
	float DamageMin = 0.0f; // far away, before the level counts
	float DamageMax = 0.0f; // close by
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

// A weapon that a character owns, with its upgrades and its rounds.
class WeaponItem final : public Item, public WeaponStatistics
{
public:
	static constexpr int UPGRADE_SLOTS = static_cast<int>(WeaponUpgradeSlot::MaxValidCount);

	// The two counts are told by every setting, changed or not.
	engine::Event<int> OnAmmoCountInWeaponChanged;
	engine::Event<int> OnTotalAmmoCountChanged;
	engine::Event<WeaponItem&, int> OnWeaponReloaded; // with the rounds that moved
	engine::Event<WeaponItem&> OnWeaponReloadingStarted;

	// Comes with its magazine and its reserve full.
	WeaponItem(std::shared_ptr<WeaponItemDescription> inDescription, int inLevel, std::string inInstanceId,
	           int inSkinID);

	const std::shared_ptr<WeaponItemDescription>& WeaponDescription() const { return m_WeaponDescription; }
	int Level() const { return m_Level; }
	void SetLevel(int inLevel) { m_Level = inLevel; }
	int SkinID() const { return m_SkinID; }
	void SetSkinID(int inSkinID) { m_SkinID = inSkinID; }

	// --- Upgrades ---
	// Takes the figures anew from the description and the upgrades. The rounds stay as they are.
	void RecalcData();
	// Ids with commas between them; each goes where it belongs.
	void SetUpgrades(const std::string& inUpgradeGuids);
	// `RecalcData` is the caller's. An empty or unknown id empties the place.
	void SetUpgrade(int inSlot, const std::string& inUpgradeGuid);
	void SetUpgrade(const std::string& inUpgradeGuid);
	std::shared_ptr<WeaponUpgradeDescription> GetWeaponUpgrade(int inSlot) const;
	// The parts of the model that the upgrades show.
	std::vector<std::string> GetModelNameList() const;

	// --- Rounds ---
	int AmmoCount() const { return m_AmmoCount; } // in the magazine
	void SetAmmoCount(int inCount);
	int TotalAmmoCount() const { return m_TotalAmmoCount; } // in reserve
	void SetTotalAmmoCount(int inCount);
	int RoundsLeft() const { return m_AmmoCount + m_TotalAmmoCount; }
	float MagazineRatio() const { return static_cast<float>(m_AmmoCount) / static_cast<float>(MagazineCapacity); }
	bool CanReload(int inMinimalCount) const;
	// Moves at most so many rounds into the magazine; 0: as many as fit.
	void ReloadWeapon(int inCount);
	// One leaves the hand, and the next comes from the reserve.
	void ConsumeThrowable();
	void RefillAmmo();
	// Adds a share of the whole reserve.
	void FillExtraAmmo(float inMultiplier);
	void FillExtraAmmoAndMagazine(float inMultiplier);
	void ReloadingStarted() { OnWeaponReloadingStarted(*this); }

	void OnSelectedWeapon() {}
	void OnDeselectedWeapon() {}

	DataParsing::DataNode Serialize() const override;
	void Deserialize(const DataParsing::DataNode& inNode) override;
	void Deserialize(const std::string& inInstanceId, const CustomData& inCustomData) override;

	float m_PreferredWeaponDamageMultiplier = 1.0f;

private:
	void Apply(WeaponUpgradeEffect inEffect, float inValue);

	std::shared_ptr<WeaponItemDescription> m_WeaponDescription;
	std::array<std::shared_ptr<WeaponUpgradeDescription>, UPGRADE_SLOTS> m_Upgrades;
	int m_Level = 0;
	int m_SkinID = 0;
	int m_AmmoCount = 0;
	int m_TotalAmmoCount = 0;
};
