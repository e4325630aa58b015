#pragma once

#include "engine/core/EnumNames.h"

#include <optional>
#include <string>
#include <string_view>

namespace DataParsing
{

// Runtime reflection of an enumeration, for code that reads data files and learns its type only at run time.
class EnumType
{
public:
	template <class E>
	static const EnumType& Of()
	{
		static constexpr EnumType TYPE(
		    engine::EnumTypeName<E>(), [](int inValue) { return engine::EnumName(static_cast<E>(inValue)); },
		    [](std::string_view inName) {
			    const std::optional<E> value = engine::EnumFromName<E>(inName);
			    return value ? std::optional(static_cast<int>(*value)) : std::nullopt;
		    });
		return TYPE;
	}

	std::string_view Name() const { return m_Name; }
	// Returns the member's name, or the number if no member has it.
	std::string ToText(int inValue) const;
	// Accepts a member's exact name, a number, or several names separated by commas, which are combined by OR. Returns
	// nullopt for anything else.
	std::optional<int> Parse(std::string_view inText) const;

private:
	using NameOf = std::string_view (*)(int);
	using ValueOf = std::optional<int> (*)(std::string_view);

	constexpr EnumType(std::string_view inName, NameOf inNameOf, ValueOf inValueOf)
	    : m_Name(inName), m_NameOf(inNameOf), m_ValueOf(inValueOf)
	{
	}

	std::string_view m_Name;
	NameOf m_NameOf;
	ValueOf m_ValueOf;
};

} // namespace DataParsing
