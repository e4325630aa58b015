#pragma once

// Deserialization of components and records from data files, by reflection: which fields they have, and how values are
// read. Keep it out of headers that many files include.

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"

#include <algorithm>
#include <array>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

namespace engine
{

// A fault in a data file. The text names file and line.
class DataError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

// A value in a data file: an attribute, or an element with its own attributes and child elements.
class ValueSource
{
public:
	virtual ~ValueSource() = default;

	// Name and text of the attribute or element.
	virtual std::string Name() const = 0;
	virtual std::string Text() const = 0;
	virtual std::vector<std::string> MemberNames() const = 0;
	// Returns nullptr if the record has no such attribute or element.
	virtual std::unique_ptr<ValueSource> Member(std::string_view inName) const = 0;
	// The entries of a list, one element each.
	virtual std::vector<std::unique_ptr<ValueSource>> Entries() const = 0;
	// The object at the path in the text, relative to the component's own object; nullptr if the path is empty.
	virtual SceneObject* Object() const = 0;
	[[noreturn]] virtual void Fail(const std::string& inProblem) const = 0;
};

// Parse a value. For other types, add an overload of `ReadValue` beside the type.
void ReadValue(const ValueSource& inSource, bool& outValue);
void ReadValue(const ValueSource& inSource, int& outValue);
void ReadValue(const ValueSource& inSource, float& outValue);
void ReadValue(const ValueSource& inSource, double& outValue);
void ReadValue(const ValueSource& inSource, std::string& outValue);
void ReadValue(const ValueSource& inSource, Vector2& outValue);
void ReadValue(const ValueSource& inSource, Vector3& outValue);
void ReadValue(const ValueSource& inSource, Quaternion& outValue); // Euler degrees
void ReadValue(const ValueSource& inSource, Rect& outValue);
void ReadValue(const ValueSource& inSource, Color& outValue); // "#rrggbb", "#rrggbbaa" or four numbers
void ReadValue(const ValueSource& inSource, Curve& outValue); // "time value, time value"
void ReadValue(const ValueSource& inSource, Ref<SceneObject>& outValue);
// Any component, by its class: <m_Switched Object="Lamp" Component="Flicker"/>
void ReadValue(const ValueSource& inSource, Ref<Component>& outValue);

// A record: a plain struct with `static void Describe(engine::RecordDescription<Struct>& outRecord)`.
template <class Record>
class RecordDescription
{
public:
	RecordDescription(const ValueSource& inSource, Record& outValue) : m_Source(inSource), m_Value(outValue) {}

	template <class Base, class Value>
	requires std::is_base_of_v<Base, Record>
	void Field(const char* inName, Value Base::*inMember)
	{
		m_Known.emplace_back(inName);
		if (const std::unique_ptr<ValueSource> source = m_Source.Member(inName))
		{
			ReadValue(*source, m_Value.*inMember);
		}
	}

	// A list without an enclosing element: every child element of that name is an entry.
	template <class Base, class Value>
	requires std::is_base_of_v<Base, Record>
	void Entries(const char* inName, std::vector<Value> Base::*inMember)
	{
		m_Known.emplace_back(inName);
		for (const std::unique_ptr<ValueSource>& entry : m_Source.Entries())
		{
			if (entry->Name() == inName)
			{
				ReadValue(*entry, (m_Value.*inMember).emplace_back());
			}
		}
	}

	void RefuseUnknown() const
	{
		for (const std::string& name : m_Source.MemberNames())
		{
			if (std::find(m_Known.begin(), m_Known.end(), name) == m_Known.end())
			{
				m_Source.Fail("unknown field '" + name + "'");
			}
		}
	}

private:
	const ValueSource& m_Source;
	Record& m_Value;
	std::vector<std::string> m_Known;
};

template <class T>
requires requires(RecordDescription<T>& outRecord)
{
	T::Describe(outRecord);
}
void ReadValue(const ValueSource& inSource, T& outValue)
{
	RecordDescription<T> record(inSource, outValue);
	T::Describe(record);
	record.RefuseUnknown();
}

template <class T>
requires std::is_enum_v<T>
void ReadValue(const ValueSource& inSource, T& outValue)
{
	const std::string text = inSource.Text();
	const std::optional<T> value = EnumFromName<T>(text);
	if (!value)
	{
		inSource.Fail("'" + text + "' is not a " + std::string(EnumTypeName<T>()));
	}
	outValue = *value;
}

// The first component of type T on the object at the path.
template <class T>
requires(!std::is_same_v<T, SceneObject>) void ReadValue(const ValueSource& inSource, Ref<T>& outValue)
{
	SceneObject* object = inSource.Object();
	T* component = object != nullptr ? object->GetComponent<T>() : nullptr;
	if (object != nullptr && component == nullptr)
	{
		inSource.Fail("the object at '" + inSource.Text() + "' has no component of the kind that this field holds");
	}
	outValue = component;
}

// A resource by its path; nullptr if the path is empty.
template <class T>
void ReadValue(const ValueSource& inSource, std::shared_ptr<T>& outValue)
{
	const std::string path = inSource.Text();
	outValue = path.empty() ? nullptr : Resources::Load<T>(path);
	if (!path.empty() && outValue == nullptr)
	{
		inSource.Fail("there is no usable resource '" + path + "'");
	}
}

template <class T>
void ReadValue(const ValueSource& inSource, std::vector<T>& outValue)
{
	outValue.clear();
	for (const std::unique_ptr<ValueSource>& entry : inSource.Entries())
	{
		T value{};
		ReadValue(*entry, value);
		outValue.push_back(std::move(value));
	}
}

template <class T, std::size_t Count>
void ReadValue(const ValueSource& inSource, std::array<T, Count>& outValue)
{
	const std::vector<std::unique_ptr<ValueSource>> entries = inSource.Entries();
	if (entries.size() > Count)
	{
		inSource.Fail("at most " + std::to_string(Count) + " entries fit here");
	}
	for (std::size_t i = 0; i < entries.size(); ++i)
	{
		ReadValue(*entries[i], outValue[i]);
	}
}

namespace details
{
// References differ between instances and are read again for each; other values are parsed once per file.
template <class T>
    struct HoldsReferences : std::bool_constant < requires(RecordDescription<T>& outRecord)
{
	T::Describe(outRecord);
} > {};
template <class T>
struct HoldsReferences<Ref<T>> : std::true_type
{
};
template <class T>
struct HoldsReferences<std::vector<T>> : HoldsReferences<T>
{
};
template <class T, std::size_t Count>
struct HoldsReferences<std::array<T, Count>> : HoldsReferences<T>
{
};
} // namespace details

// Filled by the `Describe` function of a component class: the fields that data files may set, and the operations that
// animation events, clicks and messages may call by name.
class TypeDescription
{
public:
	explicit TypeDescription(ComponentType& outType) : m_Type(outType) {}

	template <class Class, class Value>
	void Field(const char* inName, Value Class::*inMember)
	{
		details::Field field;
		field.Name = inName;
		field.Read = [inMember](Component& outComponent, const ValueSource& inSource) {
			ReadValue(inSource, static_cast<Class&>(outComponent).*inMember);
		};
		if constexpr (!details::HoldsReferences<Value>::value)
		{
			field.Parse = [inMember](const ValueSource& inSource) {
				Value value{};
				ReadValue(inSource, value);
				return
				    [inMember, value](Component& outComponent) { static_cast<Class&>(outComponent).*inMember = value; };
			};
		}
		m_Type.m_Fields.push_back(std::move(field));
	}

	// A value with a setter, for example because listeners must be notified.
	template <class Class, class Value>
	void Field(const char* inName, void (Class::*inSetter)(Value))
	{
		details::Field field;
		field.Name = inName;
		field.Read = [inSetter](Component& outComponent, const ValueSource& inSource) {
			std::remove_cvref_t<Value> value{};
			ReadValue(inSource, value);
			(static_cast<Class&>(outComponent).*inSetter)(value);
		};
		m_Type.m_Fields.push_back(std::move(field));
	}

	template <class Class>
	void Operation(const char* inName, void (Class::*inMember)())
	{
		AddOperation(inName, [inMember](Component& inComponent, const OperationArgument&) {
			(static_cast<Class&>(inComponent).*inMember)();
		});
	}
	// The argument is a number or a text.
	template <class Class, class Argument>
	void Operation(const char* inName, void (Class::*inMember)(Argument))
	{
		AddOperation(inName, [inMember](Component& inComponent, const OperationArgument& inArgument) {
			if constexpr (std::is_arithmetic_v<Argument>)
			{
				(static_cast<Class&>(inComponent).*inMember)(static_cast<Argument>(inArgument.Number));
			}
			else
			{
				(static_cast<Class&>(inComponent).*inMember)(std::remove_cvref_t<Argument>(inArgument.Text));
			}
		});
	}

private:
	void AddOperation(const char* inName, std::function<void(Component&, const OperationArgument&)> inCall)
	{
		m_Type.m_Operations.push_back({inName, std::move(inCall)});
	}

	ComponentType& m_Type;
};

} // namespace engine
