#pragma once

#include "game/core/data/DataNode.h"

#include <variant>

namespace DataParsing
{

struct DataObject;
using DataList = std::vector<DataObject>;
// In order, each key once.
using DataDictionary = std::vector<std::pair<std::string, DataObject>>;

// Anything that an outside system may hand over: nothing, a plain value, a list or a dictionary.
struct DataObject
{
	std::variant<std::monostate, std::string, bool, int, float, DataList, DataDictionary> Value;
};

// Trees of nodes as dictionaries and lists inside each other, and back.
class DataNodeDictionary
{
public:
	// None for a node that is a single value or a list.
	static std::optional<DataDictionary> ToDictionary(const DataNode& inDataNode);
	static DataNode FromDictionary(const DataDictionary& inDictionary);
};

} // namespace DataParsing
