/*
 * Compares and hashes path pairs by content, and loads the two kinds of weapon records from data
 * files with their own extensions.
 */
#include "unused/assets/loading/WeaponParts.h"

#include "engine/core/DataFile.h"

#include <functional>

namespace Weapons::WeaponParts
{

bool WeaponPartHolder::PathsHolderComparer::Equals(const PathsHolder* inA, const PathsHolder* inB)
{
	return inA == inB || (inA != nullptr && inB != nullptr && inA->m_HierarchyPath == inB->m_HierarchyPath &&
	                      inA->m_AssetPath == inB->m_AssetPath);
}

std::size_t WeaponPartHolder::PathsHolderComparer::GetHashCode(const PathsHolder* inHolder)
{
	const std::hash<std::string> hash;
	// Equal pairs get equal hashes, as Equals demands. XOR ignores order, so swapped paths
	// collide, and two identical paths give 0 like nullptr does; Equals tells them apart.
	return inHolder != nullptr ? hash(inHolder->m_HierarchyPath) ^ hash(inHolder->m_AssetPath) : 0;
}

std::shared_ptr<WeaponPartHolder> WeaponPartHolder::LoadResource(const std::string& inPath)
{
	return engine::DataFile::Load<WeaponPartHolder>(inPath, ".weaponparts");
}

std::shared_ptr<WeaponsHolder> WeaponsHolder::LoadResource(const std::string& inPath)
{
	return engine::DataFile::Load<WeaponsHolder>(inPath, ".weapons");
}

} // namespace Weapons::WeaponParts
