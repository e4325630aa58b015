#pragma once

#include "engine/net/ProtocolToken.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponDataHolder.h"

#include <string>
#include <vector>

// Spawn data for the entity of a player or a bot: everything that a peer needs to build the character.
struct PlayerToken final : engine::ProtocolToken
{
	PlayerToken() = default;
	PlayerToken(PlayerDefs::PlayerCharacter inCharacter, MultiplayerDefs::Team inTeam,
	            std::vector<WeaponDataHolder> inWeaponData, ArmorDefs::ArmorID inArmor, MaskDefs::MaskID inMaskID,
	            AbilityType inAbility, std::string inPlayerName, int inPlayerIconID,
	            const ClassBuild::Slots& inItemLevels, const ClassBuild::Slots& inSkinIDs);

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	PlayerDefs::PlayerCharacter PlayerCharacter{};
	MultiplayerDefs::Team Team{};
	std::vector<WeaponDataHolder> WeaponData; // at most 255
	std::string PlayerName;
	int PlayerIconID = 0;
	ArmorDefs::ArmorID Armor{};
	MaskDefs::MaskID MaskID{};
	AbilityType Ability{};
	ClassBuild::Slots ItemLevels{};
	ClassBuild::Slots SkinIDs{};
};
