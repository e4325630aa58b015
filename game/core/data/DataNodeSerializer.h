#pragma once

#include "game/core/data/DataNode.h"
#include "game/core/data/SerializableType.h"

namespace DataParsing
{

// Objects as data trees, one child for each field.
class DataNodeSerializer
{
public:
	// Named like the class unless there is a name.
	template <class T>
	static DataNode Serialize(const T& inObject, const std::string& inNodeName = {})
	{
		DataNode node(inNodeName.empty() ? SerializableType::Of<T>().Name() : inNodeName);
		SerializeToNode(node, inObject);
		return node;
	}
	template <class T>
	static void SerializeToNode(DataNode& outHolder, const T& inObject)
	{
		Write(outHolder, SerializableType::Of<T>(), &inObject);
	}

	// Fields without a child stay as they are.
	template <class T>
	static void Deserialize(T& outObject, const DataNode& inNode)
	{
		Read(SerializableType::Of<T>(), &outObject, inNode);
	}
	template <class T>
	static T Deserizalize(const DataNode& inNode)
	{
		T object;
		Deserialize(object, inNode);
		return object;
	}

private:
	static void Write(DataNode& outHolder, const SerializableType& inType, const void* inObject);
	static void Read(const SerializableType& inType, void* outObject, const DataNode& inNode);
};

} // namespace DataParsing
