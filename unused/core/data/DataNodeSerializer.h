#pragma once

#include "game/core/data/DataNode.h"
#include "unused/core/data/SerializableType.h"

namespace DataParsing
{

// Converts objects to data trees with one child per field, and back.
class DataNodeSerializer
{
public:
	// The node is named after the class, unless a name is given.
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

	// Fields without a matching child stay unchanged.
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
