#include "engine/core/XmlValue.h"

#include "engine/core/DataFile.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

#include <algorithm>
#include <fstream>
#include <functional>
#include <sstream>

namespace engine
{

std::shared_ptr<const XmlDocument> XmlDocument::Load(const std::string& inFile)
{
	auto document = std::make_shared<XmlDocument>();
	document->File = inFile;
	std::ifstream stream(inFile, std::ios::binary);
	std::ostringstream text;
	text << stream.rdbuf();
	document->Text = std::move(text).str();
	const pugi::xml_parse_result result = document->Xml.load_buffer(document->Text.data(), document->Text.size());
	if (!result)
	{
		const auto end = document->Text.begin() + std::min<std::ptrdiff_t>(result.offset, document->Text.size());
		const auto line = std::count(document->Text.begin(), end, '\n') + 1;
		Log::Error(inFile + ":" + std::to_string(line) + ": " + result.description());
		return nullptr;
	}
	return document;
}

std::string XmlDocument::Locate(const pugi::xml_node& inNode) const
{
	const auto offset = std::max<std::ptrdiff_t>(inNode.offset_debug(), 0);
	const auto line = std::count(Text.begin(), Text.begin() + offset, '\n') + 1;
	return File + ":" + std::to_string(line) + ": ";
}

std::vector<std::string> XmlValue::MemberNames() const
{
	std::vector<std::string> names;
	for (const pugi::xml_attribute attribute : m_Node.attributes())
	{
		names.emplace_back(attribute.name());
	}
	for (const pugi::xml_node child : m_Node.children())
	{
		if (child.type() == pugi::node_element)
		{
			names.emplace_back(child.name());
		}
	}
	return names;
}

std::unique_ptr<ValueSource> XmlValue::Member(std::string_view inName) const
{
	const std::string name(inName);
	const pugi::xml_attribute attribute = m_Node.attribute(name.c_str());
	const pugi::xml_node child = attribute ? m_Node : m_Node.child(name.c_str());
	if (!attribute && !child)
	{
		return nullptr;
	}
	return std::make_unique<XmlValue>(m_Document, child, attribute, m_Holder, m_Depth);
}

std::vector<std::unique_ptr<ValueSource>> XmlValue::Entries() const
{
	if (m_Attribute)
	{
		Fail("a list needs one child element for each entry, not an attribute");
	}
	std::vector<std::unique_ptr<ValueSource>> entries;
	for (const pugi::xml_node child : m_Node.children())
	{
		if (child.type() == pugi::node_element)
		{
			entries.push_back(std::make_unique<XmlValue>(m_Document, child, pugi::xml_attribute(), m_Holder, m_Depth));
		}
	}
	return entries;
}

SceneObject* XmlValue::Object() const
{
	const std::string path = Text();
	if (path.empty() || m_Holder == nullptr)
	{
		return nullptr;
	}
	SceneObject* found = path.front() == '/' ? FindFromTop(path.substr(1)) : m_Holder->Find(path);
	if (found == nullptr)
	{
		Fail("there is no object at the path '" + path + "'");
	}
	return found;
}

void XmlValue::Fail(const std::string& inProblem) const
{
	throw DataError(m_Document.Locate(m_Node) + Name() + ": " + inProblem);
}

// Paths in scenes begin with the name of a root object. The single root of a template is not part of the path.
SceneObject* XmlValue::FindFromTop(const std::string& inPath) const
{
	SceneObject* top = m_Holder;
	for (int i = 0; i < m_Depth; ++i)
	{
		top = top->Parent();
	}
	if (m_Depth >= 0)
	{
		return top->Find(inPath);
	}
	const std::string first = inPath.substr(0, inPath.find('/'));
	for (SceneObject* root : m_Holder->Scene()->Roots())
	{
		if (root->Name() == first)
		{
			return root->Find(inPath.substr(std::min(first.size() + 1, inPath.size())));
		}
	}
	return nullptr;
}

bool DataFile::ReadWith(const std::string& inFile, const std::function<void(const ValueSource&)>& inRead)
{
	const std::shared_ptr<const XmlDocument> document = XmlDocument::Load(inFile);
	if (document == nullptr)
	{
		return false;
	}
	try
	{
		inRead(XmlValue(*document, document->Xml.document_element(), {}, nullptr, 0));
		return true;
	}
	catch (const DataError& error)
	{
		Log::Error(error.what());
		return false;
	}
}

} // namespace engine
