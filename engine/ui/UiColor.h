#pragma once

#include "engine/maths/Shapes.h"

#include <optional>
#include <string_view>

namespace engine
{

class ValueSource;

// A colour that data files can also refer to by its name in data/UI/Screens.colors, so that all screens share a
// palette: Color="Police", or Color="Police 0.5" for half of its alpha. Other notations are "#rrggbb", "#rrggbbaa" and
// four numbers.
struct UiColor : Color
{
	UiColor() = default;
	UiColor(const Color& inColor) : Color(inColor) {}

	static std::optional<UiColor> Find(std::string_view inName);
	// Accepts a name, or "#" with hexadecimal digits. Returns nullopt for anything else.
	static std::optional<Color> Read(std::string_view inText);
};
void ReadValue(const ValueSource& inSource, UiColor& outValue);

} // namespace engine
