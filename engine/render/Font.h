#pragma once

#include "engine/maths/Shapes.h"

#include <memory>

namespace engine
{

class Texture;

// A character in the glyph atlas. Offsets are relative to the pen on the baseline, in pixels, y up.
struct Glyph
{
	Rect Place;
	Rect Uv;
	float Advance = 0.0f;
	// Atlas page, shared by many glyphs: white, with the shape in alpha. nullptr for blank characters.
	std::shared_ptr<Texture> Picture;
};

// A font in one size. Glyphs are rendered on first use.
class Font
{
public:
	virtual ~Font() = default;

	// Returns a placeholder for characters that the font lacks; see HasGlyph.
	virtual const Glyph& Find(char32_t inCharacter) = 0;
	virtual bool HasGlyph(char32_t inCharacter) = 0;
	virtual float Ascent() const = 0;
	virtual float Descent() const = 0; // negative
	virtual float LineHeight() const = 0;
};

} // namespace engine
