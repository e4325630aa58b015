/*
 * Holds one table with the text key, sex, weapon and mask of each playable character, and answers
 * lookups from it. The getters go through FindRow and turn its nullptr into their own fallback, so
 * characters outside the table need no special case in callers. The selection lists are separate
 * from the table: one full list is built on first use, and the lists of the two sides are cut from
 * it by position.
 */
#include "game/defs/characters/PlayerDefs.h"

#include "engine/core/EnumNames.h"
#include "game/core/text/TextBase.h"
#include "game/defs/weapons/WeaponID.h"

#include <algorithm>
#include <iterator>

namespace PlayerDefs
{

namespace
{

using MaskDefs::MaskID;
using WeaponDefs::WeaponID;

struct CharacterRow
{
	PlayerCharacter Character;
	const char* NameKey;
	bool IsMale;
	WeaponID Weapon;
	MaskID Mask;
};

// Rows are found by their Character, so their order is free. The number in a text key needn't
// follow the order of the list: NoraVance has Cop2 and OwenTrask has Cop1.
constexpr CharacterRow CATALOGUE[] = {
    {PlayerCharacter::Marlow, "Item_Name_Heister1", true, WeaponID::Drummond60, MaskID::Marlow},
    {PlayerCharacter::Rigby, "Item_Name_Heister2", true, WeaponID::AK74, MaskID::Rigby},
    {PlayerCharacter::Kessel, "Item_Name_Heister3", true, WeaponID::SPAS12, MaskID::Kessel},
    {PlayerCharacter::Penrose, "Item_Name_Heister4", true, WeaponID::AK5, MaskID::Penrose},
    {PlayerCharacter::NoraVance, "Item_Name_Cop2", false, WeaponID::Drummond60, MaskID::SwatGraveBreaker},
    {PlayerCharacter::OwenTrask, "Item_Name_Cop1", true, WeaponID::M16, MaskID::SwatCrime},
    {PlayerCharacter::LuciaMarr, "Item_Name_Cop3", false, WeaponID::G36, MaskID::SwatCalaveritas},
    {PlayerCharacter::VictorHale, "Item_Name_Cop4", true, WeaponID::SPAS12, MaskID::SwatOrder},
};

// Returns nullptr for characters that players can't choose.
const CharacterRow* FindRow(PlayerCharacter inCharacter)
{
	const auto* const found = std::find_if(std::begin(CATALOGUE), std::end(CATALOGUE),
	                                       [=](const CharacterRow& inRow) { return inRow.Character == inCharacter; });
	return found != std::end(CATALOGUE) ? found : nullptr;
}

} // namespace

const std::vector<std::string>& BotNameList()
{
	static const std::vector<std::string> list = {"Bot 1", "Bot 2", "Bot 3", "Bot 4",
	                                              "Bot 5", "Bot 6", "Bot 7", "Bot 8"};
	return list;
}

const std::vector<PlayerCharacter>& CharacterList()
{
	// The four heisters must stay in front, because the lists of both sides are split at index 4.
	// A character added here also needs a row in CATALOGUE, or its getters return their fallbacks.
	static const std::vector<PlayerCharacter> list = {PlayerCharacter::Marlow,    PlayerCharacter::Rigby,
	                                                  PlayerCharacter::Penrose,   PlayerCharacter::Kessel,
	                                                  PlayerCharacter::NoraVance, PlayerCharacter::OwenTrask,
	                                                  PlayerCharacter::LuciaMarr, PlayerCharacter::VictorHale};
	return list;
}

const std::vector<PlayerCharacter>& CharacterListHeisters()
{
	// Takes indices 0 to 3, Marlow to Kessel. Calling CharacterList() here builds the full list
	// first if nobody has asked for it yet.
	static const std::vector<PlayerCharacter> list(CharacterList().begin(), CharacterList().begin() + 4);
	return list;
}

const std::vector<PlayerCharacter>& CharacterListCops()
{
	static const std::vector<PlayerCharacter> list(CharacterList().begin() + 4, CharacterList().end());
	return list;
}

std::string GetName(PlayerCharacter inCharacter)
{
	const CharacterRow* row = FindRow(inCharacter);
	const std::optional<std::string> text =
	    row != nullptr ? TextLocalization::TextBase::GetRaw(row->NameKey) : std::nullopt;
	// Covers both a character without a row and a row whose key has no text.
	return text.value_or(std::string(engine::EnumName(inCharacter)));
}

bool GetIsMaleForCharacter(PlayerCharacter inCharacter)
{
	const CharacterRow* row = FindRow(inCharacter);
	return row != nullptr && row->IsMale;
}

WeaponID GetWeaponForCharacter(PlayerCharacter inCharacter)
{
	const CharacterRow* row = FindRow(inCharacter);
	return row != nullptr ? row->Weapon : WeaponID::Error;
}

MaskID GetMaskForCharacter(PlayerCharacter inCharacter)
{
	const CharacterRow* row = FindRow(inCharacter);
	return row != nullptr ? row->Mask : MaskID::Error;
}

} // namespace PlayerDefs
