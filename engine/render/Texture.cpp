#include "engine/render/Texture.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"

#include <algorithm>
#include <array>
#include <fstream>

namespace engine
{

namespace
{

struct Size
{
	int Width = 0;
	int Height = 0;
};

// A PNG file begins with an 8-byte signature and the header chunk, whose data starts with width and height.
Size ReadPngSize(const std::string& inFile)
{
	std::array<unsigned char, 24> head{};
	std::ifstream stream(inFile, std::ios::binary);
	stream.read(reinterpret_cast<char*>(head.data()), head.size());
	if (!stream || head[1] != 'P' || head[2] != 'N' || head[3] != 'G')
	{
		return {};
	}
	const auto number = [&head](std::size_t inPlace) {
		return head[inPlace] << 24 | head[inPlace + 1] << 16 | head[inPlace + 2] << 8 | head[inPlace + 3];
	};
	return {number(16), number(20)};
}

} // namespace

Texture::Texture(int inWidth, int inHeight, std::vector<std::uint8_t> inPixels)
    : m_Width(inWidth), m_Height(inHeight), m_Pixels(std::move(inPixels))
{
}

Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::LoadResource(const std::string& inPath)
{
	const std::optional<std::string> file = Resources::FindFile(inPath, {".png"});
	if (!file)
	{
		return nullptr;
	}
	auto texture = std::make_shared<Texture>(0, 0);
	texture->m_File = *file;
	return texture;
}

void Texture::ReadSize() const
{
	if (m_Width != 0 || m_File.empty())
	{
		return;
	}
	const Size size = ReadPngSize(m_File);
	if (size.Width <= 0 || size.Height <= 0)
	{
		Log::Error("The texture " + m_File + " can't be read");
	}
	m_Width = std::max(size.Width, 1);
	m_Height = std::max(size.Height, 1);
}

int Texture::Width() const
{
	ReadSize();
	return m_Width;
}

int Texture::Height() const
{
	ReadSize();
	return m_Height;
}

const std::shared_ptr<Texture>& Texture::White()
{
	static const auto white = std::make_shared<Texture>(1, 1, std::vector<std::uint8_t>{255, 255, 255, 255});
	return white;
}

void Texture::SetForLightmap()
{
	m_IsLightmap = true;
	m_Wrap = WrapMode::Clamp;
}

std::vector<std::uint8_t>& Texture::ChangePixels()
{
	++m_Version;
	return m_Pixels;
}

RenderTexture::RenderTexture(int inWidth, int inHeight, Format inFormat, bool inHasDepth)
    : Texture(inWidth, inHeight), m_Format(inFormat), m_HasDepth(inHasDepth)
{
	SetWrap(WrapMode::Clamp);
}

} // namespace engine
