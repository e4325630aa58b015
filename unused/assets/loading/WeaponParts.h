/*
 * Describes two kinds of stored records. A WeaponPartHolder lists the parts of a model, each with
 * its place in the hierarchy and its pairs of hierarchy and asset paths. A WeaponsHolder lists
 * weapons, and each weapon points to a part holder and names the parts that its skins use. Each
 * type passes its fields to Describe under the member's own name.
 */
#pragma once

#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"

#include <memory>
#include <string>
#include <vector>

// Records of how weapon models are assembled from parts, written by the models' authors.
namespace Weapons::WeaponParts
{

// Stored as data/PATH.weaponparts.
class WeaponPartHolder
{
public:
	struct PathsHolder
	{
		std::string m_HierarchyPath;
		std::string m_AssetPath;

		// A template parameter stands for the record type here and in the types below, so this
		// header needs no declaration of the engine's description class.
		template <class Record>
		static void Describe(Record& outRecord)
		{
			outRecord.Field("m_HierarchyPath", &PathsHolder::m_HierarchyPath);
			outRecord.Field("m_AssetPath", &PathsHolder::m_AssetPath);
		}
	};

	// Compares by content, for hash tables. Pointers may be nullptr.
	struct PathsHolderComparer
	{
		static bool Equals(const PathsHolder* inA, const PathsHolder* inB);
		// Must stay in step with Equals: a field compared there may be hashed here, but a field
		// ignored there must not be.
		static std::size_t GetHashCode(const PathsHolder* inHolder);
	};

	struct PartHolder
	{
		// The numbers are explicit and skip 9, so counting from 0 to 11 meets a value without a
		// name.
		enum class WeaponPart : int
		{
			Unknown = 0,
			BodyDrag = 1,
			BodyUpper = 2,
			BodyLower = 3,
			BodyCarry = 4,
			BodyRail = 5,
			BodyBarrel = 6,
			BodyFold = 7,
			BodyGrip = 8,
			Magazine = 10,
			Suppressor = 11
		};

		std::vector<PathsHolder> m_PathsHolderList;
		// Belongs to the part itself, while each entry of m_PathsHolderList has a hierarchy path
		// of its own.
		std::string m_HierarchyPath;
		WeaponPart m_WeaponPart = WeaponPart::Unknown;
		std::string m_PartName;

		template <class Record>
		static void Describe(Record& outRecord)
		{
			outRecord.Field("m_PathsHolderList", &PartHolder::m_PathsHolderList);
			outRecord.Field("m_HierarchyPath", &PartHolder::m_HierarchyPath);
			outRecord.Field("m_WeaponPart", &PartHolder::m_WeaponPart);
			outRecord.Field("m_PartName", &PartHolder::m_PartName);
		}
	};

	static std::shared_ptr<WeaponPartHolder> LoadResource(const std::string& inPath);
	template <class Record>
	static void Describe(Record& outRecord)
	{
		outRecord.Field("m_Parts", &WeaponPartHolder::m_Parts);
	}

	std::vector<PartHolder> m_Parts;
};

struct WeaponSkin
{
	std::string m_SkinName;
	// Parts are given as strings, not as pointers to PartHolder, so nothing here ensures that a
	// matching part exists.
	std::vector<std::string> m_WeaponParts;
	std::vector<std::string> m_ModParts;

	template <class Record>
	static void Describe(Record& outRecord)
	{
		outRecord.Field("m_SkinName", &WeaponSkin::m_SkinName);
		outRecord.Field("m_WeaponParts", &WeaponSkin::m_WeaponParts);
		outRecord.Field("m_ModParts", &WeaponSkin::m_ModParts);
	}
};

struct Weapon
{
	// Stays Error until a record sets it, so an unfilled entry can be recognised.
	WeaponDefs::WeaponID m_WeaponID = WeaponDefs::WeaponID::Error;
	// Shared ownership lets several weapons use the same part list. Null until it is set.
	std::shared_ptr<WeaponPartHolder> m_WeaponPartHolder;
	std::vector<WeaponSkin> m_WeaponSkinList;

	template <class Record>
	static void Describe(Record& outRecord)
	{
		outRecord.Field("m_WeaponID", &Weapon::m_WeaponID);
		outRecord.Field("m_WeaponPartHolder", &Weapon::m_WeaponPartHolder);
		outRecord.Field("m_WeaponSkinList", &Weapon::m_WeaponSkinList);
	}
};

// Stored as data/PATH.weapons.
class WeaponsHolder
{
public:
	static std::shared_ptr<WeaponsHolder> LoadResource(const std::string& inPath);
	template <class Record>
	static void Describe(Record& outRecord)
	{
		outRecord.Field("m_WeaponList", &WeaponsHolder::m_WeaponList);
	}

	std::vector<Weapon> m_WeaponList;
};

} // namespace Weapons::WeaponParts
