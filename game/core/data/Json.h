#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct JsonMember;

// A JSON value of any type. Integers and fractions stay distinct, and objects keep the order of their members.
class Json
{
public:
	using List = std::vector<Json>;
	using Object = std::vector<JsonMember>;

	// Limit for the parser, to prevent a stack overflow.
	static constexpr int MAX_DEPTH = 32;
	// Limit for the parser, per object. Lookups are linear, so that a text with thousands of members would block
	// everything else.
	static constexpr std::size_t MAX_MEMBERS = 1000;

	Json(); // null
	Json(bool inValue);
	Json(int inValue);
	Json(std::int64_t inValue);
	Json(double inValue);
	Json(const char* inText);
	Json(std::string inText);
	Json(List inEntries);
	Json(Object inMembers);
	template <class T>
	Json(const T*) = delete; // pointers would convert to bool

	// Returns nullopt if the text is not valid JSON or exceeds the limits above.
	static std::optional<Json> Parse(std::string_view inText);
	// Invalid UTF-8 is replaced.
	std::string Write() const;
	// Returns a string without quotes, and everything else as JSON.
	std::string ToText() const;

	bool IsNull() const { return std::holds_alternative<std::monostate>(m_Value); }
	// T is bool, std::int64_t, double, std::string, List or Object. Returns nullptr if the value is of another type.
	template <class T>
	const T* As() const
	{
		return std::get_if<T>(&m_Value);
	}
	template <class T>
	T* As()
	{
		return std::get_if<T>(&m_Value);
	}
	// Returns integers and fractions; nullopt for other types.
	std::optional<double> Number() const;

	// Returns the member of that name, or nullptr if there is no such member or this is no object.
	const Json* Find(std::string_view inName) const;
	// Adds a member or replaces its value. Null becomes an object first.
	void Set(std::string_view inName, Json inValue);

	bool operator==(const Json& inOther) const;

private:
	std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Object> m_Value;
};

struct JsonMember
{
	std::string Name;
	Json Value;

	bool operator==(const JsonMember& inOther) const { return Name == inOther.Name && Value == inOther.Value; }
};

// Here, because Clang can't destroy a list of members before it knows them.
inline Json::Json() = default;
inline Json::Json(bool inValue) : m_Value(inValue)
{
}
inline Json::Json(int inValue) : m_Value(std::int64_t{inValue})
{
}
inline Json::Json(std::int64_t inValue) : m_Value(inValue)
{
}
inline Json::Json(double inValue) : m_Value(inValue)
{
}
inline Json::Json(const char* inText) : m_Value(std::string(inText))
{
}
inline Json::Json(std::string inText) : m_Value(std::move(inText))
{
}
