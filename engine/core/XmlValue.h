#pragma once

// XML parsing, internal to engine/core. Other code uses DataFile and ValueSource.

#include "engine/core/Fields.h"

#include <pugixml.hpp>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

// A parsed file with its text, which is needed for line numbers in errors.
struct XmlDocument
{
	std::string File;
	std::string Text;
	pugi::xml_document Xml;

	// Returns nullptr and logs an error if the file can't be parsed.
	static std::shared_ptr<const XmlDocument> Load(const std::string& inFile);
	std::string Locate(const pugi::xml_node& inNode) const;
};

// A value in an XML file: an attribute or an element.
class XmlValue final : public ValueSource
{
public:
	XmlValue(const XmlDocument& inDocument, pugi::xml_node inNode, pugi::xml_attribute inAttribute,
	         SceneObject* inHolder, int inDepth)
	    : m_Document(inDocument), m_Node(inNode), m_Attribute(inAttribute), m_Holder(inHolder), m_Depth(inDepth)
	{
	}

	std::string Name() const override { return m_Attribute ? m_Attribute.name() : m_Node.name(); }
	std::string Text() const override { return m_Attribute ? m_Attribute.value() : m_Node.text().get(); }
	std::vector<std::string> MemberNames() const override;
	std::unique_ptr<ValueSource> Member(std::string_view inName) const override;
	std::vector<std::unique_ptr<ValueSource>> Entries() const override;
	SceneObject* Object() const override;
	[[noreturn]] void Fail(const std::string& inProblem) const override;

private:
	SceneObject* FindFromTop(const std::string& inPath) const;

	const XmlDocument& m_Document;
	pugi::xml_node m_Node;
	pugi::xml_attribute m_Attribute;
	SceneObject* m_Holder;
	int m_Depth; // holder's depth below the template's root; -1 in scenes
};

} // namespace engine
