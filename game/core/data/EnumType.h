#pragma once

#include "engine/core/EnumNames.h"

#include <optional>
#include <string>
#include <string_view>

namespace DataParsing
{

// An enumeration as data files know it, for code that learns only at run time which one it reads.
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
	// The member's name, or the number where no member has it.
	std::string ToText(int inValue) const;
	// A member's exact name, a number, or several names with commas between them whose numbers are or-ed.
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
