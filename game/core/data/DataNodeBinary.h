#pragma once

#include "game/core/data/DataNode.h"

namespace DataParsing
{

// The compact form of data trees: "DEF2", a version, an optional table of all texts, the nodes.
class DataNodeBinary
{
public:
	enum class BinaryFormat
	{
		Simple,            // every node must have a name
		SimpleCompresssed, // each text is stored once
		Encrypted          // has no cipher: neither written nor read
	};

	// Appends the tree. Throws when the format can't hold it.
	static void ToBinaryStream(const DataNode& inMainNode, std::string& outBytes, BinaryFormat inFormat);
	static void ToBinaryFile(const DataNode& inMainNode, const std::string& inFileName,
	                         BinaryFormat inFormat = BinaryFormat::SimpleCompresssed);
	static std::string ToBinaryBytes(const DataNode& inMainNode,
	                                 BinaryFormat inFormat = BinaryFormat::SimpleCompresssed);

	// Takes the tree from the front, but for its end mark. An unknown tag or version is logged and gives none;
	// broken data throw.
	static std::optional<DataNode> FromBinaryStream(std::string_view& outBytes);
	// These log whatever is wrong and give none.
	static std::optional<DataNode> FromBinaryFile(const std::string& inFileName);
	static std::optional<DataNode> FromBinaryBytes(std::string_view inBytes);
};

} // namespace DataParsing
