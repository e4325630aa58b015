#include "game/defs/match/MultiplayerDefs.h"

#include "engine/core/Random.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/match/GameMode.h"

#include <algorithm>

using PlayerDefs::PlayerCharacter;

namespace MultiplayerDefs
{

namespace
{

struct CharacterSide
{
	PlayerCharacter Character;
	MultiplayerDefs::Side Side;
};

// `GetCharacterFromSide` hands them out in this order.
constexpr CharacterSide CHARACTER_SIDES[] = {
    {PlayerCharacter::NoraVance, Side::SideBlue}, {PlayerCharacter::OwenTrask, Side::SideBlue},
    {PlayerCharacter::LuciaMarr, Side::SideBlue}, {PlayerCharacter::VictorHale, Side::SideBlue},
    {PlayerCharacter::Marlow, Side::SideRed},     {PlayerCharacter::Rigby, Side::SideRed},
    {PlayerCharacter::Penrose, Side::SideRed},    {PlayerCharacter::Kessel, Side::SideRed},
};

} // namespace

Side GetSideFromCharacter(PlayerCharacter inCharacter)
{
	for (const CharacterSide& entry : CHARACTER_SIDES)
	{
		if (entry.Character == inCharacter)
		{
			return entry.Side;
		}
	}
	return Side::NoSide;
}

Side GetOppositeSide(Side inSide)
{
	switch (inSide)
	{
	case Side::SideBlue:
		return Side::SideRed;
	case Side::SideRed:
		return Side::SideBlue;
	default:
		return Side::NoSide;
	}
}

Team GetOppositeTeam(Team inTeam)
{
	switch (inTeam)
	{
	case Team::Team1:
		return Team::Team2;
	case Team::Team2:
		return Team::Team1;
	default:
		return Team::NoTeam;
	}
}

Side GetSide(Team inTeam)
{
	const Side first = inTeam == Team::Team1 ? Side::SideBlue : inTeam == Team::Team2 ? Side::SideRed : Side::NoSide;
	return GameDefs::GameMode::IsSidesSwitched() ? GetOppositeSide(first) : first;
}

Team GetTeam(Side inSide)
{
	for (const Team team : {Team::Team1, Team::Team2})
	{
		if (inSide != Side::NoSide && GetSide(team) == inSide)
		{
			return team;
		}
	}
	return Team::NoTeam;
}

std::string_view GetFaction(Side inSide)
{
	switch (inSide)
	{
	case Side::SideBlue:
		return "Cop";
	case Side::SideRed:
		return "Heister";
	default:
		return "Unknown";
	}
}

PlayerCharacter RandomCharacter(Side inSide)
{
	if (inSide != Side::SideBlue && inSide != Side::SideRed)
	{
		return PlayerCharacter::Unknown;
	}
	const std::vector<PlayerCharacter>& characters =
	    inSide == Side::SideBlue ? PlayerDefs::CharacterListCops() : PlayerDefs::CharacterListHeisters();
	return characters[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(characters.size())))];
}

PlayerCharacter GetCharacterFromSide(Side inSide, const std::vector<PlayerCharacter>& inTaken)
{
	for (const CharacterSide& entry : CHARACTER_SIDES)
	{
		if (entry.Side == inSide && std::find(inTaken.begin(), inTaken.end(), entry.Character) == inTaken.end())
		{
			return entry.Character;
		}
	}
	return PlayerCharacter::Unknown;
}

} // namespace MultiplayerDefs
