#pragma once

// Serialization of records as JSON objects. A record lists its members once for reading and writing, with their names
// in the text:
//
//     struct SafeSlot
//     {
//         int Id = 0;
//         int Rank = 0;
//         void Members(JsonMembers& ioMembers) { ioMembers("Id", Id)("Rank", Rank); }
//     };
//
//     const auto slot = JsonRecord::Parse<SafeSlot>(text);
//
// Members that the text lacks keep their values, and unknown members are ignored. A value of the wrong type throws a
// JsonError.

#include "engine/core/EnumNames.h"
#include "game/core/data/Json.h"
#include "game/core/data/OrderedMap.h"

#include <stdexcept>
#include <type_traits>

class JsonError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

// Reads the members of a record from an object, or writes them to one.
class JsonMembers
{
public:
	static JsonMembers From(const Json& inSource) { return JsonMembers(&inSource, nullptr); }
	static JsonMembers To(Json& outTarget) { return JsonMembers(nullptr, &outTarget); }

	template <class T>
	JsonMembers& operator()(const char* inName, T& ioValue);

private:
	JsonMembers(const Json* inSource, Json* outTarget) : m_Source(inSource), m_Target(outTarget) {}

	const Json* m_Source;
	Json* m_Target;
};

namespace JsonRecord
{

[[noreturn]] void Fail(const Json& inValue, std::string_view inExpected);

// --- Single values ---

void Read(const Json& inValue, bool& outValue);
// Fractions are rounded, halves to the even number.
void Read(const Json& inValue, int& outValue);
void Read(const Json& inValue, std::int64_t& outValue);
void Read(const Json& inValue, float& outValue);
void Read(const Json& inValue, double& outValue);
void Read(const Json& inValue, std::string& outValue);
inline void Read(const Json& inValue, Json& outValue)
{
	outValue = inValue;
}

template <class T>
requires std::is_constructible_v<Json, const T&> Json Write(const T& inValue)
{
	return Json(inValue);
}
Json Write(float inValue);

// Enumerations are read from numbers or names, and written as numbers.
template <class T>
requires std::is_enum_v<T>
void Read(const Json& inValue, T& outValue)
{
	if (const auto* name = inValue.As<std::string>())
	{
		const std::optional<T> member = engine::EnumFromName<T>(*name);
		outValue = member ? *member : (Fail(inValue, engine::EnumTypeName<T>()), T());
		return;
	}
	int number = 0;
	Read(inValue, number);
	outValue = static_cast<T>(number);
}
template <class T>
requires std::is_enum_v<T> Json Write(const T& inValue)
{
	return Json(static_cast<int>(inValue));
}

// --- Records, lists and maps of them ---

template <class T>
concept IsRecord = requires(T& ioRecord, JsonMembers& ioMembers)
{
	ioRecord.Members(ioMembers);
};

// Declared first, because they call each other.
template <IsRecord T>
void Read(const Json& inValue, T& outValue);
template <class T>
void Read(const Json& inValue, std::optional<T>& outValue);
template <class T>
void Read(const Json& inValue, std::vector<T>& outValue);
template <class T>
void Read(const Json& inValue, OrderedMap<T>& outValue);
template <IsRecord T>
Json Write(const T& inValue);
template <class T>
Json Write(const std::optional<T>& inValue);
template <class T>
Json Write(const std::vector<T>& inValue);
template <class T>
Json Write(const OrderedMap<T>& inValue);

template <IsRecord T>
void Read(const Json& inValue, T& outValue)
{
	if (inValue.As<Json::Object>() == nullptr)
	{
		Fail(inValue, "object");
	}
	JsonMembers members = JsonMembers::From(inValue);
	outValue.Members(members);
}
template <IsRecord T>
Json Write(const T& inValue)
{
	Json object{Json::Object()};
	JsonMembers members = JsonMembers::To(object);
	// `Members` changes nothing when it writes.
	const_cast<T&>(inValue).Members(members);
	return object;
}

template <class T>
void Read(const Json& inValue, std::optional<T>& outValue)
{
	Read(inValue, outValue.emplace());
}
template <class T>
Json Write(const std::optional<T>& inValue)
{
	return inValue ? Write(*inValue) : Json();
}

template <class T>
void Read(const Json& inValue, std::vector<T>& outValue)
{
	const auto* entries = inValue.As<Json::List>();
	if (entries == nullptr)
	{
		Fail(inValue, "list");
	}
	outValue.clear();
	for (const Json& entry : *entries)
	{
		T value{};
		Read(entry, value);
		outValue.push_back(std::move(value));
	}
}
template <class T>
Json Write(const std::vector<T>& inValue)
{
	Json::List entries;
	for (const auto& entry : inValue)
	{
		entries.push_back(Write(T(entry)));
	}
	return entries;
}

template <class T>
void Read(const Json& inValue, OrderedMap<T>& outValue)
{
	const auto* members = inValue.As<Json::Object>();
	if (members == nullptr)
	{
		Fail(inValue, "object");
	}
	outValue.Clear();
	for (const JsonMember& member : *members)
	{
		Read(member.Value, outValue[member.Name]);
	}
}
template <class T>
Json Write(const OrderedMap<T>& inValue)
{
	Json object{Json::Object()};
	for (const auto& [name, value] : inValue)
	{
		object.Set(name, Write(value));
	}
	return object;
}

// --- Texts ---

// Also throws a JsonError if the text is not valid JSON.
template <class T>
T Parse(std::string_view inText)
{
	const std::optional<Json> value = Json::Parse(inText);
	if (!value)
	{
		Fail(std::string(inText), "JSON text");
	}
	T result{};
	Read(*value, result);
	return result;
}

template <class T>
std::string ToText(const T& inValue)
{
	return Write(inValue).Write();
}

} // namespace JsonRecord

// A null member counts as missing, and null values are not written.
template <class T>
JsonMembers& JsonMembers::operator()(const char* inName, T& ioValue)
{
	if (m_Target != nullptr)
	{
		if (Json value = JsonRecord::Write(std::as_const(ioValue)); !value.IsNull())
		{
			m_Target->Set(inName, std::move(value));
		}
	}
	else if (const Json* member = m_Source->Find(inName); member != nullptr && !member->IsNull())
	{
		JsonRecord::Read(*member, ioValue);
	}
	return *this;
}

namespace JsonUtilities
{

// Converts any record to JSON text, and JSON text to a tree; null if the text is invalid.
template <class T>
std::string JsonSerialize(const T& inObject)
{
	return JsonRecord::Write(inObject).Write();
}
inline Json JsonDeserialize(std::string_view inText)
{
	return Json::Parse(inText).value_or(Json());
}

} // namespace JsonUtilities
