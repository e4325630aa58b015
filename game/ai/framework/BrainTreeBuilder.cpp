#include "game/ai/framework/BrainTreeBuilder.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Unicode.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <map>
#include <stdexcept>
#include <system_error>
#include <type_traits>

namespace
{

using Definitions = std::map<GameDefs::EnemyType, std::shared_ptr<const engine::XmlElement>>;

// Cached for the life of the process: the first definition of a type stays.
Definitions& ReadDefinitions()
{
	static Definitions definitions;
	return definitions;
}

// Checks each file on its own, because lines of the expanded text match no file.
void CheckText(const BrainText& inText)
{
	try
	{
		engine::XmlElement::Parse(inText.Text);
	}
	catch (const engine::DataError& error)
	{
		throw engine::DataError(inText.File + ", " + error.what());
	}
}

// Expands includes. Throws if a file includes itself.
class IncludeReader
{
public:
	std::string Expand(std::string inText)
	{
		static constexpr std::string_view MARK = "$$";
		while (!m_HasStopped)
		{
			const std::size_t start = inText.find(MARK);
			const std::size_t end = start != std::string::npos ? inText.find(MARK, start + 2) : start;
			if (end == std::string::npos || end == start + 2)
			{
				break;
			}
			const std::string path = inText.substr(start + 2, end - start - 2);
			const std::string mark = inText.substr(start, end + 2 - start);
			const std::optional<std::string> text = Read(path);
			if (!text)
			{
				break;
			}
			for (std::size_t at = start; (at = inText.find(mark, at)) != std::string::npos; at += text->size())
			{
				inText.replace(at, mark.size(), *text);
			}
		}
		return inText;
	}

private:
	std::optional<std::string> Read(const std::string& inPath)
	{
		if (std::find(m_Open.begin(), m_Open.end(), inPath) != m_Open.end())
		{
			throw std::runtime_error("The brain definition '" + inPath + "' includes itself");
		}
		const auto text = engine::Resources::Load<BrainText>(inPath);
		if (text == nullptr)
		{
			// All further includes are skipped, too.
			engine::Log::Information("Failed to parse slave xml: " + inPath);
			m_HasStopped = true;
			return std::nullopt;
		}
		m_Open.push_back(inPath);
		CheckText(*text);
		std::string expanded = Expand(text->Text);
		m_Open.pop_back();
		return expanded;
	}

	std::vector<std::string> m_Open;
	bool m_HasStopped = false;
};

template <class Number>
Number ReadNumber(std::string_view inText)
{
	std::string_view text = engine::Trim(inText);
	if (text.size() > 1 && text.front() == '+' && text[1] != '-')
	{
		text.remove_prefix(1);
	}
	Number number{};
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if (error != std::errc() || end != text.data() + text.size())
	{
		throw std::invalid_argument(
		    "'" + std::string(inText) +
		    (std::is_integral_v<Number> ? "' is not a valid integer" : "' is not a valid number"));
	}
	return number;
}

const std::string& TypeOf(const engine::XmlElement& inElement)
{
	const std::string* type = inElement.Attribute("Type");
	if (type == nullptr)
	{
		throw std::invalid_argument("<" + inElement.Name + "> has no Type attribute");
	}
	return *type;
}

FactoryDefs::Parameters ParametersOf(const engine::XmlElement& inElement)
{
	FactoryDefs::Parameters parameters;
	for (const auto& [name, value] : inElement.Attributes)
	{
		if (name.find(FactoryDefs::PARAMETER_WORD) != std::string::npos)
		{
			parameters.emplace(name, value);
		}
	}
	return parameters;
}

void CheckName(const engine::XmlElement& inElement, std::string_view inName)
{
	if (inElement.Name != "Behavior" && inElement.Name != "Desire")
	{
		throw std::invalid_argument("Invalid node type: " + inElement.Name);
	}
	if (inElement.Name != inName)
	{
		throw std::invalid_argument("Expected <" + std::string(inName) + ">, found <" + inElement.Name + ">");
	}
}

} // namespace

bool FactoryDefs::ReadParameter(std::string_view inText, bool)
{
	std::string text(engine::Trim(inText));
	std::transform(text.begin(), text.end(), text.begin(),
	               [](unsigned char inLetter) { return static_cast<char>(std::tolower(inLetter)); });
	if (text != "true" && text != "false")
	{
		throw std::invalid_argument("'" + std::string(inText) + "' is neither True nor False");
	}
	return text == "true";
}

int FactoryDefs::ReadParameter(std::string_view inText, int)
{
	return ReadNumber<int>(inText);
}

float FactoryDefs::ReadParameter(std::string_view inText, float)
{
	return ReadNumber<float>(inText);
}

std::string FactoryDefs::ReadParameter(std::string_view inText, const std::string&)
{
	return std::string(inText);
}

std::shared_ptr<BrainText> BrainText::LoadResource(const std::string& inPath)
{
	std::optional<std::string> text = engine::Resources::Text(inPath);
	return text ? std::make_shared<BrainText>(BrainText{std::move(*text), inPath + ".xml"}) : nullptr;
}

void BrainTreeBuilder::BrainPair::Describe(engine::RecordDescription<BrainPair>& outRecord)
{
	outRecord.Field("m_Type", &BrainPair::m_Type);
	outRecord.Field("m_TextAsset", &BrainPair::m_TextAsset);
}

BrainTreeBuilder::BrainTreeBuilder(const std::vector<BrainPair>& inBrainDefs)
{
	for (const BrainPair& pair : inBrainDefs)
	{
		if (pair.m_TextAsset == nullptr)
		{
			engine::Log::Error("Empty Text Asset - " + std::string(engine::EnumName(pair.m_Type)));
			continue;
		}
		m_Types.push_back(pair.m_Type);
		if (!ReadDefinitions().contains(pair.m_Type))
		{
			CheckText(*pair.m_TextAsset);
			ReadDefinitions()[pair.m_Type] = engine::XmlElement::Parse(IncludeReader().Expand(pair.m_TextAsset->Text));
		}
	}
	RegisterCustomDesire("True",
	                     [](const FactoryDefs::Parameters&, BaseMemory&) { return std::make_unique<DesireTrue>(); });
}

void BrainTreeBuilder::RegisterCustomDesire(const std::string& inType,
                                            FactoryDefs::CreateDesireDelegate inCreateFunction)
{
	if (!m_Desires.emplace(inType, std::move(inCreateFunction)).second)
	{
		throw std::invalid_argument("Desire " + inType + " is already registered");
	}
}

void BrainTreeBuilder::RegisterCustomBehavior(const std::string& inType,
                                              FactoryDefs::CreateBehaviorDelegate inCreateFunction)
{
	if (!m_Behaviors.emplace(inType, std::move(inCreateFunction)).second)
	{
		throw std::invalid_argument("Behavior " + inType + " is already registered");
	}
}

std::unique_ptr<BrainTree::Behavior> BrainTreeBuilder::CreateBrainTree(GameDefs::EnemyType inType,
                                                                       BaseMemory& inMemory) const
{
	if (std::find(m_Types.begin(), m_Types.end(), inType) == m_Types.end())
	{
		return nullptr;
	}
	const engine::XmlElement& document = *ReadDefinitions().at(inType);
	if (document.Children.size() != 1)
	{
		throw std::invalid_argument("Invalid configuration file: More root elements!");
	}
	return CreateBehavior(document.Children.front(), inMemory);
}

std::unique_ptr<BrainTree::Behavior> BrainTreeBuilder::CreateBehavior(const engine::XmlElement& inElement,
                                                                      BaseMemory& inMemory) const
{
	CheckName(inElement, "Behavior");
	// Created even if the behaviour ignores them, so that errors in them are found.
	BrainTree::Desires desires;
	for (const engine::XmlElement& child : inElement.Children)
	{
		desires.push_back(CreateDesire(child, inMemory));
	}
	const std::string& type = TypeOf(inElement);
	if (type == "Selector")
	{
		return std::make_unique<BrainTree::BehaviorSelector>(std::move(desires));
	}
	if (type == "Parallel")
	{
		return std::make_unique<BrainTree::BehaviorParallel>(std::move(desires));
	}
	const auto found = m_Behaviors.find(type);
	if (found == m_Behaviors.end())
	{
		throw std::invalid_argument("Invalid/Unknown behavior: " + type);
	}
	return std::make_unique<BrainTree::BehaviorLeaf>(found->second(ParametersOf(inElement), inMemory));
}

std::unique_ptr<BrainTree::Desire> BrainTreeBuilder::CreateDesire(const engine::XmlElement& inElement,
                                                                  BaseMemory& inMemory) const
{
	CheckName(inElement, "Desire");
	if (inElement.Children.size() != 1)
	{
		throw std::invalid_argument("Invalid number of childs (has to be 1)!");
	}
	std::unique_ptr<BrainTree::Behavior> behavior = CreateBehavior(inElement.Children.front(), inMemory);
	const std::string& type = TypeOf(inElement);
	const auto found = m_Desires.find(type);
	if (found == m_Desires.end())
	{
		throw std::invalid_argument("Invalid/Unknown desire: " + type);
	}
	const std::string* description = inElement.Attribute("ParameterDescription");
	return std::make_unique<BrainTree::Desire>(description != nullptr ? *description : type,
	                                           found->second(ParametersOf(inElement), inMemory), std::move(behavior));
}
