#pragma once

#include "game/characters/records/HumanData.h"
#include "game/defs/characters/CharacterData.h"
#include "game/defs/characters/HandsDefs.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/items/CharacterInventory.h"

#include <array>
#include <memory>

struct WeaponDataHolder;

namespace LevelLoaderData
{
enum class Levels : int;
}

// Appearance and inventory of a player's character.
class PlayerData : public HumanData
{
public:
	// The local player, or nullptr.
	static PlayerData* CurrentClient();

	void HandleCreated() override;
	void HandleDestroyed() override;

	// Creates what is missing. Can be called repeatedly.
	void Initialize();

	MaskDefs::MaskID CurrentMask() const { return m_CurrentMask; }
	void SetCurrentMask(MaskDefs::MaskID inMask) { m_CurrentMask = inMask; }
	HandsDefs::HandsType CurrentClothing() const { return m_CurrentClothing; }
	// Both are nullptr before `Initialize`.
	::CharacterData* CharacterData() const { return m_CharacterData.get(); }
	::CharacterInventory* CharacterInventory() const { return m_CharacterInventory.get(); }
	// Returns nullptr if the player doesn't have it.
	std::shared_ptr<WeaponItem> FindWeapon(WeaponDefs::WeaponID inWeapon) const;
	// The throwable weapon, or nullptr.
	std::shared_ptr<WeaponItem> Throwable() const;
	// Whether the inventory has been filled.
	bool DataLoaded() const { return m_DataLoaded; }
	void SetDataLoaded(bool inIsLoaded) { m_DataLoaded = inIsLoaded; }

	// --- Not called yet ---
	void SetCurrentClothing(HandsDefs::HandsType inClothing) { m_CurrentClothing = inClothing; }
	LevelLoaderData::Levels CurrentLevel() const { return m_CurrentLevel; }
	void SetCurrentLevel(LevelLoaderData::Levels inLevel) { m_CurrentLevel = inLevel; }
	void SetCharacterData(std::unique_ptr<::CharacterData> inData) { m_CharacterData = std::move(inData); }
	void SetCharacterInventory(std::unique_ptr<::CharacterInventory> inInventory)
	{
		m_CharacterInventory = std::move(inInventory);
	}

private:
	MaskDefs::MaskID m_CurrentMask = MaskDefs::MaskID::Marlow;
	HandsDefs::HandsType m_CurrentClothing = HandsDefs::HandsType::BareHands;
	LevelLoaderData::Levels m_CurrentLevel{};
	std::unique_ptr<::CharacterData> m_CharacterData;
	std::unique_ptr<::CharacterInventory> m_CharacterInventory;
	bool m_DataLoaded = false;
};

// Fills a player's data with values received from the server.
class PlayerData_Wrapper final : public PlayerData
{
public:
	using SkinIDs = std::array<int, 7>; // indexed like the levels

	// Sanitizes its input: invalid IDs are left out, and levels are clamped.
	void CreateInventory(PlayerDefs::PlayerCharacter inCharacter, const std::vector<WeaponDataHolder>& inWeapons,
	                     MaskDefs::MaskID inMask, AbilityType inAbility, const ItemLevels& inItemLevels,
	                     const SkinIDs* inSkinIDs);
};
