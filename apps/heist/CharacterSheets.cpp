#include "apps/heist/Roles.h"
#include "game/characters/records/CharacterSheet.h"

#include <cstdio>

int PrintCharacterSheets(const Options&)
{
	std::fputs(CharacterSheet::WriteAll().c_str(), stdout);
	return 0;
}
