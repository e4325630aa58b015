/*
 * Loads the list of an armour's parts and their bones from the data file at a path.
 */
#include "unused/characters/appearance/ArmorPartHolder.h"

#include "engine/core/DataFile.h"

namespace Armors::ArmorParts
{

std::shared_ptr<ArmorPartHolder> ArmorPartHolder::LoadResource(const std::string& inPath)
{
	return engine::DataFile::Load<ArmorPartHolder>(inPath, ".armorparts");
}

} // namespace Armors::ArmorParts
