#pragma once

#include "engine/core/DeviceResource.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

// A picture that materials and screens show: data/PATH.png, or pixels made at run time. The file is only opened when
// somebody asks for the size, and by the device that draws.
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

	// Four bytes a pixel: red, green, blue, alpha; the lowest row first.
	Texture(int inWidth, int inHeight, std::vector<std::uint8_t> inPixels = {});
	Texture(const Texture&) = delete;
	Texture& operator=(const Texture&) = delete;
	virtual ~Texture();

	static std::shared_ptr<Texture> LoadResource(const std::string& inPath);
	// One pixel of white.
	static const std::shared_ptr<Texture>& White();

	// Empty for a texture that was made at run time.
	const std::string& File() const { return m_File; }
	int Width() const;
	int Height() const;

	WrapMode Wrap() const { return m_Wrap; }
	void SetWrap(WrapMode inWrap) { m_Wrap = inWrap; }
	FilterMode Filter() const { return m_Filter; }

	// Many surfaces share it side by side, so it has no smaller copies for the distance: they would mix them.
	bool IsLightmap() const { return m_IsLightmap; }
	void SetForLightmap();

	// It shows something, as on screens, rather than a pattern: it stays sharp at every quality.
	bool IsPicture() const { return m_IsPicture; }
	void SetIsPicture() { m_IsPicture = true; }

	const std::vector<std::uint8_t>& Pixels() const { return m_Pixels; }
	// For changing them in place; whoever asks has changed them.
	std::vector<std::uint8_t>& ChangePixels();
	// Counts the changes of the pixels, so that the device notices them.
	int Version() const { return m_Version; }

	mutable DeviceResource DeviceData;

private:
	void ReadSize() const;

	std::string m_File;
	mutable int m_Width; // 0 until a file is asked
	mutable int m_Height;
	int m_Version = 1;
	bool m_IsPicture = false;
	bool m_IsLightmap = false;
	WrapMode m_Wrap = WrapMode::Repeat;
	FilterMode m_Filter = FilterMode::Bilinear;
	std::vector<std::uint8_t> m_Pixels;
};

// A texture that cameras draw into.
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
