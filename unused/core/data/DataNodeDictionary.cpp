/*
 * Converts data trees to nested dictionaries and lists by recursion, and back by visiting each
 * value with ObjectWriter. The way back keeps less type information: a tree holds texts, so
 * ToDictionary yields strings where FromDictionary was given numbers or booleans.
 */
#include "unused/core/data/DataNodeDictionary.h"

#include "game/core/text/TextValues.h"

#include <algorithm>
#include <iterator>

namespace DataParsing
{

namespace
{

DataObject ContentToDictionary(const DataNode& inNode)
{
	// Tested before IsList, so a list node without children gives its text or nothing, not an
	// empty list.
	if (inNode.Nodes.empty())
	{
		return inNode.Content ? DataObject{*inNode.Content} : DataObject{};
	}
	if (inNode.IsList)
	{
		DataList list;
		std::transform(inNode.begin(), inNode.end(), std::back_inserter(list), &ContentToDictionary);
		return {std::move(list)};
	}
	DataDictionary dictionary;
	for (const DataNode& child : inNode)
	{
		const std::string name = child.Name.value_or("");
		const auto old = std::find_if(dictionary.begin(), dictionary.end(),
		                              [&name](const auto& inEntry) { return inEntry.first == name; });
		if (old != dictionary.end())
		{
			// A later child replaces the value but keeps the first one's place: a=1, b=2, a=3
			// gives a=3, b=2. Children without a name share the key "".
			old->second = ContentToDictionary(child);
		}
		else
		{
			dictionary.emplace_back(name, ContentToDictionary(child));
		}
	}
	return {std::move(dictionary)};
}

// Adds the value as a child.
struct ObjectWriter
{
	DataNode& Parent;
	std::optional<std::string> Name;

	void operator()(std::monostate) const { Parent.AddString(Name, ""); }
	void operator()(const std::string& inValue) const { Parent.AddString(Name, inValue); }
	void operator()(bool inValue) const { Parent.AddBool(Name, inValue); }
	void operator()(int inValue) const { Parent.AddInt(Name, inValue); }
	void operator()(float inValue) const { Parent.AddFloat(Name, inValue); }
	void operator()(const DataList& inValue) const
	{
		// Elements are added to this new node, not to Parent, so the reference stays valid during
		// the loop.
		DataNode& list = Parent.AddNode(DataNode(Name, true));
		for (const DataObject& element : inValue)
		{
			std::visit(ObjectWriter{list, std::nullopt}, element.Value);
		}
	}
	void operator()(const DataDictionary& inValue) const
	{
		DataNode& record = Parent.AddNode(Name);
		for (const auto& [name, value] : inValue)
		{
			std::visit(ObjectWriter{record, name}, value.Value);
		}
	}
};

} // namespace

std::optional<DataDictionary> DataNodeDictionary::ToDictionary(const DataNode& inDataNode)
{
	DataObject object = ContentToDictionary(inDataNode);
	// A node without children isn't a dictionary either, so an empty dictionary doesn't survive
	// the way there and back.
	DataDictionary* dictionary = std::get_if<DataDictionary>(&object.Value);
	return dictionary != nullptr ? std::optional(std::move(*dictionary)) : std::nullopt;
}

DataNode DataNodeDictionary::FromDictionary(const DataDictionary& inDictionary)
{
	// ObjectWriter can only add children, so a temporary parent receives the tree, which is then
	// moved out.
	DataNode holder;
	ObjectWriter{holder, "rval"}(inDictionary);
	return std::move(holder.Nodes.front());
}

} // namespace DataParsing
