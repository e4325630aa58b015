#pragma once

#include "engine/core/TypeNames.h"
#include "game/core/data/EnumType.h"

#include <functional>
#include <memory>
#include <variant>
#include <vector>

namespace DataParsing
{

// Type-erased access to a field of any enumeration type.
struct EnumField
{
	const EnumType* Type;
	void* Place;
	int (*Get)(const void*);
	void (*Set)(void*, int);

	int Value() const { return Get(Place); }
	void SetValue(int inValue) const { Set(Place, inValue); }
};

// Pointer to the field of an object.
using FieldPointer = std::variant<std::string*, bool*, int*, float*, EnumField, std::vector<int>*, std::vector<float>*>;

struct SerializableField
{
	std::string Name;
	std::function<FieldPointer(void*)> Of;
};

// Runtime reflection of a class for data files. The class lists the fields to be stored, in order:
//
//     static void DescribeFields(DataParsing::SerializableType& outType)
//     {
//         outType.Add("m_Price", &Offer::m_Price);
//     }
class SerializableType
{
public:
	template <class T>
	static const SerializableType& Of()
	{
		static const SerializableType TYPE = Describe<T>();
		return TYPE;
	}

	const std::string& Name() const { return m_Name; }
	const std::vector<SerializableField>& Fields() const { return m_Fields; }
	std::shared_ptr<void> Make() const { return m_Make(); }

	template <class T, class Value>
	void Add(const char* inName, Value T::*inMember)
	{
		m_Fields.push_back(
		    {inName, [inMember](void* inObject) { return Point(static_cast<T*>(inObject)->*inMember); }});
	}

private:
	SerializableType() = default;

	template <class T>
	static SerializableType Describe()
	{
		SerializableType type;
		type.m_Name = engine::ShortTypeName(typeid(T));
		type.m_Make = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
		T::DescribeFields(type);
		return type;
	}

	template <class Value>
	static FieldPointer Point(Value& inField)
	{
		if constexpr (std::is_enum_v<Value>)
		{
			return EnumField{
			    &EnumType::Of<Value>(), &inField,
			    [](const void* inPlace) { return static_cast<int>(*static_cast<const Value*>(inPlace)); },
			    [](void* inPlace, int inValue) { *static_cast<Value*>(inPlace) = static_cast<Value>(inValue); }};
		}
		else
		{
			return &inField;
		}
	}

	std::string m_Name;
	std::vector<SerializableField> m_Fields;
	std::function<std::shared_ptr<void>()> m_Make;
};

// An object whose class is known only at run time.
struct SerializableObject
{
	const SerializableType* Type = nullptr;
	std::shared_ptr<void> Value;

	template <class T>
	static SerializableObject Of(T inValue)
	{
		return {&SerializableType::Of<T>(), std::make_shared<T>(std::move(inValue))};
	}
	// Returns nullptr if the object is of another class.
	template <class T>
	T* As() const
	{
		return Type == &SerializableType::Of<T>() ? static_cast<T*>(Value.get()) : nullptr;
	}
};

} // namespace DataParsing
