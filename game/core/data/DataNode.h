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

// Tree of records, lists and values from any data file. Values are stored as text and parsed on access, with a default
// if they are missing or invalid, so that an old or damaged file only loses single values.
class DataNode
{
public:
	using Id = std::optional<std::string_view>;

	// Limit for parsers of untrusted data, to prevent a stack overflow.
	static constexpr int MAX_DEPTH = 500;

	std::optional<std::string> Name; // empty or not set for list elements
	std::optional<std::string> Content;
	std::list<DataNode> Nodes; // a list, so that pointers to nodes stay valid
	bool IsList = false;

	DataNode() = default;
	explicit DataNode(std::optional<std::string> inName, bool inIsList = false)
	    : Name(std::move(inName)), IsList(inIsList)
	{
	}

	int Count() const { return static_cast<int>(Nodes.size()); }
	// Number of nodes in this tree, including this one.
	int TotalCount() const;
	auto begin() { return Nodes.begin(); }
	auto end() { return Nodes.end(); }
	auto begin() const { return Nodes.begin(); }
	auto end() const { return Nodes.end(); }

	// Returns the first child of exactly that name, or nullptr.
	DataNode* FindNode(Id inId);
	const DataNode* FindNode(Id inId) const { return const_cast<DataNode*>(this)->FindNode(inId); }
	DataNode* operator[](Id inId) { return FindNode(inId); }
	const DataNode* operator[](Id inId) const { return FindNode(inId); }

	DataNode& AddNode(DataNode inNode);
	DataNode& AddNode(std::optional<std::string> inName) { return AddNode(DataNode(std::move(inName))); }
	void DeleteNode(const DataNode& inNode);
	void DeleteNode(Id inId, bool inAll = true);

	// --- Writing: each adds a child and returns it ---
	DataNode& AddString(std::optional<std::string> inName, std::optional<std::string> inValue);
	DataNode& AddBool(std::optional<std::string> inName, bool inValue);
	DataNode& AddInt(std::optional<std::string> inName, int inValue);
	DataNode& AddFloat(std::optional<std::string> inName, float inValue);
	DataNode& AddVector(std::optional<std::string> inName, const engine::Vector3& inValue);
	DataNode& AddVector2D(std::optional<std::string> inName, engine::Vector2 inValue);

	// --- Reading this node's own value: returns false and sets a zero value if it is invalid ---
	bool ReadAsInt(int& outValue) const;
	bool ReadAsFloat(float& outValue) const;
	bool ReadAsBool(bool& outValue) const;
	// Check the number of children, but not their names.
	bool ReadAsVector(engine::Vector3& outValue) const;
	bool ReadAsVector2D(engine::Vector2& outValue) const;
	bool ReadAsQuaternion(engine::Quaternion& outValue) const;
	// Logs unknown names.
	bool ReadAsEnum(const EnumType& inType, int& outValue) const;
	template <class E, class = std::enable_if_t<std::is_enum_v<E>>>
	bool ReadAsEnum(E& outValue) const
	{
		int value = 0;
		const bool isRead = ReadAsEnum(EnumType::Of<E>(), value);
		outValue = static_cast<E>(value);
		return isRead;
	}

	// --- Reading a child by its name ---
	std::optional<std::string> FindValue(Id inId) const;
	int FindIntValue(Id inId, int inDefault = 0) const;
	float FindFloatValue(Id inId, float inDefault = 0.0f) const;
	bool TryFindIntValue(Id inId, int& outValue) const;
	engine::Vector2 FindVector2DValue(Id inId, engine::Vector2 inDefault = {}) const;
	int FindEnumValue(Id inId, const EnumType& inType, int inDefault = 0) const;
	template <class E, class = std::enable_if_t<std::is_enum_v<E>>>
	E FindEnumValue(Id inId, E inDefault) const
	{
		return static_cast<E>(FindEnumValue(inId, EnumType::Of<E>(), static_cast<int>(inDefault)));
	}

	void FlushToLog() const;
	std::string ToDebugString() const;

	// --- Not called yet ---
	// Despite its name, it creates nothing: callers test for nullptr.
	DataNode* FindOrCreateNode(Id inId) { return FindNode(inId); }
	// Replaces the first child of that name, or adds the node at the end. Throws if the node has another name.
	DataNode& SetNode(Id inId, DataNode inNode);
	DataNode& AddIntArray(std::optional<std::string> inName, const std::vector<int>& inValues);
	DataNode& AddFloatArray(std::optional<std::string> inName, const std::vector<float>& inValues);
	DataNode& AddQuaternion(std::optional<std::string> inName, const engine::Quaternion& inValue);
	// Return nullopt if this is not a list.
	std::optional<std::vector<int>> ReadAsIntArray() const;
	std::optional<std::vector<float>> ReadAsFloatArray() const;
	bool FindBoolValue(Id inId, bool inDefault = false) const;
	bool TryFindFloatValue(Id inId, float& outValue) const;
	engine::Vector3 FindVectorValue(Id inId, const engine::Vector3& inDefault = {}) const;
	engine::Quaternion FindQuaternionValue(Id inId, const engine::Quaternion& inDefault) const;
	// Returns the contents of a list's elements; an empty string for an element without content.
	std::vector<std::string> FindStringList(Id inId) const;
};

} // namespace DataParsing
