/*
 * Builds, searches and reads a tree of nodes with an optional name, optional text and children.
 * Values are kept as text: the Add members format them into new children, and the ReadAs members
 * parse them back. The Find members look for a direct child by name and mostly pass it to the
 * matching ReadAs member; those that take a default return it when the child is missing or
 * unreadable. Vectors and quaternions are records with one child per component, arrays are lists
 * of unnamed children.
 */
#include "game/core/data/DataNode.h"

#include "game/core/text/TextValues.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <stdexcept>

namespace DataParsing
{

namespace
{

std::string OrEmpty(const std::optional<std::string>& inText)
{
	return inText.value_or("");
}

bool HasText(const std::optional<std::string>& inText)
{
	return inText && !inText->empty();
}

// Reads a child with one of the `ReadAs...` members, or returns the default.
template <class Value>
Value FindAs(const DataNode& inNode, DataNode::Id inId, bool (DataNode::*inRead)(Value&) const, const Value& inDefault)
{
	const DataNode* child = inNode.FindNode(inId);
	Value value{};
	// The result of the read decides, not the number: a child with the text 0 gives 0, one with
	// empty text gives the default.
	return child != nullptr && (child->*inRead)(value) ? value : inDefault;
}

template <class Value>
std::optional<std::vector<Value>> ReadArray(const DataNode& inNode, bool (DataNode::*inRead)(Value&) const)
{
	if (!inNode.IsList)
	{
		// Differs from an empty list, which gives an empty vector.
		return std::nullopt;
	}
	std::vector<Value> values;
	for (const DataNode& child : inNode)
	{
		// The result is ignored so that the elements keep their positions: 1, an empty text and 3
		// are read as {1, 0, 3}.
		Value value{};
		(child.*inRead)(value);
		values.push_back(value);
	}
	return values;
}

} // namespace

int DataNode::TotalCount() const
{
	// The node counts itself, so one with two childless children gives 3.
	int count = 1;
	for (const DataNode& child : Nodes)
	{
		count += child.TotalCount();
	}
	return count;
}

// Searches the direct children only, and the first match wins. An ID without a value finds the
// first unnamed child; an empty name is not the same as none.
DataNode* DataNode::FindNode(Id inId)
{
	const auto found =
	    std::find_if(Nodes.begin(), Nodes.end(), [inId](const DataNode& inChild) { return inChild.Name == inId; });
	return found != Nodes.end() ? &*found : nullptr;
}

DataNode& DataNode::AddNode(DataNode inNode)
{
	return Nodes.emplace_back(std::move(inNode));
}

DataNode& DataNode::SetNode(Id inId, DataNode inNode)
{
	// Otherwise the child would be stored under a name by which a search for inId can't find it.
	if (inNode.Name != inId)
	{
		throw std::invalid_argument("The node '" + OrEmpty(inNode.Name) + "' can't be set as '" +
		                            std::string(inId.value_or("")) + "'");
	}
	DataNode* old = FindNode(inId);
	// Overwrites the first match where it stands, which keeps its place among its siblings, and
	// leaves further children of that name alone.
	return old != nullptr ? *old = std::move(inNode) : AddNode(std::move(inNode));
}

void DataNode::DeleteNode(const DataNode& inNode)
{
	// Compares addresses, so the caller must pass the child itself and not an equal copy. The
	// caller's reference is dead once the child is removed.
	Nodes.remove_if([&inNode](const DataNode& inChild) { return &inChild == &inNode; });
}

void DataNode::DeleteNode(Id inId, bool inAll)
{
	for (auto child = Nodes.begin(); child != Nodes.end();)
	{
		if (child->Name != inId)
		{
			++child;
			continue;
		}
		// Continues from the returned iterator, since the one to the erased child is no longer
		// valid.
		child = Nodes.erase(child);
		if (!inAll)
		{
			return;
		}
	}
}

// Appends even if the name is taken, and FindNode then still returns the older child; SetNode is
// the one that replaces.
DataNode& DataNode::AddString(std::optional<std::string> inName, std::optional<std::string> inValue)
{
	DataNode& child = AddNode(std::move(inName));
	child.Content = std::move(inValue);
	return child;
}

DataNode& DataNode::AddBool(std::optional<std::string> inName, bool inValue)
{
	// Both spellings are among those that ReadAsBool accepts.
	return AddString(std::move(inName), inValue ? "True" : "False");
}

DataNode& DataNode::AddInt(std::optional<std::string> inName, int inValue)
{
	return AddString(std::move(inName), std::to_string(inValue));
}

DataNode& DataNode::AddFloat(std::optional<std::string> inName, float inValue)
{
	return AddString(std::move(inName), FloatToText(inValue));
}

DataNode& DataNode::AddIntArray(std::optional<std::string> inName, const std::vector<int>& inValues)
{
	DataNode& list = AddNode(DataNode(std::move(inName), true));
	for (const int value : inValues)
	{
		// Elements have no names, as ReadArray goes by their order alone.
		list.AddInt(std::nullopt, value);
	}
	return list;
}

DataNode& DataNode::AddFloatArray(std::optional<std::string> inName, const std::vector<float>& inValues)
{
	DataNode& list = AddNode(DataNode(std::move(inName), true));
	for (const float value : inValues)
	{
		list.AddFloat(std::nullopt, value);
	}
	return list;
}

DataNode& DataNode::AddVector(std::optional<std::string> inName, const engine::Vector3& inValue)
{
	DataNode& record = AddNode(std::move(inName));
	record.AddFloat("X", inValue.X);
	record.AddFloat("Y", inValue.Y);
	record.AddFloat("Z", inValue.Z);
	return record;
}

DataNode& DataNode::AddVector2D(std::optional<std::string> inName, engine::Vector2 inValue)
{
	DataNode& record = AddNode(std::move(inName));
	record.AddFloat("X", inValue.X);
	record.AddFloat("Y", inValue.Y);
	return record;
}

DataNode& DataNode::AddQuaternion(std::optional<std::string> inName, const engine::Quaternion& inValue)
{
	// AddVector creates X, Y and Z; W comes as the fourth, to match the count that
	// ReadAsQuaternion asks for.
	DataNode& record = AddVector(std::move(inName), {inValue.X, inValue.Y, inValue.Z});
	record.AddFloat("W", inValue.W);
	return record;
}

bool DataNode::ReadAsInt(int& outValue) const
{
	outValue = 0;
	return HasText(Content) && ParseInt(*Content, outValue);
}

bool DataNode::ReadAsFloat(float& outValue) const
{
	outValue = 0.0f;
	return HasText(Content) && ParseFloat(*Content, outValue);
}

bool DataNode::ReadAsBool(bool& outValue) const
{
	// Another spelling, such as TRUE, also leaves false in outValue; only the returned value tells
	// it from a real False.
	outValue = Content == "True" || Content == "true" || Content == "1";
	return outValue || Content == "False" || Content == "false" || Content == "0";
}

bool DataNode::ReadAsVector(engine::Vector3& outValue) const
{
	// Only the count is checked. A component that is missing or unreadable gets the default of
	// FindFloatValue, and the read still succeeds.
	const bool isVector = Count() == 3;
	outValue = {};
	if (isVector)
	{
		outValue = {FindFloatValue("X"), FindFloatValue("Y"), FindFloatValue("Z")};
	}
	return isVector;
}

bool DataNode::ReadAsVector2D(engine::Vector2& outValue) const
{
	const bool isVector = Count() == 2;
	outValue = {};
	if (isVector)
	{
		outValue = {FindFloatValue("X"), FindFloatValue("Y")};
	}
	return isVector;
}

bool DataNode::ReadAsQuaternion(engine::Quaternion& outValue) const
{
	const bool isQuaternion = Count() == 4;
	outValue = {};
	if (isQuaternion)
	{
		outValue = {FindFloatValue("X"), FindFloatValue("Y"), FindFloatValue("Z"), FindFloatValue("W")};
	}
	return isQuaternion;
}

bool DataNode::ReadAsEnum(const EnumType& inType, int& outValue) const
{
	outValue = 0;
	if (!HasText(Content))
	{
		// Missing or empty text fails silently, while unknown text is logged below.
		return false;
	}
	const std::optional<int> value = inType.Parse(*Content);
	if (!value)
	{
		engine::Log::Error("Can't parse " + *Content + " as " + std::string(inType.Name()));
	}
	outValue = value.value_or(0);
	return value.has_value();
}

std::optional<std::vector<int>> DataNode::ReadAsIntArray() const
{
	return ReadArray(*this, &DataNode::ReadAsInt);
}

std::optional<std::vector<float>> DataNode::ReadAsFloatArray() const
{
	return ReadArray(*this, &DataNode::ReadAsFloat);
}

std::optional<std::string> DataNode::FindValue(Id inId) const
{
	const DataNode* child = FindNode(inId);
	// An empty result means either that there is no such child or that it has no text.
	return child != nullptr ? child->Content : std::nullopt;
}

int DataNode::FindIntValue(Id inId, int inDefault) const
{
	return FindAs(*this, inId, &DataNode::ReadAsInt, inDefault);
}

float DataNode::FindFloatValue(Id inId, float inDefault) const
{
	return FindAs(*this, inId, &DataNode::ReadAsFloat, inDefault);
}

bool DataNode::FindBoolValue(Id inId, bool inDefault) const
{
	return FindAs(*this, inId, &DataNode::ReadAsBool, inDefault);
}

bool DataNode::TryFindIntValue(Id inId, int& outValue) const
{
	// Unlike FindIntValue, this lets the caller tell a stored 0 from a missing or unreadable
	// child.
	outValue = 0;
	const DataNode* child = FindNode(inId);
	return child != nullptr && child->ReadAsInt(outValue);
}

bool DataNode::TryFindFloatValue(Id inId, float& outValue) const
{
	outValue = 0.0f;
	const DataNode* child = FindNode(inId);
	return child != nullptr && child->ReadAsFloat(outValue);
}

engine::Vector3 DataNode::FindVectorValue(Id inId, const engine::Vector3& inDefault) const
{
	return FindAs(*this, inId, &DataNode::ReadAsVector, inDefault);
}

engine::Vector2 DataNode::FindVector2DValue(Id inId, engine::Vector2 inDefault) const
{
	return FindAs(*this, inId, &DataNode::ReadAsVector2D, inDefault);
}

engine::Quaternion DataNode::FindQuaternionValue(Id inId, const engine::Quaternion& inDefault) const
{
	return FindAs(*this, inId, &DataNode::ReadAsQuaternion, inDefault);
}

int DataNode::FindEnumValue(Id inId, const EnumType& inType, int inDefault) const
{
	const DataNode* child = FindNode(inId);
	int value = 0;
	// FindAs doesn't fit here, because ReadAsEnum needs the enum's type as well.
	return child != nullptr && child->ReadAsEnum(inType, value) ? value : inDefault;
}

std::vector<std::string> DataNode::FindStringList(Id inId) const
{
	std::vector<std::string> texts;
	const DataNode* list = FindNode(inId);
	// A missing child gives an empty result without a log entry; only a child that is not a list
	// is reported.
	if (list != nullptr && !list->IsList)
	{
		engine::Log::Error("Data node is not a list - id " + std::string(inId.value_or("")));
	}
	else if (list != nullptr)
	{
		for (const DataNode& element : *list)
		{
			// Elements without text become empty strings, so that the indices match those of the
			// list.
			texts.push_back(OrEmpty(element.Content));
		}
	}
	return texts;
}

void DataNode::FlushToLog() const
{
	engine::Log::Information(OrEmpty(Name) + " : " + OrEmpty(Content));
	for (const DataNode& child : Nodes)
	{
		child.FlushToLog();
	}
	// The children are logged between the two lines of their parent, so this one shows where the
	// node ends.
	engine::Log::Information("End " + OrEmpty(Name));
}

std::string DataNode::ToDebugString() const
{
	std::string text = "[";
	for (const DataNode& child : Nodes)
	{
		// Anything longer than the opening bracket means that an earlier child was written and a
		// comma is due.
		text += (text.size() > 1 ? ", " : "") + OrEmpty(child.Name) + "=" + OrEmpty(child.Content);
		for (const DataNode& grandchild : child)
		{
			text += grandchild.ToDebugString();
		}
	}
	return text + "]";
}

} // namespace DataParsing
