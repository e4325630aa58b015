/*
 * Copies the fields of an object to child nodes of the same name and back. The templates in the
 * header supply the type description and an untyped pointer; Write and Read walk the described
 * fields and let FieldWriter or FieldReader handle each by its type.
 */
#include "unused/core/data/DataNodeSerializer.h"

#include <variant>

namespace DataParsing
{

namespace
{

struct FieldWriter
{
	DataNode& Holder;
	const std::string& Name;

	void operator()(const std::string* inField) const { Holder.AddString(Name, *inField); }
	void operator()(const bool* inField) const { Holder.AddBool(Name, *inField); }
	void operator()(const int* inField) const { Holder.AddInt(Name, *inField); }
	void operator()(const float* inField) const { Holder.AddFloat(Name, *inField); }
	void operator()(const EnumField& inField) const { Holder.AddString(Name, inField.Type->ToText(inField.Value())); }
	void operator()(const std::vector<int>* inField) const { Holder.AddIntArray(Name, *inField); }
	void operator()(const std::vector<float>* inField) const { Holder.AddFloatArray(Name, *inField); }
};

struct FieldReader
{
	const DataNode& Child;

	void operator()(std::string* outField) const { *outField = Child.Content.value_or(""); }
	void operator()(bool* outField) const { Child.ReadAsBool(*outField); }
	void operator()(int* outField) const { Child.ReadAsInt(*outField); }
	void operator()(float* outField) const { Child.ReadAsFloat(*outField); }
	void operator()(const EnumField& inField) const
	{
		// SetValue is called in any case, so the field becomes 0 if ReadAsEnum stores nothing.
		// Numbers are read straight into their field instead.
		int value = 0;
		Child.ReadAsEnum(*inField.Type, value);
		inField.SetValue(value);
	}
	// A child that can't be read as an array empties the list; the old elements don't stay.
	void operator()(std::vector<int>* outField) const
	{
		*outField = Child.ReadAsIntArray().value_or(std::vector<int>());
	}
	void operator()(std::vector<float>* outField) const
	{
		*outField = Child.ReadAsFloatArray().value_or(std::vector<float>());
	}
};

} // namespace

// Nothing checks that inObject really is of class inType; the caller must pass a matching pair.
void DataNodeSerializer::Write(DataNode& outHolder, const SerializableType& inType, const void* inObject)
{
	for (const SerializableField& field : inType.Fields())
	{
		// Of() is given a pointer that isn't const, hence the cast. FieldWriter only reads through
		// it.
		std::visit(FieldWriter{outHolder, field.Name}, field.Of(const_cast<void*>(inObject)));
	}
}

void DataNodeSerializer::Read(const SerializableType& inType, void* outObject, const DataNode& inNode)
{
	for (const SerializableField& field : inType.Fields())
	{
		if (const DataNode* child = inNode.FindNode(field.Name))
		{
			std::visit(FieldReader{*child}, field.Of(outObject));
		}
	}
}

} // namespace DataParsing
