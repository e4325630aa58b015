/*
 * Reads from an object's name the quality levels at which it exists. The text after the first
 * "###" is the tag; its G group lists levels by their first letters, so "Wall###[g:lmh]" gives
 * Low, Medium and High.
 */
#include "game/presentation/quality/LODDefs.h"

#include "engine/core/EnumNames.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>
#include <string>

namespace LODDefs
{

namespace
{

constexpr char GLOBAL_CATEGORY = 'G';

// Skips empty pieces.
std::vector<std::string_view> Split(std::string_view inText, std::string_view inSeparator)
{
	// The pieces are views into inText, which must outlive them.
	std::vector<std::string_view> pieces;
	while (!inText.empty())
	{
		const std::size_t end = std::min(inText.find(inSeparator), inText.size());
		if (end > 0)
		{
			pieces.push_back(inText.substr(0, end));
		}
		inText.remove_prefix(std::min(end + inSeparator.size(), inText.size()));
	}
	return pieces;
}

// Returns "HU" for "[A:XY][G:HU]".
std::string_view GetCategory(std::string_view inTag)
{
	const std::size_t start = std::min(inTag.find_first_not_of("[]"), inTag.size());
	// For a tag of brackets only, `end` wraps to 0. The maximum below then yields an empty text,
	// and the result is "A".
	const std::size_t end = inTag.find_last_not_of("[]") + 1;
	for (const std::string_view piece : Split(inTag.substr(start, std::max(end, start) - start), "]["))
	{
		if (piece.front() == GLOBAL_CATEGORY)
		{
			const std::size_t colon = piece.find(':');
			if (colon == std::string_view::npos)
			{
				throw std::out_of_range("Missing ':' in the LOD tag " + std::string(inTag));
			}
			// Stops at a second colon, if there is one: "G:HU:X" gives "HU".
			return piece.substr(colon + 1, piece.find(':', colon + 1) - colon - 1);
		}
	}
	return "A";
}

} // namespace

std::vector<LOD> GetLODs(std::string_view inName)
{
	const std::vector<std::string_view> pieces = Split(inName, "###");
	if (pieces.empty())
	{
		throw std::out_of_range("Can't read the LODs of an object without a name");
	}
	if (pieces.size() == 1)
	{
		return {LOD::Always};
	}
	std::string tag(pieces[1]);
	std::transform(tag.begin(), tag.end(), tag.begin(), [](unsigned char inLetter) { return std::toupper(inLetter); });
	const std::string_view letters = GetCategory(tag);
	std::vector<LOD> levels;
	for (const LOD level : {LOD::Always, LOD::Low, LOD::Medium, LOD::High, LOD::Ultra})
	{
		// Levels come out in the order of the enum, once each. Unknown letters are ignored, so the
		// list can be empty.
		if (letters.find(engine::EnumName(level).front()) != std::string_view::npos)
		{
			levels.push_back(level);
		}
	}
	return levels;
}

} // namespace LODDefs
