#pragma once

#include "engine/render/Font.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace engine
{

// Glyph atlas: packs the images of characters into pages (texture atlas), row by row.
class GlyphAtlas
{
public:
	struct Slot
	{
		std::shared_ptr<Texture> Page;
		int X = 0;
		int Y = 0;
	};

	Slot Add(int inWidth, int inHeight);

	static constexpr int PAGE_SIZE = 1024;

private:
	std::vector<std::shared_ptr<Texture>> m_Atlas;
	int m_X = 0;
	int m_Y = PAGE_SIZE; // the first glyph opens the first page
	int m_RowHeight = 0;
};

// Fonts of the package fonts-play, cached by name and size.
class FontCache
{
public:
	FontCache();
	~FontCache();

	// Returns nullptr and logs an error if there is no such font.
	std::shared_ptr<Font> Open(const std::string& inName, int inPixels);

private:
	FT_LibraryRec_* m_Library = nullptr;
	GlyphAtlas m_Atlas;
	std::map<std::string, FT_FaceRec_*> m_Faces;
	std::map<std::pair<std::string, int>, std::shared_ptr<Font>> m_Fonts;
};

} // namespace engine
