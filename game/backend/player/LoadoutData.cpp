/*
 * Ties the fields of a loadout and its items to their JSON keys. The key strings are the stored
 * format: a field may be renamed, but its key must stay as it is.
 */
#include "game/backend/player/LoadoutData.h"

#include "game/core/data/JsonRecord.h"

void LoadoutItem::Members(JsonMembers& ioMembers)
{
	ioMembers("Name", Name);
	ioMembers("Lvl", Lvl);
	ioMembers("CatalogItem", CatalogItem);
}

void LoadoutData::Members(JsonMembers& ioMembers)
{
	ioMembers("Character", Character);
	ioMembers("Char", Char);
	ioMembers("Secondary", Secondary);
	ioMembers("Primary", Primary);
	ioMembers("Throw", Throw);
	ioMembers("Ability", Ability);
	ioMembers("Armor", Armor);
	ioMembers("Mask", Mask);
	ioMembers("PrimarySkin", PrimarySkin);
	ioMembers("SecondarySkin", SecondarySkin);
	ioMembers("ArmorSkin", ArmorSkin);
	ioMembers("PoseID", PoseID);
}
