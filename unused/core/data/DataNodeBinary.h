#pragma once

#include "game/core/data/DataNode.h"

namespace DataParsing
{

// Binary format of data trees: "DEF2", a version, an optional string table, the nodes.
class DataNodeBinary
{
public:
	enum class BinaryFormat
	{
		Simple,            // every node must have a name
		SimpleCompresssed, // string table: each text is stored once
		Encrypted          // not implemented: can't be written or read
	};

	// Appends the tree. Throws if the format can't store it.
	static void ToBinaryStream(const DataNode& inMainNode, std::string& outBytes, BinaryFormat inFormat);
	static void ToBinaryFile(const DataNode& inMainNode, const std::string& inFileName,
	                         BinaryFormat inFormat = BinaryFormat::SimpleCompresssed);
	static std::string ToBinaryBytes(const DataNode& inMainNode,
	                                 BinaryFormat inFormat = BinaryFormat::SimpleCompresssed);

	// Reads the tree and removes it from the front of `outBytes`, except for its end marker. Logs an unknown tag or
	// version and returns nullopt; throws if the data are corrupt.
	static std::optional<DataNode> FromBinaryStream(std::string_view& outBytes);
	// Log all errors and return nullopt.
	static std::optional<DataNode> FromBinaryFile(const std::string& inFileName);
	static std::optional<DataNode> FromBinaryBytes(std::string_view inBytes);
};

} // namespace DataParsing
