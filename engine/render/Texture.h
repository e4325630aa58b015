#pragma once

#include "engine/core/DeviceResource.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

// A texture from data/PATH.png, or from pixels made at run time. The file is only opened for its size and for
// rendering.
class Texture
{
public:
	enum class WrapMode
	{
		Repeat,
		Clamp
	};
	enum class FilterMode
	{
		Point,
		Bilinear
	};

	// Pixels are RGBA, bottom row first.
	Texture(int inWidth, int inHeight, std::vector<std::uint8_t> inPixels = {});
	Texture(const Texture&) = delete;
	Texture& operator=(const Texture&) = delete;
	virtual ~Texture();

	static std::shared_ptr<Texture> LoadResource(const std::string& inPath);
	// A single white pixel.
	static const std::shared_ptr<Texture>& White();

	// Empty for textures made at run time.
	const std::string& File() const { return m_File; }
	int Width() const;
	int Height() const;

	WrapMode Wrap() const { return m_Wrap; }
	void SetWrap(WrapMode inWrap) { m_Wrap = inWrap; }
	FilterMode Filter() const { return m_Filter; }

	// Lightmaps have no mipmaps, since neighbouring surfaces would bleed into each other.
	bool IsLightmap() const { return m_IsLightmap; }
	void SetForLightmap();

	// Icons and sprites keep their full resolution at every quality, unlike patterns on surfaces.
	bool IsPicture() const { return m_IsPicture; }
	void SetIsPicture() { m_IsPicture = true; }

	const std::vector<std::uint8_t>& Pixels() const { return m_Pixels; }
	// For changes in place. Every call counts as a change.
	std::vector<std::uint8_t>& ChangePixels();
	// Changes with every modification, so that the device can update its copy.
	int Version() const { return m_Version; }

	mutable DeviceResource DeviceData;

private:
	void ReadSize() const;

	std::string m_File;
	mutable int m_Width; // 0 until read from the file
	mutable int m_Height;
	int m_Version = 1;
	bool m_IsPicture = false;
	bool m_IsLightmap = false;
	WrapMode m_Wrap = WrapMode::Repeat;
	FilterMode m_Filter = FilterMode::Bilinear;
	std::vector<std::uint8_t> m_Pixels;
};

// Render texture: the render target of a camera.
class RenderTexture final : public Texture
{
public:
	enum class Format
	{
		Color,
		SingleChannel
	};

	RenderTexture(int inWidth, int inHeight, Format inFormat = Format::Color, bool inHasDepth = true);

	engine::RenderTexture::Format ColorFormat() const { return m_Format; }
	bool HasDepth() const { return m_HasDepth; }

private:
	Format m_Format;
	bool m_HasDepth;
};

} // namespace engine
