#pragma once

#include "game/core/data/DataNode.h"

namespace DataParsing
{

// The text form of data trees, a loose relative of JSON. Every scalar is written as a quoted string. When reading,
// mind two habits that data files rely on: an outer object or array with exactly one member is unwrapped, so
// {"a": {"b": 1}} gives the node a itself; and a member whose value is an empty string gives no node at all.
class DataNodeJson
{
public:
	// What becomes of an outer object or array with exactly one member. Kept, it may also be empty.
	enum class OuterNode
	{
		Unwrap,
		Keep
	};

	// Throws for a node that has both content and children.
	static std::string ToJson(const DataNode& inNode);
	// Appends the node as a member, or without its key as an element of a list.
	static void ToJson(const DataNode& inNode, std::string& outText, bool inIsListItem = false);
	// Files are the player's own, see engine::Storage. Throws when the file can't be written or read.
	static void ToJsonFile(const DataNode& inNode, const std::string& inFileName);

	// A text without any bracket is logged and gives none; a malformed one throws.
	static std::optional<DataNode> FromJson(std::string_view inText, OuterNode inOuter = OuterNode::Unwrap);
	static std::optional<DataNode> FromJsonFile(const std::string& inFileName);
	// A text of the game data. Never throws: every fault is logged and gives none.
	static std::optional<DataNode> FromJsonResource(const std::string& inResourceName,
	                                                OuterNode inOuter = OuterNode::Unwrap);
	// For a text that was stored escaped inside another one.
	static std::optional<DataNode> FromSanitizedJson(std::string inText, OuterNode inOuter = OuterNode::Unwrap);
};

} // namespace DataParsing
