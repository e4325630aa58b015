#pragma once

#include "game/core/data/EnumType.h"

#include "engine/maths/Quaternion.h"

#include <list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace DataParsing
{

// A record, a list or a single value of any data file, as a tree. Every value is kept as text and read back with
// a default for whatever is missing or makes no sense, so that an old or damaged file costs single values only.
class DataNode
{
public:
	using Id = std::optional<std::string_view>;

	// What readers of foreign data accept, so that nobody can exhaust the stack.
	static constexpr int MAX_DEPTH = 500;

	std::optional<std::string> Name; // elements of a list have an empty one or none
	std::optional<std::string> Content;
	std::list<DataNode> Nodes; // their addresses stay while others come and go
	bool IsList = false;

	DataNode() = default;
	explicit DataNode(std::optional<std::string> inName, bool inIsList = false)
	    : Name(std::move(inName)), IsList(inIsList)
	{
	}

	int Count() const { return static_cast<int>(Nodes.size()); }
	// With everything below, this node included.
	int TotalCount() const;
	auto begin() { return Nodes.begin(); }
	auto end() { return Nodes.end(); }
	auto begin() const { return Nodes.begin(); }
	auto end() const { return Nodes.end(); }

	// The first child of that name, or none. Names are compared exactly.
	DataNode* FindNode(Id inId);
	const DataNode* FindNode(Id inId) const { return const_cast<DataNode*>(this)->FindNode(inId); }
	// Adds nothing, whatever its name says; callers test for none.
	DataNode* FindOrCreateNode(Id inId) { return FindNode(inId); }
	DataNode* operator[](Id inId) { return FindNode(inId); }
	const DataNode* operator[](Id inId) const { return FindNode(inId); }

	DataNode& AddNode(DataNode inNode);
	DataNode& AddNode(std::optional<std::string> inName) { return AddNode(DataNode(std::move(inName))); }
	// In place of the first child of that name, or at the end. Throws when the node is named differently.
	DataNode& SetNode(Id inId, DataNode inNode);
	void DeleteNode(const DataNode& inNode);
	void DeleteNode(Id inId, bool inAll = true);

	// --- Writing: each adds a child and returns it ---
	DataNode& AddString(std::optional<std::string> inName, std::optional<std::string> inValue);
	DataNode& AddBool(std::optional<std::string> inName, bool inValue);
	DataNode& AddInt(std::optional<std::string> inName, int inValue);
	DataNode& AddFloat(std::optional<std::string> inName, float inValue);
	DataNode& AddIntArray(std::optional<std::string> inName, const std::vector<int>& inValues);
	DataNode& AddFloatArray(std::optional<std::string> inName, const std::vector<float>& inValues);
	DataNode& AddVector(std::optional<std::string> inName, const engine::Vector3& inValue);
	DataNode& AddVector2D(std::optional<std::string> inName, engine::Vector2 inValue);
	DataNode& AddQuaternion(std::optional<std::string> inName, const engine::Quaternion& inValue);

	// --- Reading this node's own value: false, and the kind's zero value, when it makes no sense ---
	bool ReadAsInt(int& outValue) const;
	bool ReadAsFloat(float& outValue) const;
	bool ReadAsBool(bool& outValue) const;
	// Records whose number of children fits; their names are not checked.
	bool ReadAsVector(engine::Vector3& outValue) const;
	bool ReadAsVector2D(engine::Vector2& outValue) const;
	bool ReadAsQuaternion(engine::Quaternion& outValue) const;
	// Logs a text that is no member.
	bool ReadAsEnum(const EnumType& inType, int& outValue) const;
	template <class E, class = std::enable_if_t<std::is_enum_v<E>>>
	bool ReadAsEnum(E& outValue) const
	{
		int value = 0;
		const bool isRead = ReadAsEnum(EnumType::Of<E>(), value);
		outValue = static_cast<E>(value);
		return isRead;
	}
	// None when this is not a list.
	std::optional<std::vector<int>> ReadAsIntArray() const;
	std::optional<std::vector<float>> ReadAsFloatArray() const;

	// --- Reading a child by its name ---
	std::optional<std::string> FindValue(Id inId) const;
	int FindIntValue(Id inId, int inDefault = 0) const;
	float FindFloatValue(Id inId, float inDefault = 0.0f) const;
	bool FindBoolValue(Id inId, bool inDefault = false) const;
	bool TryFindIntValue(Id inId, int& outValue) const;
	bool TryFindFloatValue(Id inId, float& outValue) const;
	engine::Vector3 FindVectorValue(Id inId, const engine::Vector3& inDefault = {}) const;
	engine::Vector2 FindVector2DValue(Id inId, engine::Vector2 inDefault = {}) const;
	engine::Quaternion FindQuaternionValue(Id inId, const engine::Quaternion& inDefault) const;
	int FindEnumValue(Id inId, const EnumType& inType, int inDefault = 0) const;
	template <class E, class = std::enable_if_t<std::is_enum_v<E>>>
	E FindEnumValue(Id inId, E inDefault) const
	{
		return static_cast<E>(FindEnumValue(inId, EnumType::Of<E>(), static_cast<int>(inDefault)));
	}
	// The contents of a list's elements; an element without one gives an empty text.
	std::vector<std::string> FindStringList(Id inId) const;

	void FlushToLog() const;
	std::string ToDebugString() const;
};

} // namespace DataParsing
