#include "game/core/data/DataNodeJson.h"

#include "game/core/data/TextFile.h"
#include "game/core/text/TextValues.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Unicode.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace DataParsing
{

namespace
{

// Single-pass parser. Accepts far more than valid JSON, and hand-written data files rely on it: brackets are not
// matched by kind, missing closing ones are accepted, unquoted words are texts.
class JsonReader
{
public:
	explicit JsonReader(std::string_view inText) : m_Text(inText) {}

	std::optional<DataNode> Read(DataNodeJson::OuterNode inOuter)
	{
		for (; m_Place < m_Text.size(); ++m_Place)
		{
			m_IsInString ? ReadInString(m_Text[m_Place]) : ReadOutside(m_Text[m_Place]);
		}
		if (m_IsInString)
		{
			throw std::runtime_error("JSON Parse: too many quotation marks.");
		}
		if (m_Current.Node == nullptr)
		{
			engine::Log::Error("No context in json:'" + std::string(m_Text) + "'");
			return std::nullopt;
		}
		DataNode& result = *m_Current.Node;
		if (inOuter == DataNodeJson::OuterNode::Keep)
		{
			return std::move(result);
		}
		if (result.Nodes.empty())
		{
			throw std::out_of_range("JSON Parse: the outer node is empty");
		}
		return std::move(result.Count() == 1 ? result.Nodes.front() : result);
	}

private:
	struct Place
	{
		DataNode* Node = nullptr;
		int Depth = 0;
	};

	void ReadInString(char inCharacter)
	{
		if (inCharacter == '"')
		{
			m_IsInString = false;
		}
		else if (inCharacter == '\\')
		{
			ReadEscape();
		}
		else
		{
			m_Token += inCharacter;
		}
	}

	void ReadEscape()
	{
		if (++m_Place == m_Text.size())
		{
			throw std::out_of_range("JSON Parse: the text ends in an escape");
		}
		constexpr std::string_view LETTERS = "rtbfn";
		constexpr std::string_view MEANINGS = "\r\t\b\f\n";
		const char character = m_Text[m_Place];
		if (character == 'u')
		{
			ReadUnicodeEscape();
		}
		else if (const std::size_t letter = LETTERS.find(character); letter != std::string_view::npos)
		{
			m_Token += MEANINGS[letter];
		}
		else
		{
			m_Token += character;
		}
	}

	void ReadUnicodeEscape()
	{
		char32_t character = ReadHexadecimal(m_Place + 1);
		m_Place += 4;
		// Characters beyond 16 bits are escaped as surrogate pairs.
		if (character >= 0xD800 && character < 0xDC00 && m_Text.substr(m_Place + 1, 2) == "\\u")
		{
			const char32_t second = ReadHexadecimal(m_Place + 3);
			if (second >= 0xDC00 && second < 0xE000)
			{
				character = 0x10000 + ((character - 0xD800) << 10) + (second - 0xDC00);
				m_Place += 6;
			}
		}
		engine::AppendUtf8(m_Token, character);
	}

	char32_t ReadHexadecimal(std::size_t inPlace) const
	{
		const std::string_view digits = m_Text.substr(std::min(inPlace, m_Text.size()), 4);
		unsigned number = 0;
		const std::from_chars_result end = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
		if (digits.size() < 4 || end.ptr != digits.data() + 4)
		{
			throw std::invalid_argument("JSON Parse: '" + std::string(digits) + "' is not a character code");
		}
		return number;
	}

	void ReadOutside(char inCharacter)
	{
		switch (inCharacter)
		{
		case '{':
		case '[':
			Open(inCharacter == '[');
			break;
		case '}':
		case ']':
			Close();
			break;
		case ',':
			EndValue(m_Key);
			break;
		case ':':
			m_Key = std::exchange(m_Token, {});
			break;
		case ' ':
		case '\t':
		case '\r':
		case '\n':
			break;
		case '"':
			m_IsInString = true;
			break;
		case '\\':
			++m_Place;
			break;
		default:
			m_Token += inCharacter;
		}
	}

	void Open(bool inIsList)
	{
		DataNode* node = &m_Root;
		if (m_Current.Node != nullptr)
		{
			node = &m_Current.Node->AddNode(std::string(Trim(m_Key)));
		}
		node->IsList = inIsList;
		m_Current = {node, m_Current.Depth + 1};
		if (m_Current.Depth > DataNode::MAX_DEPTH)
		{
			throw std::runtime_error("JSON Parse: Too many opening brackets");
		}
		m_Open.push_back(m_Current);
		m_Token.clear();
		m_Key.clear();
	}

	void Close()
	{
		if (m_Open.empty())
		{
			throw std::runtime_error("JSON Parse: Too many closing brackets");
		}
		m_Open.pop_back();
		EndValue(Trim(m_Key));
		// The outermost node stays current: whatever follows it is still added to it.
		if (!m_Open.empty())
		{
			m_Current = m_Open.back();
		}
	}

	void EndValue(std::string_view inKey)
	{
		if (!m_Token.empty())
		{
			if (m_Current.Node == nullptr)
			{
				throw std::runtime_error("JSON Parse: Closing brackets without context!");
			}
			m_Current.Node->AddString(std::string(inKey), std::move(m_Token));
		}
		m_Token.clear();
		m_Key.clear();
	}

	std::string_view m_Text;
	std::size_t m_Place = 0;
	bool m_IsInString = false;
	std::string m_Token;
	std::string m_Key;
	DataNode m_Root;
	Place m_Current;
	std::vector<Place> m_Open;
};

} // namespace

std::string DataNodeJson::ToJson(const DataNode& inNode)
{
	std::string text = "{";
	ToJson(inNode, text);
	return text + "}";
}

void DataNodeJson::ToJson(const DataNode& inNode, std::string& outText, bool inIsListItem)
{
	if (!inIsListItem)
	{
		const bool hasName = inNode.Name && !inNode.Name->empty();
		outText += '"' + (hasName ? *inNode.Name : "nullName") + "\":";
	}
	if (inNode.Content && !inNode.Content->empty())
	{
		if (!inNode.Nodes.empty())
		{
			throw std::logic_error("Node can't contain content and subnodes");
		}
		std::string value = *inNode.Content;
		Replace(value, "\"", "\\\"");
		outText += '"' + value + '"';
		return;
	}
	if (inNode.Nodes.empty())
	{
		outText += inNode.IsList ? "[]" : "\"\"";
		return;
	}
	char separator = inNode.IsList ? '[' : '{';
	for (const DataNode& child : inNode)
	{
		outText += separator;
		ToJson(child, outText, inNode.IsList);
		separator = ',';
	}
	outText += inNode.IsList ? ']' : '}';
}

void DataNodeJson::ToJsonFile(const DataNode& inNode, const std::string& inFileName)
{
	WriteFile(inFileName, ToJson(inNode));
}

std::optional<DataNode> DataNodeJson::FromJson(std::string_view inText, OuterNode inOuter)
{
	return JsonReader(inText).Read(inOuter);
}

std::optional<DataNode> DataNodeJson::FromJsonFile(const std::string& inFileName)
{
	return FromJson(ReadTextFile(inFileName));
}

std::optional<DataNode> DataNodeJson::FromJsonResource(const std::string& inResourceName, OuterNode inOuter)
{
	const std::optional<std::string> text = engine::Resources::Text(inResourceName);
	if (!text || text->empty())
	{
		engine::Log::Error((text ? "Resource file empty: " : "Can't find resource file ") + inResourceName);
		return std::nullopt;
	}
	try
	{
		return FromJson(*text, inOuter);
	}
	catch (const std::exception& error)
	{
		engine::Log::Error("Failure while parsing json resource " + inResourceName);
		engine::Log::Error(error.what());
		return std::nullopt;
	}
}

std::optional<DataNode> DataNodeJson::FromSanitizedJson(std::string inText, OuterNode inOuter)
{
	Replace(inText, "\\\"", "\"");
	return FromJson(inText, inOuter);
}

} // namespace DataParsing
