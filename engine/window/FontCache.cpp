/*
 * Renders characters with FreeType when they are first asked for, and packs them into atlas pages
 * that all fonts of a cache share. Open keeps one font per name and size. Its Find draws a missing
 * glyph: it takes a slot from the GlyphAtlas, writes the coverage into the page's pixels and
 * uploads only that rectangle.
 */
#include "engine/window/FontCache.h"

#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "engine/window/TextureCache.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <unordered_map>

namespace engine
{

namespace
{

// Of the package fonts-play.
const std::string FONT_FOLDER = "/usr/share/fonts/truetype/play/";

// FreeType counts in 64ths of a pixel.
constexpr float UNIT = 1.0f / 64.0f;
// Gap between glyphs, so that neighbours do not bleed in.
constexpr int GAP = 2;

class FreeTypeFont final : public Font
{
public:
	FreeTypeFont(FT_Face inFace, int inPixels, GlyphAtlas& ioAtlas)
	    : m_Face(inFace), m_Pixels(inPixels), m_Atlas(ioAtlas)
	{
		// Has to come before the metrics are read, because the face only has those of its current
		// size.
		SelectSize();
		const FT_Size_Metrics& metrics = inFace->size->metrics;
		m_Ascent = static_cast<float>(metrics.ascender) * UNIT;
		m_Descent = static_cast<float>(metrics.descender) * UNIT;
		m_LineHeight = static_cast<float>(metrics.height) * UNIT;
	}

	// Glyphs that failed to load are cached as well, so that they are not tried again. References
	// stay valid while the map grows, because unordered_map does not move its elements.
	const Glyph& Find(char32_t inCharacter) override
	{
		const auto found = m_Glyphs.find(inCharacter);
		return found != m_Glyphs.end() ? found->second : m_Glyphs[inCharacter] = Draw(inCharacter);
	}
	bool HasGlyph(char32_t inCharacter) override { return FT_Get_Char_Index(m_Face, inCharacter) != 0; }
	float Ascent() const override { return m_Ascent; }
	float Descent() const override { return m_Descent; }
	float LineHeight() const override { return m_LineHeight; }

private:
	// All sizes of a font share its face, which has one size at a time.
	void SelectSize() const { FT_Set_Pixel_Sizes(m_Face, 0, static_cast<FT_UInt>(m_Pixels)); }

	Glyph Draw(char32_t inCharacter) const
	{
		SelectSize();
		Glyph glyph;
		if (FT_Load_Char(m_Face, inCharacter, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0)
		{
			return glyph;
		}
		const FT_GlyphSlot slot = m_Face->glyph;
		const FT_Bitmap& bitmap = slot->bitmap;
		const auto width = static_cast<int>(bitmap.width);
		const auto height = static_cast<int>(bitmap.rows);
		glyph.Advance = static_cast<float>(slot->advance.x) * UNIT;
		// bitmap_top is the height of the top row above the baseline, so that this gives the lower
		// edge: top 12 and height 15 give -3, below the baseline.
		glyph.Place = {static_cast<float>(slot->bitmap_left), static_cast<float>(slot->bitmap_top - height),
		               static_cast<float>(width), static_cast<float>(height)};
		// A space, for example, has an advance but no pixels, and takes no slot.
		if (width == 0 || height == 0)
		{
			return glyph;
		}
		const GlyphAtlas::Slot place = m_Atlas.Add(width, height);
		std::vector<std::uint8_t>& pixels = place.Page->ChangePixels();
		for (int row = 0; row < height; ++row)
		{
			// The bitmap begins with its top row, textures with the bottom row.
			const unsigned char* from = bitmap.buffer + (height - 1 - row) * bitmap.pitch;
			// Index of a pixel, not of a byte: X 5, Y 2 and row 1 give 3 * 1024 + 5 = 3077.
			const int to = (place.Y + row) * GlyphAtlas::PAGE_SIZE + place.X;
			for (int column = 0; column < width; ++column)
			{
				// Pages start out white and transparent, so that only alpha, the fourth byte, has
				// to be written.
				pixels[static_cast<std::size_t>(to + column) * 4 + 3] = from[column];
			}
		}
		TextureCache::UploadRegion(*place.Page, place.X, place.Y, width, height);
		constexpr float SIZE = GlyphAtlas::PAGE_SIZE;
		glyph.Uv = {static_cast<float>(place.X) / SIZE, static_cast<float>(place.Y) / SIZE,
		            static_cast<float>(width) / SIZE, static_cast<float>(height) / SIZE};
		glyph.Picture = place.Page;
		return glyph;
	}

	FT_Face m_Face;
	int m_Pixels;
	GlyphAtlas& m_Atlas;
	float m_Ascent = 0.0f;
	float m_Descent = 0.0f;
	float m_LineHeight = 0.0f;
	std::unordered_map<char32_t, Glyph> m_Glyphs;
};

} // namespace

GlyphAtlas::Slot GlyphAtlas::Add(int inWidth, int inHeight)
{
	// Begins a new row: at m_X 1000, a glyph 30 wide would need 1032 of 1024 pixels.
	if (m_X + inWidth + GAP > PAGE_SIZE)
	{
		m_X = 0;
		m_Y += m_RowHeight;
		m_RowHeight = 0;
	}
	// The first call always gets here, because m_Y starts at PAGE_SIZE. Without that,
	// m_Atlas.back() below would read an empty vector. Earlier pages are kept but get no more
	// glyphs.
	if (m_Y + inHeight + GAP > PAGE_SIZE)
	{
		std::vector<std::uint8_t> pixels(static_cast<std::size_t>(PAGE_SIZE) * PAGE_SIZE * 4, 255);
		for (std::size_t i = 3; i < pixels.size(); i += 4)
		{
			pixels[i] = 0;
		}
		m_Atlas.push_back(std::make_shared<Texture>(PAGE_SIZE, PAGE_SIZE, std::move(pixels)));
		m_X = 0;
		m_Y = 0;
		m_RowHeight = 0;
	}
	const Slot slot{m_Atlas.back(), m_X, m_Y};
	m_X += inWidth + GAP;
	// The tallest slot decides where the next row begins, so that rows do not overlap.
	m_RowHeight = std::max(m_RowHeight, inHeight + GAP);
	return slot;
}

FontCache::FontCache()
{
	FT_Init_FreeType(&m_Library);
}

FontCache::~FontCache()
{
	// This frees the faces too. Fonts hold a face and a reference to m_Atlas, so that they must
	// not draw new glyphs once the cache is gone.
	FT_Done_FreeType(m_Library);
}

std::shared_ptr<Font> FontCache::Open(const std::string& inName, int inPixels)
{
	// A failed font leaves a null entry, so that the next call tries again.
	std::shared_ptr<Font>& font = m_Fonts[{inName, inPixels}];
	if (font != nullptr)
	{
		return font;
	}
	FT_Face& face = m_Faces[inName];
	const std::string file = FONT_FOLDER + inName + ".ttf";
	if (face == nullptr && FT_New_Face(m_Library, file.c_str(), 0, &face) != 0)
	{
		Log::Error("There is no typeface '" + file + "'");
		return nullptr;
	}
	// Larger glyphs might not fit on a page of the atlas.
	font = std::make_shared<FreeTypeFont>(face, std::clamp(inPixels, 4, 400), m_Atlas);
	return font;
}

} // namespace engine
