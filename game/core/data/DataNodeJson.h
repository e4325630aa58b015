#pragma once

#include "game/core/data/DataNode.h"

namespace DataParsing
{

// Text format of data trees, a loose dialect of JSON. Every value is written as a quoted string. Data files rely on two
// peculiarities of the parser: an outer object or array with exactly one member is unwrapped, so {"a": {"b": 1}}
// returns the node a itself; and a member whose value is an empty string creates no node.
class DataNodeJson
{
public:
	// What to do with an outer object or array that has exactly one member. With Keep, it may also be empty.
	enum class OuterNode
	{
		Unwrap,
		Keep
	};

	// Throws if a node has both content and children.
	static std::string ToJson(const DataNode& inNode);
	// Appends the node as a member, or without its key as a list element.
	static void ToJson(const DataNode& inNode, std::string& outText, bool inIsListItem = false);

	// Logs a text without any bracket and returns nullopt. Throws if the text is malformed.
	static std::optional<DataNode> FromJson(std::string_view inText, OuterNode inOuter = OuterNode::Unwrap);
	static std::optional<DataNode> FromJsonFile(const std::string& inFileName);
	// Reads a text of the game data. Never throws: logs all errors and returns nullopt.
	static std::optional<DataNode> FromJsonResource(const std::string& inResourceName,
	                                                OuterNode inOuter = OuterNode::Unwrap);
	// For JSON that was stored escaped inside another text.
	static std::optional<DataNode> FromSanitizedJson(std::string inText, OuterNode inOuter = OuterNode::Unwrap);

	// --- Not called yet ---
	// For files of the player, see engine::Storage. Throws if the file can't be written or read.
	static void ToJsonFile(const DataNode& inNode, const std::string& inFileName);
};

} // namespace DataParsing
