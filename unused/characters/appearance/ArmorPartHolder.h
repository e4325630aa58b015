#pragma once

#include "engine/animation/BodyBone.h"
#include "engine/core/Template.h"

#include <memory>
#include <vector>

// Definitions of armour, written by the artists.
namespace Armors::ArmorParts
{

// Parts of an armour and their bones. Stored as data/PATH.armorparts.
class ArmorPartHolder
{
public:
	struct PartHolder
	{
		engine::Template m_ArmorPart;
		engine::BodyBone m_BoneType = engine::BodyBone::Hips;

		template <class Record>
		static void Describe(Record& outRecord)
		{
			outRecord.Field("m_ArmorPart", &PartHolder::m_ArmorPart);
			outRecord.Field("m_BoneType", &PartHolder::m_BoneType);
		}
	};

	static std::shared_ptr<ArmorPartHolder> LoadResource(const std::string& inPath);
	template <class Record>
	static void Describe(Record& outRecord)
	{
		outRecord.Field("m_Parts", &ArmorPartHolder::m_Parts);
	}

	std::vector<PartHolder> m_Parts;
};

} // namespace Armors::ArmorParts
