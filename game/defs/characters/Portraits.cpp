/*
 * Picks the number of a player icon from a character and the mask it wears. GetPortrait walks an
 * ordered table in which a row can leave the character or the mask open, and takes the first row
 * that fits. Rows for masks come before rows for bare faces, and a default covers the rest.
 */
#include "game/defs/characters/Portraits.h"

#include <algorithm>
#include <iterator>

namespace
{

using MaskDefs::MaskID;
using PlayerDefs::PlayerCharacter;

struct Portrait
{
	int Number;
	PlayerCharacter Character; // `Unknown`: any, because the mask hides the face
	MaskID Mask;               // `None`: any, the icon shows the face
};

// The first match counts.
constexpr Portrait PORTRAITS[] = {
    {25, PlayerCharacter::Unknown, MaskID::Marlow},
    {3, PlayerCharacter::Unknown, MaskID::Rigby},
    {5, PlayerCharacter::Unknown, MaskID::Penrose},
    {6, PlayerCharacter::Unknown, MaskID::Kessel},
    {7, PlayerCharacter::Unknown, MaskID::Linnet},
    {8, PlayerCharacter::Unknown, MaskID::Tovar},
    {1, PlayerCharacter::Unknown, MaskID::SwatGraveBreaker},
    {19, PlayerCharacter::Unknown, MaskID::SwatCalaveritas},
    {4, PlayerCharacter::Unknown, MaskID::SwatVantorAET},
    {21, PlayerCharacter::Unknown, MaskID::SwatVantorSecurity},
    {22, PlayerCharacter::Unknown, MaskID::SwatNightBeast},
    {2, PlayerCharacter::OwenTrask, MaskID::SwatOrder},
    {18, PlayerCharacter::OwenTrask, MaskID::SwatCrime},
    {20, PlayerCharacter::VictorHale, MaskID::SwatSamurai},
    {9, PlayerCharacter::Marlow, MaskID::None},
    {10, PlayerCharacter::Rigby, MaskID::None},
    {11, PlayerCharacter::Kessel, MaskID::None},
    {12, PlayerCharacter::Penrose, MaskID::None},
    {13, PlayerCharacter::NoraVance, MaskID::None},
    {14, PlayerCharacter::OwenTrask, MaskID::None},
    {15, PlayerCharacter::LuciaMarr, MaskID::None},
    {16, PlayerCharacter::VictorHale, MaskID::None},
    {23, PlayerCharacter::Bulldozer, MaskID::None},
    {24, PlayerCharacter::Gravebreaker, MaskID::None},
};
// Used when neither the mask nor the character has a row.
constexpr int DEFAULT_ICON = 17;

} // namespace

int PlayerDefs::GetPortrait(PlayerCharacter inCharacter, MaskID inMask)
{
	// Rows that leave the mask open must stay last: placed first, Marlow's face (9) would hide his
	// mask (25). OwenTrask with SwatOrder gets 2, while VictorHale with SwatOrder matches no mask
	// row and falls through to his face, 16.
	const auto* const found = std::find_if(std::begin(PORTRAITS), std::end(PORTRAITS), [=](const Portrait& inPortrait) {
		return (inPortrait.Mask == inMask || inPortrait.Mask == MaskID::None) &&
		       (inPortrait.Character == inCharacter || inPortrait.Character == PlayerCharacter::Unknown);
	});
	return found != std::end(PORTRAITS) ? found->Number : DEFAULT_ICON;
}
