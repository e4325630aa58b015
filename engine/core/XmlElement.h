#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine
{

// An element of an XML text that is no scene and no template, with everything below it. Comments and texts between
// the elements are left out.
struct XmlElement
{
	std::string Name;
	std::vector<std::pair<std::string, std::string>> Attributes;
	std::vector<XmlElement> Children;

	// None when there is no such attribute.
	const std::string* Attribute(std::string_view inName) const;

	// The document, whose children are the outermost elements. Throws a DataError that names place and fault.
	static std::shared_ptr<const XmlElement> Parse(const std::string& inText);
};

} // namespace engine
