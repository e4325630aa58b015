#include "game/core/data/TextFile.h"

#include "engine/core/Storage.h"
#include "engine/core/Unicode.h"

#include <stdexcept>

namespace DataParsing
{

std::string ReadTextFile(const std::string& inFileName)
{
	const std::optional<std::string> text = engine::Storage::Read(inFileName);
	if (!text)
	{
		throw std::runtime_error("Can't read the file " + inFileName);
	}
	return std::string(engine::StripBom(*text));
}

void WriteFile(const std::string& inFileName, std::string_view inContent)
{
	if (!engine::Storage::Write(inFileName, inContent))
	{
		throw std::runtime_error("Can't write the file " + inFileName);
	}
}

} // namespace DataParsing
