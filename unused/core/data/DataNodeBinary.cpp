/*
 * Writes a data tree as compact bytes and reads it back. BinaryWriter does all its work in the
 * constructor: tag, version, optional string table, the nodes from the root down, end marker.
 * BinaryReader takes these parts in the same order from the front of the caller's view, so a
 * change to one class needs its counterpart in the other. Corrupt data cause exceptions, which
 * FromBytes turns into log entries and nullopt.
 */
#include "unused/core/data/DataNodeBinary.h"

#include "game/core/data/TextFile.h"

#include "engine/core/Log.h"
#include "engine/core/Storage.h"

#include <cstdint>
#include <stdexcept>
#include <unordered_map>

namespace DataParsing
{

namespace
{

constexpr std::string_view BINARY_HEADER_ID = "DEF2";

enum Version
{
	UNCOMPRESSED_HEADER = 1,
	COMPRESSED_HEADER = 2
};

// The values are stored in the data, so their order is part of the format. ReadNode also relies on
// the node kinds coming before HEADER_END.
enum Marker : unsigned char
{
	EMPTY_NODE,
	CONTENT_NODE,
	LIST_NODE,
	OBJECT_NODE,
	HEADER_END,
	FILE_END
};

// From this many texts on, indices into the string table take four bytes instead of two.
constexpr std::size_t FIRST_WIDE_TABLE = 65535;

// Missing and empty texts count as the same. With a string table both are stored as index 0, so a
// missing name is read back as an empty one.
bool HoldsText(const std::optional<std::string>& inText)
{
	return inText && !inText->empty();
}

// The table holds views into the tree, so the tree must not change while the writer exists. If
// writing throws, the bytes appended so far remain in the output.
class BinaryWriter
{
public:
	BinaryWriter(std::string& outBytes, const DataNode& inNode, bool inHasTable) : m_Bytes(outBytes)
	{
		WriteText(BINARY_HEADER_ID);
		WriteNumber(inHasTable ? COMPRESSED_HEADER : UNCOMPRESSED_HEADER, 4);
		if (inHasTable)
		{
			// The table must be complete before the first node is written, because WriteNodeText
			// looks up its numbers there.
			Collect(inNode);
			WriteNumber(m_Texts.size(), 4);
			for (const std::string_view text : m_Texts)
			{
				WriteText(text);
			}
			WriteNumber(HEADER_END, 1);
			m_NumberWidth = m_Texts.size() < FIRST_WIDE_TABLE ? 2 : 4;
		}
		WriteNode(inNode);
		WriteNumber(FILE_END, 1);
	}

private:
	void Collect(const DataNode& inNode)
	{
		for (const std::optional<std::string>* text : {&inNode.Name, &inNode.Content})
		{
			// Numbers start at 1, as 0 stands for no text. Nodes named "a", "b", "a" give "a" 1
			// and "b" 2; the second "a" isn't inserted and keeps number 1.
			if (HoldsText(*text) && m_Numbers.emplace(**text, m_Texts.size() + 1).second)
			{
				m_Texts.push_back(**text);
			}
		}
		for (const DataNode& child : inNode)
		{
			Collect(child);
		}
	}

	void WriteNode(const DataNode& inNode)
	{
		const bool hasContent = HoldsText(inNode.Content);
		const bool hasChildren = !inNode.Nodes.empty();
		if (hasContent && hasChildren)
		{
			throw std::logic_error("Node can't contain content and subnodes");
		}
		// IsList is stored only for nodes with children, so an empty list is read back as an empty
		// node with IsList false.
		WriteNumber(hasContent ? CONTENT_NODE : !hasChildren ? EMPTY_NODE : inNode.IsList ? LIST_NODE : OBJECT_NODE, 1);
		WriteNodeText(inNode.Name);
		if (hasContent)
		{
			WriteNodeText(inNode.Content);
		}
		if (hasChildren)
		{
			WriteNumber(inNode.Nodes.size(), 4);
			for (const DataNode& child : inNode)
			{
				WriteNode(child);
			}
		}
	}

	void WriteNodeText(const std::optional<std::string>& inText)
	{
		if (m_NumberWidth > 0)
		{
			WriteNumber(HoldsText(inText) ? m_Numbers.at(*inText) : 0, m_NumberWidth);
			return;
		}
		// Without a table there is no spare index for a missing name. An empty name is fine: it is
		// written as length 0.
		if (!inText)
		{
			throw std::invalid_argument("A node without a name can't be written in this format");
		}
		WriteText(*inText);
	}

	// The length comes first, seven bits per byte from the lowest up, with the top bit set while
	// more follow: 300 becomes 0xAC 0x02.
	void WriteText(std::string_view inText)
	{
		std::size_t length = inText.size();
		for (; length >= 0x80; length >>= 7)
		{
			m_Bytes += static_cast<char>(0x80 | (length & 0x7F));
		}
		m_Bytes += static_cast<char>(length);
		m_Bytes += inText;
	}

	// Writes the lowest byte first on any machine: 258 in two bytes is 0x02 0x01. Higher bits that
	// don't fit the width are dropped.
	void WriteNumber(std::size_t inNumber, int inWidth)
	{
		for (int i = 0; i < inWidth; ++i)
		{
			m_Bytes += static_cast<char>((inNumber >> (8 * i)) & 0xFF);
		}
	}

	std::string& m_Bytes;
	int m_NumberWidth = 0; // bytes per string table index; 0: no table
	std::vector<std::string_view> m_Texts;
	std::unordered_map<std::string_view, std::size_t> m_Numbers;
};

// Parses untrusted bytes: never creates more than their size justifies, whatever they claim.
class BinaryReader
{
public:
	// Refers to the caller's view, so reading moves its start forward. The limit for copies from
	// the table grows with the input: 1000 bytes allow 64000 bytes of text.
	explicit BinaryReader(std::string_view& outBytes)
	    : m_Bytes(outBytes), m_TextLeft(MAX_TEXT_PER_BYTE * outBytes.size())
	{
	}

	std::optional<DataNode> Read()
	{
		const std::string_view tag = TakeText();
		if (tag != BINARY_HEADER_ID)
		{
			engine::Log::Error("Unknown header " + std::string(tag));
			return std::nullopt;
		}
		const int version = TakeNumber(4);
		if (version != UNCOMPRESSED_HEADER && version != COMPRESSED_HEADER)
		{
			engine::Log::Error("Unknown version " + std::to_string(version));
			return std::nullopt;
		}
		if (version == COMPRESSED_HEADER)
		{
			ReadTable();
		}
		DataNode root;
		ReadNode(root, 1);
		return root;
	}

private:
	// Many nodes may use the same text of the table, but a small file must not fill the memory (decompression bomb).
	static constexpr std::size_t MAX_TEXT_PER_BYTE = 64;

	void ReadTable()
	{
		// Nothing is reserved for the claimed count. Each text takes at least one byte, so a count
		// that is too large ends in the exception of Take.
		const int count = TakeNumber(4);
		// Slot 0 is the empty text for index 0, so the stored texts start at 1, as in the writer.
		m_Texts.emplace_back();
		for (int i = 0; i < count; ++i)
		{
			m_Texts.push_back(TakeText());
		}
		if (TakeNumber(1) != HEADER_END)
		{
			throw std::runtime_error("Malformed header!!!!");
		}
		// The extra slot is subtracted to compare the same count as the writer; otherwise the two
		// would disagree on the width at 65534 texts.
		m_NumberWidth = m_Texts.size() - 1 < FIRST_WIDE_TABLE ? 2 : 4;
	}

	void ReadNode(DataNode& outNode, int inDepth)
	{
		// Reading is recursive, so the limit keeps deeply nested data from exhausting the stack.
		// The root has depth 1.
		if (inDepth > DataNode::MAX_DEPTH)
		{
			throw std::runtime_error("Too many nodes inside each other");
		}
		const int kind = TakeNumber(1);
		if (kind > OBJECT_NODE)
		{
			throw std::runtime_error("Unknown node type " + std::to_string(kind));
		}
		outNode.Name = TakeNodeText();
		outNode.IsList = kind == LIST_NODE;
		if (kind == CONTENT_NODE)
		{
			outNode.Content = TakeNodeText();
		}
		const int count = kind == LIST_NODE || kind == OBJECT_NODE ? TakeNumber(4) : 0;
		for (int i = 0; i < count; ++i)
		{
			ReadNode(outNode.AddNode(DataNode()), inDepth + 1);
		}
	}

	std::string TakeNodeText()
	{
		// These texts are copied straight from the input and can't exceed its size, so they don't
		// count towards m_TextLeft.
		if (m_NumberWidth == 0)
		{
			return std::string(TakeText());
		}
		const int number = TakeNumber(m_NumberWidth);
		if (number < 0 || number >= static_cast<int>(m_Texts.size()))
		{
			throw std::runtime_error("Wrong index counter in compressed file.");
		}
		const std::string_view text = m_Texts[static_cast<std::size_t>(number)];
		// Checked before the subtraction, as the unsigned counter would otherwise wrap around to a
		// huge allowance.
		if (text.size() > m_TextLeft)
		{
			throw std::runtime_error("The texts are too long in total");
		}
		m_TextLeft -= text.size();
		return std::string(text);
	}

	std::string_view TakeText()
	{
		std::size_t length = 0;
		// Starts with the top bit set so that the loop runs at least once. Shifts go from 0 to 28,
		// which allows five bytes; 0xAC 0x02 gives 44 + 2 * 128 = 300.
		int group = 0x80;
		for (int shift = 0; group >= 0x80; shift += 7)
		{
			if (shift > 28)
			{
				throw std::runtime_error("Malformed text length");
			}
			group = TakeNumber(1);
			length |= static_cast<std::size_t>(group & 0x7F) << shift;
		}
		return Take(length);
	}

	int TakeNumber(int inWidth)
	{
		std::uint32_t number = 0;
		const std::string_view bytes = Take(static_cast<std::size_t>(inWidth));
		for (int i = 0; i < inWidth; ++i)
		{
			// Without the cast to unsigned char, bytes from 0x80 up could be sign-extended and
			// spoil the higher bits.
			number |= static_cast<std::uint32_t>(static_cast<unsigned char>(bytes[static_cast<std::size_t>(i)]))
			          << (8 * i);
		}
		return static_cast<int>(number);
	}

	// All reading goes through here, so this one check guards the end of the data. The result
	// points into the input and isn't a copy.
	std::string_view Take(std::size_t inLength)
	{
		if (inLength > m_Bytes.size())
		{
			throw std::out_of_range("The data end too early");
		}
		const std::string_view taken = m_Bytes.substr(0, inLength);
		m_Bytes.remove_prefix(inLength);
		return taken;
	}

	std::string_view& m_Bytes;
	std::size_t m_TextLeft; // bytes that nodes may still copy from the table
	int m_NumberWidth = 0;
	std::vector<std::string_view> m_Texts;
};

// Takes the view by value, so the caller's view doesn't move. An unknown tag or version returns
// nullopt without logging inFailure.
std::optional<DataNode> FromBytes(std::string_view inBytes, const char* inFailure)
{
	try
	{
		return DataNodeBinary::FromBinaryStream(inBytes);
	}
	catch (const std::exception& error)
	{
		engine::Log::Error(inFailure);
		engine::Log::Error(error.what());
		return std::nullopt;
	}
}

} // namespace

void DataNodeBinary::ToBinaryStream(const DataNode& inMainNode, std::string& outBytes, BinaryFormat inFormat)
{
	// Checked before anything is written, so an unsupported format leaves outBytes unchanged.
	if (inFormat != BinaryFormat::Simple && inFormat != BinaryFormat::SimpleCompresssed)
	{
		throw std::out_of_range("format");
	}
	BinaryWriter(outBytes, inMainNode, inFormat == BinaryFormat::SimpleCompresssed);
}

void DataNodeBinary::ToBinaryFile(const DataNode& inMainNode, const std::string& inFileName, BinaryFormat inFormat)
{
	// The bytes are complete before WriteFile is called, so a tree that can't be stored throws
	// without touching the file.
	WriteFile(inFileName, ToBinaryBytes(inMainNode, inFormat));
}

std::string DataNodeBinary::ToBinaryBytes(const DataNode& inMainNode, BinaryFormat inFormat)
{
	std::string bytes;
	ToBinaryStream(inMainNode, bytes, inFormat);
	return bytes;
}

std::optional<DataNode> DataNodeBinary::FromBinaryStream(std::string_view& outBytes)
{
	return BinaryReader(outBytes).Read();
}

std::optional<DataNode> DataNodeBinary::FromBinaryFile(const std::string& inFileName)
{
	const std::optional<std::string> bytes = engine::Storage::Read(inFileName);
	if (!bytes)
	{
		engine::Log::Error("File " + inFileName + " doesn't exist");
		return std::nullopt;
	}
	return FromBytes(*bytes, "Binary file load failed!");
}

std::optional<DataNode> DataNodeBinary::FromBinaryBytes(std::string_view inBytes)
{
	return FromBytes(inBytes, "Binary bytes load failed!");
}

} // namespace DataParsing
