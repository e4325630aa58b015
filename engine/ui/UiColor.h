#pragma once

#include "engine/maths/Shapes.h"

#include <optional>
#include <string_view>

namespace engine
{

class ValueSource;

// A colour that data files may also call by its name in data/UI/Screens.colors, so that all screens share their
// colours: Color="Police", or Color="Police 0.5" for half of its alpha. Others stand as "#rrggbb", "#rrggbbaa" or four
// numbers.
struct UiColor : Color
{
	UiColor() = default;
	UiColor(const Color& inColor) : Color(inColor) {}

	static std::optional<UiColor> Find(std::string_view inName);
	// A name, or the digits after a "#"; none when it is neither.
	static std::optional<Color> Read(std::string_view inText);
};
void ReadValue(const ValueSource& inSource, UiColor& outValue);

} // namespace engine
