#include "engine/core/XmlElement.h"

#include "engine/core/Fields.h"

#include <pugixml.hpp>

#include <algorithm>

namespace engine
{

namespace
{

void ReadElement(const pugi::xml_node& inNode, XmlElement& outElement)
{
	outElement.Name = inNode.name();
	for (const pugi::xml_attribute& attribute : inNode.attributes())
	{
		outElement.Attributes.emplace_back(attribute.name(), attribute.value());
	}
	for (const pugi::xml_node& child : inNode.children())
	{
		if (child.type() == pugi::node_element)
		{
			ReadElement(child, outElement.Children.emplace_back());
		}
	}
}

} // namespace

const std::string* XmlElement::Attribute(std::string_view inName) const
{
	const auto found =
	    std::find_if(Attributes.begin(), Attributes.end(), [&](const auto& inPair) { return inPair.first == inName; });
	return found != Attributes.end() ? &found->second : nullptr;
}

std::shared_ptr<const XmlElement> XmlElement::Parse(const std::string& inText)
{
	pugi::xml_document document;
	const pugi::xml_parse_result result = document.load_string(inText.c_str());
	if (!result)
	{
		const auto line = std::count(inText.begin(), inText.begin() + result.offset, '\n') + 1;
		throw DataError("line " + std::to_string(line) + ": " + result.description());
	}
	const auto element = std::make_shared<XmlElement>();
	ReadElement(document, *element);
	return element;
}

} // namespace engine
