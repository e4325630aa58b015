#include "engine/ui/Sprite.h"

#include "engine/core/DataFile.h"
#include "engine/render/Texture.h"

#include <algorithm>

namespace engine
{

namespace
{

// Content of a .sprite file. Without one, the whole texture is shown.
struct SpriteFile
{
	std::string Texture;
	Rect Part;
	UiMargins Border;
	UiMargins Padding;
	float PixelsPerUnit = 1.0f;

	static void Describe(RecordDescription<SpriteFile>& outRecord)
	{
		outRecord.Field("Texture", &SpriteFile::Texture);
		outRecord.Field("Part", &SpriteFile::Part);
		outRecord.Field("Border", &SpriteFile::Border);
		outRecord.Field("Padding", &SpriteFile::Padding);
		outRecord.Field("PixelsPerUnit", &SpriteFile::PixelsPerUnit);
	}
};

UiMargins Scale(const UiMargins& inMargins, float inFactor)
{
	return {inMargins.Left * inFactor, inMargins.Bottom * inFactor, inMargins.Right * inFactor,
	        inMargins.Top * inFactor};
}

Rect WholeOf(const Texture& inTexture)
{
	return {0.0f, 0.0f, static_cast<float>(inTexture.Width()), static_cast<float>(inTexture.Height())};
}

} // namespace

Sprite::Sprite(std::shared_ptr<engine::Texture> inTexture)
    : m_Texture(std::move(inTexture)), m_Part(WholeOf(*m_Texture))
{
}

Sprite::Sprite(std::shared_ptr<engine::Texture> inTexture, const Rect& inPart, const UiMargins& inBorder)
    : m_Texture(std::move(inTexture)), m_Part(inPart), m_Border(inBorder)
{
}

std::shared_ptr<Sprite> Sprite::LoadResource(const std::string& inPath)
{
	SpriteFile file;
	if (const std::optional<std::string> path = Resources::FindFile(inPath, {".sprite"}))
	{
		if (!DataFile::Read(*path, file))
		{
			return nullptr;
		}
	}
	std::shared_ptr<engine::Texture> texture =
	    Resources::Load<engine::Texture>(file.Texture.empty() ? inPath : file.Texture);
	if (texture == nullptr)
	{
		return nullptr;
	}
	// Repeating would blend in the opposite edge.
	texture->SetWrap(engine::Texture::WrapMode::Clamp);
	texture->SetIsPicture();
	auto sprite = std::make_shared<Sprite>(std::move(texture));
	sprite->m_Name = inPath.substr(inPath.rfind('/') + 1);
	sprite->m_Part = file.Part.Width > 0.0f ? file.Part : sprite->m_Part;
	sprite->m_Unit = 1.0f / std::max(file.PixelsPerUnit, 1e-3f);
	sprite->m_Border = Scale(file.Border, sprite->m_Unit);
	sprite->m_Padding = Scale(file.Padding, sprite->m_Unit);
	return sprite;
}

Vector2 Sprite::Size() const
{
	return {m_Part.Width * m_Unit + m_Padding.Left + m_Padding.Right,
	        m_Part.Height * m_Unit + m_Padding.Bottom + m_Padding.Top};
}

bool Sprite::HasBorder() const
{
	return m_Border.Left > 0.0f || m_Border.Bottom > 0.0f || m_Border.Right > 0.0f || m_Border.Top > 0.0f;
}

Rect Sprite::OuterUv() const
{
	const Rect whole = WholeOf(*m_Texture);
	return {m_Part.X / whole.Width, m_Part.Y / whole.Height, m_Part.Width / whole.Width, m_Part.Height / whole.Height};
}

} // namespace engine
