#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <utility>

namespace engine
{

// The range of values for which EnumName works. Specialise it for enumerations that exceed it.
template <class E>
struct EnumRange
{
	static constexpr int MIN = -1;
	static constexpr int MAX = 126;
};

namespace details
{
// Enum reflection: the compiler spells the enumerators in the function's name, "... Values = {X::First, X::Second,
// (X)2}", with a cast for values without an enumerator. One function for all values compiles much faster than one for
// each.
template <class E, E... Values>
constexpr std::string_view SpelledValues()
{
	const std::string_view text = __PRETTY_FUNCTION__;
	return text.substr(text.find("Values = ") + 10);
}

constexpr std::string_view MemberName(std::string_view inSpelled)
{
	const std::string_view name = inSpelled.substr(inSpelled.rfind(':') + 1);
	const bool isNumber = name.find(')') != std::string_view::npos || name.front() <= '9';
	return isNumber ? std::string_view() : name;
}

template <class E, int... Offsets>
constexpr auto EnumeratorNames(std::integer_sequence<int, Offsets...>)
{
	std::array<std::string_view, sizeof...(Offsets)> names{};
	const std::string_view text = SpelledValues<E, static_cast<E>(EnumRange<E>::MIN + Offsets)...>();
	std::size_t start = 0;
	std::size_t end = 0;
	bool isDefined = false;
	for (std::string_view& name : names)
	{
		// The type's own name may contain commas in brackets.
		for (int depth = 0; depth > 0 || (text[end] != ',' && text[end] != '}' && text[end] != '>'); ++end)
		{
			const char letter = text[end];
			depth += letter == '(' || letter == '<' || letter == '{' ? 1 : 0;
			depth -= letter == ')' || letter == '>' || letter == '}' ? 1 : 0;
		}
		name = MemberName(text.substr(start, end - start));
		isDefined |= !name.empty();
		end += 2;
		start = end;
	}
	if (!isDefined)
	{
		throw "the enumeration is only declared: include the header that defines it"; // a compile error
	}
	return names;
}

template <class E>
inline constexpr auto
    ENUMERATOR_NAMES = EnumeratorNames<E>(std::make_integer_sequence<int, EnumRange<E>::MAX - EnumRange<E>::MIN + 1>());
} // namespace details

// The enumerator's name as in the code; empty for a value without an enumerator.
template <class E>
constexpr std::string_view EnumName(E inValue)
{
	const long long index = static_cast<long long>(inValue) - EnumRange<E>::MIN;
	const auto& names = details::ENUMERATOR_NAMES<E>;
	return index >= 0 && index < static_cast<long long>(names.size()) ? names[static_cast<std::size_t>(index)]
	                                                                  : std::string_view();
}

// Case-sensitive. Returns std::nullopt if there is no such enumerator.
template <class E>
constexpr std::optional<E> EnumFromName(std::string_view inName)
{
	const auto& names = details::ENUMERATOR_NAMES<E>;
	for (std::size_t i = 0; i < names.size() && !inName.empty(); ++i)
	{
		if (names[i] == inName)
		{
			return static_cast<E>(static_cast<int>(i) + EnumRange<E>::MIN);
		}
	}
	return std::nullopt;
}

// Visits all enumerators, sorted by value.
template <class E, class Visit>
constexpr void ForEachEnumerator(Visit inVisit)
{
	const auto& names = details::ENUMERATOR_NAMES<E>;
	for (std::size_t i = 0; i < names.size(); ++i)
	{
		if (!names[i].empty())
		{
			inVisit(static_cast<E>(static_cast<int>(i) + EnumRange<E>::MIN), names[i]);
		}
	}
}

template <class E>
constexpr std::string_view EnumTypeName()
{
	const std::string_view text = __PRETTY_FUNCTION__;
	const std::size_t start = text.find("E = ") + 4;
	const std::string_view name = text.substr(start, text.find_first_of(";]", start) - start);
	const std::size_t colon = name.rfind(':');
	return colon == std::string_view::npos ? name : name.substr(colon + 1);
}

} // namespace engine
