#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine
{

// An XML element with everything below it, for files that are neither scenes nor templates. Comments and text between
// the elements are skipped.
struct XmlElement
{
	std::string Name;
	std::vector<std::pair<std::string, std::string>> Attributes;
	std::vector<XmlElement> Children;

	// Returns nullptr if there is no such attribute.
	const std::string* Attribute(std::string_view inName) const;

	// Returns the document, whose children are the outermost elements. Throws a DataError with line and fault.
	static std::shared_ptr<const XmlElement> Parse(const std::string& inText);
};

} // namespace engine
