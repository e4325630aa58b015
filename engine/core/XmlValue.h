#pragma once

// How XML files are read. For the sources of this folder: everybody else reads through DataFile and ValueSource.

#include "engine/core/Fields.h"

#include <pugixml.hpp>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

// A parsed file and its text, from which lines are counted when something is wrong.
struct XmlDocument
{
	std::string File;
	std::string Text;
	pugi::xml_document Xml;

	// None, and one logged error, when it cannot be read.
	static std::shared_ptr<const XmlDocument> Load(const std::string& inFile);
	std::string Locate(const pugi::xml_node& inNode) const;
};

// One value of a file: an attribute, or an element.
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
	int m_Depth; // of the holder below the top of its file; -1 in a scene
};

} // namespace engine
