#pragma once

#include "engine/core/Event.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "unused/defs/abilities/AbilityEffectType.h"

#include <array>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Abilities
{
class AbilityManager;
}
namespace DataParsing
{
class DataNode;
}

// Base values of an ability, before level and rarity.
struct AbilityStats
{
	float PowerCost = 0.0f;
	float Cooldown = 0.0f; // seconds
	float Duration = 0.0f; // seconds
	float Damage = 0.0f;
	float Range = 0.0f; // metres
	float Amount = 0.0f;
	float LevelUpgradeMultiplier = 1.05f;
};

// An ability with its upgradable values, and the progress of its owner with it.
class Ability : public AbilityStats
{
public:
	using LocalizedRow = std::pair<std::string, std::string>; // a label and its text

	engine::Event<Ability&> OnAbilityChanged;

	Ability() = default;
	virtual ~Ability() = default;
	Ability(const Ability&) = delete;
	Ability& operator=(const Ability&) = delete;

	static std::unique_ptr<Ability> CreateAbility(::AbilityType inType);
	// Creates an ability from an entry of the ability data. Returns nullptr if the entry has no valid ID or type.
	static std::unique_ptr<Ability> CreateAbility(const DataParsing::DataNode& inNode,
	                                              const Abilities::AbilityManager* inOwner);

	::AbilityType AbilityType() const { return m_AbilityType; }
	::AbilityClass AbilityClass() const { return m_AbilityClass; }
	PlayerDefs::PlayerCharacter AbilityCharacter() const { return m_AbilityCharacter; }
	// nullptr for the backend's records.
	const Abilities::AbilityManager* AbilityOwner() const { return m_AbilityOwner; }
	bool LockedForOtherCharacters() const { return m_LockedForOtherCharacters; }
	bool IsVisibleForCharacter(PlayerDefs::PlayerCharacter inCharacter) const;
	bool NewLineInList() const { return m_NewLineInList; }
	int AbilityIndex() const { return m_AbilityIndex; } // in the owner's order
	void SetAbilityIndex(int inIndex) { m_AbilityIndex = inIndex; }

	// --- Texts ---
	std::string LocalizedName() const;
	std::string LocalizedDescription() const;
	virtual std::array<LocalizedRow, 4> LocalizedData() const;
	virtual std::string LocalizedDuration() const;
	virtual std::string LocalizedCooldown() const;
	virtual std::string LocalizedPowerCost() const;
	virtual std::string LocalizedTarget() const;
	virtual std::string LocalizedRange() const;
	// Empty for a value without a name.
	std::string GetLocalizedValueName(int inIndex) const;
	std::string GetLocalizedValueDescription(int inIndex) const;

	// --- Unlocking and equipping ---
	int UnlockLevel() const { return m_BaseUnlockLevel; }
	void SetUnlockLevel(int inLevel) { m_BaseUnlockLevel = inLevel; }
	int UnlockPrice() const;
	bool CanBeUnlocked() const;
	bool AllwaysUnlocked() const;
	bool Unlocked() const { return AllwaysUnlocked() || m_Unlocked; }
	void SetUnlocked(bool inIsUnlocked);
	void UnlockAbility();
	bool CanBeEquipped() const;
	bool Equipped() const { return m_Equipped; }
	void SetEquipped(bool inIsEquipped);
	// Locks and unequips it, and resets all values to level 0.
	void ResetValues();

	// --- Values with levels ---
	int AbilityValueCount() const { return static_cast<int>(m_Values.size()); }
	// 0 for an index without a value.
	int GetUpgradeLevel(int inIndex) const;
	int GetMaxUpgradeLevel(int inIndex) const;
	void SetUpgradeLevel(int inIndex, int inLevel);
	// Raises the first value below its maximum by one level.
	void DebugUpgrade();
	float GetValue(int inIndex) const;
	AbilityEffectType GetValueType(int inIndex) const;
	// Returns -1 if there is no such value.
	int GetValueIndex(AbilityEffectType inType) const;
	int GetValueIndex(const std::string& inType) const;
	bool FullyUpgraded() const { return m_FullyUpgraded; }
	void CheckFullUpgrade();
	bool FullUpgradeReported() const { return m_FullUpgradeReported; }
	void SetFullUpgradeReported(bool inIsReported) { m_FullUpgradeReported = inIsReported; }

	DataParsing::DataNode SerializeState() const;
	// The state is a child of the node.
	void DeserializeState(const DataParsing::DataNode& inParent);

protected:
	// The last step of making an ability from data.
	virtual void LoadCustomData(const DataParsing::DataNode&) {}

private:
	struct UpgradeValue
	{
		AbilityEffectType Type = AbilityEffectType::Undefined;
		int Level = 0;
		std::vector<float> Figures; // by level, at least one
	};

	void ReadFigures(const DataParsing::DataNode& inNode);
	void AddAbilityValue(const DataParsing::DataNode& inNode);
	// Returns nullptr for an index without a value.
	const UpgradeValue* FindValue(int inIndex) const;

	::AbilityType m_AbilityType = ::AbilityType::Unknown;
	::AbilityClass m_AbilityClass = ::AbilityClass::Special;
	PlayerDefs::PlayerCharacter m_AbilityCharacter = PlayerDefs::PlayerCharacter::Unknown;
	bool m_LockedForOtherCharacters = false;
	const Abilities::AbilityManager* m_AbilityOwner = nullptr; // owns this ability
	std::vector<std::string> m_UpgradeName;
	std::string m_Target;
	int m_AbilityIndex = 0;
	int m_BaseUnlockLevel = 0;
	bool m_NewLineInList = false;
	std::vector<UpgradeValue> m_Values;

	bool m_Unlocked = false;
	bool m_Equipped = false;
	bool m_FullyUpgraded = false;
	bool m_FullUpgradeReported = false;
};
