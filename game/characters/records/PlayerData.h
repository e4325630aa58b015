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

// What a player's character looks like and what it carries.
class PlayerData : public HumanData
{
public:
	// Of the player at this machine; none while there is none.
	static PlayerData* CurrentClient();

	void HandleCreated() override;
	void HandleDestroyed() override;

	// Makes what is missing; harmless when called again.
	void Initialize();

	MaskDefs::MaskID CurrentMask() const { return m_CurrentMask; }
	void SetCurrentMask(MaskDefs::MaskID inMask) { m_CurrentMask = inMask; }
	HandsDefs::HandsType CurrentClothing() const { return m_CurrentClothing; }
	void SetCurrentClothing(HandsDefs::HandsType inClothing) { m_CurrentClothing = inClothing; }
	LevelLoaderData::Levels CurrentLevel() const { return m_CurrentLevel; }
	void SetCurrentLevel(LevelLoaderData::Levels inLevel) { m_CurrentLevel = inLevel; }
	// Both are none before `Initialize`.
	::CharacterData* CharacterData() const { return m_CharacterData.get(); }
	void SetCharacterData(std::unique_ptr<::CharacterData> inData) { m_CharacterData = std::move(inData); }
	::CharacterInventory* CharacterInventory() const { return m_CharacterInventory.get(); }
	void SetCharacterInventory(std::unique_ptr<::CharacterInventory> inInventory)
	{
		m_CharacterInventory = std::move(inInventory);
	}
	// What he can throw, if anything.
	std::shared_ptr<WeaponItem> Throwable() const;
	// Whether the inventory has been filled.
	bool DataLoaded() const { return m_DataLoaded; }
	void SetDataLoaded(bool inIsLoaded) { m_DataLoaded = inIsLoaded; }

private:
	MaskDefs::MaskID m_CurrentMask = MaskDefs::MaskID::Marlow;
	HandsDefs::HandsType m_CurrentClothing = HandsDefs::HandsType::BareHands;
	LevelLoaderData::Levels m_CurrentLevel{};
	std::unique_ptr<::CharacterData> m_CharacterData;
	std::unique_ptr<::CharacterInventory> m_CharacterInventory;
	bool m_DataLoaded = false;
};

// Fills a player's record from what the server tells of it.
class PlayerData_Wrapper final : public PlayerData
{
public:
	using SkinIDs = std::array<int, 7>; // by the places of the build, like the levels

	// What no honest server sends is left out or brought into its range.
	void CreateInventory(PlayerDefs::PlayerCharacter inCharacter, const std::vector<WeaponDataHolder>& inWeapons,
	                     MaskDefs::MaskID inMask, AbilityType inAbility, const ItemLevels& inItemLevels,
	                     const SkinIDs* inSkinIDs);
};
