#pragma once

#include "engine/maths/Shapes.h"

#include <memory>

namespace engine
{

class Texture;

// One character's picture. Offsets count from the pen on the base line, in pixels, y up.
struct Glyph
{
	Rect Place;
	Rect Uv;
	float Advance = 0.0f;
	// White, with the shape in alpha. Many characters share one; none for a blank.
	std::shared_ptr<Texture> Picture;
};

// A typeface in one size, as the device draws it. Characters get their pictures when they are first asked for.
class Font
{
public:
	virtual ~Font() = default;

	// A character that the typeface lacks gives the picture of a missing one, and HasGlyph tells.
	virtual const Glyph& Find(char32_t inCharacter) = 0;
	virtual bool HasGlyph(char32_t inCharacter) = 0;
	virtual float Ascent() const = 0;
	virtual float Descent() const = 0; // below 0
	virtual float LineHeight() const = 0;
};

} // namespace engine
