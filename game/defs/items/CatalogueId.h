#pragma once

#include "engine/core/Log.h"
#include "game/core/data/DataNode.h"

// Returns the enumerator that the item's custom data name, or else the one named like its catalogue ID. Returns `Error`
// if neither exists.
template <class Id>
Id ReadCatalogueId(const DataParsing::DataNode& inNode, const char* inKey, const std::string& inGuid,
                   const char* inErrorText)
{
	Id id = Id::Error;
	const DataParsing::DataNode* named = inNode.FindNode(inKey);
	if (named != nullptr && named->ReadAsEnum(id) && !engine::EnumName(id).empty())
	{
		return id;
	}
	const std::optional<int> number = DataParsing::EnumType::Of<Id>().Parse(inGuid);
	if (number && !engine::EnumName(static_cast<Id>(*number)).empty())
	{
		return static_cast<Id>(*number);
	}
	engine::Log::Error(inErrorText + inGuid);
	return Id::Error;
}
