#pragma once

#include "game/core/data/DataNode.h"

#include <variant>

namespace DataParsing
{

struct DataObject;
using DataList = std::vector<DataObject>;
// In order; each key occurs once.
using DataDictionary = std::vector<std::pair<std::string, DataObject>>;

// Dynamically typed value for exchange with other systems: nothing, a plain value, a list or a dictionary.
struct DataObject
{
	std::variant<std::monostate, std::string, bool, int, float, DataList, DataDictionary> Value;
};

// Converts data trees to nested dictionaries and lists, and back.
class DataNodeDictionary
{
public:
	// Returns nullopt for a single value or a list.
	static std::optional<DataDictionary> ToDictionary(const DataNode& inDataNode);
	static DataNode FromDictionary(const DataDictionary& inDictionary);
};

} // namespace DataParsing
