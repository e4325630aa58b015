#pragma once

#include "engine/core/Event.h"
#include "game/defs/abilities/AbilityType.h"
#include "unused/defs/abilities/AbilityEffectType.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class Ability;
class AbilityEffect;

namespace DataParsing
{
class DataNode;
}

namespace Abilities
{

// The progress of one character: its level, the points that levels bring, and the abilities that it unlocks, upgrades
// and equips with them. The game doesn't create it yet: the component with the same name that player characters use is
// in game/abilities/runtime.
class AbilityManager
{
public:
	static constexpr int SkillPointsPerLevel = 2;
	static constexpr int UnlockPointsPerLevel = 1;
	static constexpr int PlayerLevelCap = 20;
	static constexpr float ExperienceExpMul = 1.85f;
	static constexpr float ExperienceBase = 2.0f;
	static constexpr float ExperienceCompensation = 90.0f;
	static constexpr float AbilityRelativeCostIncreasePerLevel = 0.005f;
	static constexpr int MaxEquippedAbilities = 2;
	static constexpr const char* SaveNodeName = "CharacterAbilities";

	using AbilityCallback = engine::Event<AbilityManager&>;
	AbilityCallback OnLevelChange;
	AbilityCallback OnUpgradePointsChange;
	AbilityCallback OnUnlockPointsChange;
	AbilityCallback OnPointsChange; // of either kind
	AbilityCallback OnExpChange;

	AbilityManager();
	~AbilityManager();
	AbilityManager(const AbilityManager&) = delete;
	AbilityManager& operator=(const AbilityManager&) = delete;

	// --- Level and points ---
	int Level() const { return m_Level; }
	void SetLevel(int inLevel);
	int Experience() const { return m_Experience; }
	// Raises the level if there is enough experience.
	void SetExperience(int inExperience);
	int ExperienceForNextLevel() const;
	void AddExperience(int inAmount);
	void ExperienceCheck() { SetExperience(m_Experience); }
	void IncreaseLevel();
	void ForceLevelUp();
	void ForceLevelUp(int inTargetLevel);
	int UnlockPoints() const { return m_UnlockPoints; }
	void SetUnlockPoints(int inPoints);
	int UpgradePoints() const { return m_UpgradePoints; }
	void SetUpgradePoints(int inPoints);
	// The last level-up that has been shown to the player.
	int LastProcessedLevel() const { return m_LastProcessedLevel; }
	void SetLastProcessedLevel(int inLevel) { m_LastProcessedLevel = inLevel; }
	void ApplyLevelUp() { m_LastProcessedLevel = m_Level; }

	// --- Abilities ---
	const std::vector<std::unique_ptr<Ability>>& AllAbilities() const { return m_Abilities; }
	// Returns nullptr and logs an error if the data lack the ability.
	Ability* GetAbility(AbilityType inType) const;
	int GetAbilityUnlockedCount() const;
	int GetAbilityUpgradedCount() const;
	bool HasAbility(AbilityType inType, bool inCheckEquipped) const;
	bool HasAbility(AbilityEffectType inType) const;

	Ability* EquippedAbility1() const { return EquippedAbility(0); }
	Ability* EquippedAbility2() const { return EquippedAbility(1); }
	// -1 when it is not equipped.
	int EquippedAbilityIndex(AbilityType inType) const;
	// A negative slot appends the ability, and unequips the oldest one if there are too many.
	void EquipAbility(AbilityType inType, int inSlotIndex);
	void UnequipAbility(AbilityType inType);
	void ResetEqipped();

	// Reskilling refunds the points of all abilities.
	bool CanReskill() const;
	int GetReskillPrice() const { return 0; }
	int GetReskillPriceInCredits() const { return 0; }
	void Reskill();
	void ResetAbilities();

	void AddPermanentAbility(const AbilityEffect& inEffect);
	// Returns the sum of the permanent bonus and the ability's value, even if the ability is locked.
	float GetAbilityValue(AbilityEffectType inType) const;

	DataParsing::DataNode Serialize() const;
	void Deserialize(const DataParsing::DataNode& inRoot);

private:
	// The ability that provides an effect, and the index of its value.
	struct AbilityValuePointer
	{
		Ability* m_Ability;
		int m_AbilityIndex;
	};

	void Initialize();
	void InitializeAbilityValues();
	void Raise(const AbilityCallback& inEvent, const char* inErrorText);
	Ability* FindAbility(AbilityType inType) const;
	Ability* EquippedAbility(std::size_t inIndex) const;
	void DeserializeEquipped(const DataParsing::DataNode& inRoot);
	void DeserializePermanent(const DataParsing::DataNode& inRoot);

	std::vector<std::unique_ptr<Ability>> m_Abilities; // in the order of the data
	std::map<AbilityEffectType, AbilityValuePointer> m_AbilityValues;
	std::map<AbilityEffectType, float> m_PermanentAbilityBonuses;
	std::vector<Ability*> m_EquippedAbilities; // by slot; nullptr if empty
	int m_Level = 1;
	int m_Experience = 0;
	int m_UnlockPoints = 0;
	int m_UpgradePoints = 0;
	int m_ReskillCount = 0;
	int m_LastProcessedLevel = 0;
};

} // namespace Abilities
