#pragma once

#include "engine/core/Component.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <array>

// Character, ability and item levels of a human.
class HumanData : public engine::Component
{
public:
	// One for each item of the build: character, mask, throwable, armour, primary, secondary, ability.
	using ItemLevels = std::array<int, 7>;

	PlayerDefs::PlayerCharacter CurrentCharacter() const { return m_CurrentCharacter; }
	void SetCurrentCharacter(PlayerDefs::PlayerCharacter inCharacter) { m_CurrentCharacter = inCharacter; }
	const ItemLevels& InventoryItemLevels() const { return m_InventoryItemLevels; }
	void SetInventoryItemLevels(const ItemLevels& inLevels) { m_InventoryItemLevels = inLevels; }
	int CurrentCharacterLevel() const { return m_InventoryItemLevels[0]; }
	AbilityType Ability() const { return m_Ability; }
	void SetAbility(AbilityType inAbility) { m_Ability = inAbility; }
	// Damage multiplier for easy casual matches.
	float EasyCasualDamageMultiplier() const { return m_EasyCasualDamageMultiplier; }
	void SetEasyCasualDamageMultiplier(float inMultiplier) { m_EasyCasualDamageMultiplier = inMultiplier; }

private:
	PlayerDefs::PlayerCharacter m_CurrentCharacter = PlayerDefs::PlayerCharacter::Unknown;
	ItemLevels m_InventoryItemLevels{};
	float m_EasyCasualDamageMultiplier = 1.0f;
	AbilityType m_Ability = AbilityType::Unknown;
};
