#include "engine/window/TextureCache.h"

#include "engine/render/RenderQuality.h"
#include "engine/render/Texture.h"
#include "engine/window/Pixels.h"
#include "engine/window/PngFile.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

struct DeviceTexture
{
	GlTexture Texture;
	GlTexture Copy; // for render targets if NeedsCopies()
	int CopyVersion = 0;
	GlFramebuffer Framebuffer;
	GlRenderbuffer Depth;
	int Version = 0;
	bool HasMipmaps = false;
	int SkippedMips = 0; // quality settings at its last update
	int Anisotropy = 0;
	int Context = CurrentContext();
	bool IsTarget = false;
};

void SetSampling(const Texture& inTexture, bool inHasMipmaps)
{
	const GLint wrap = inTexture.Wrap() == Texture::WrapMode::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
	// In software rendering, bilinear filtering takes twice as long, and patterns do without it.
	const bool isSmooth =
	    inTexture.Filter() == Texture::FilterMode::Bilinear &&
	    !(inHasMipmaps && !inTexture.IsPicture() && RenderQuality::Current().Anisotropy < 1 && UsesSoftwareRenderer());
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isSmooth ? GL_LINEAR : GL_NEAREST);
	// Trilinear filtering: otherwise lines cross floors where the mip level changes.
	const GLint smooth = UsesSoftwareRenderer() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
	const GLint small = inHasMipmaps ? (isSmooth ? smooth : GL_NEAREST_MIPMAP_NEAREST)
	                    : isSmooth   ? GL_LINEAR
	                                 : GL_NEAREST;
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, small);
	const int anisotropy = RenderQuality::Current().Anisotropy;
	// In software rendering, anisotropic filtering of a single floor at a flat angle may take minutes.
	if (inHasMipmaps && !UsesSoftwareRenderer() && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic"))
	{
		glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, static_cast<float>(std::max(anisotropy, 1)));
	}
	if (inHasMipmaps)
	{
		// All mip levels have been uploaded; this only skips the finest ones.
		const int steps = static_cast<int>(std::log2(std::max(inTexture.Width(), inTexture.Height())));
		glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL,
		                inTexture.IsPicture() ? 0 : std::min(RenderQuality::Current().SkippedMips, steps));
	}
}

// glGenerateMipmap would do it too. But the software renderer then stalls at each level, and from then on at every
// change to a texture that was ever rendered into.
void UploadMipmaps(std::vector<std::uint8_t> inPixels, int inWidth, int inHeight)
{
	for (int step = 1; inWidth > 1 || inHeight > 1; ++step)
	{
		Pixels::Downsample(inPixels, inWidth, inHeight);
		glTexImage2D(GL_TEXTURE_2D, step, GL_RGBA8, inWidth, inHeight, 0, GL_RGBA, GL_UNSIGNED_BYTE, inPixels.data());
	}
}

// Returns whether the texture has mipmaps.
bool Upload(const Texture& inTexture)
{
	int width = inTexture.Width();
	int height = inTexture.Height();
	const std::uint8_t* pixels = inTexture.Pixels().empty() ? nullptr : inTexture.Pixels().data();
	std::vector<std::uint8_t> read;
	const bool isFile =
	    !inTexture.File().empty() && pixels == nullptr && PngFile::Read(inTexture.File(), width, height, read);
	if (isFile)
	{
		pixels = read.data();
	}
	const auto* target = dynamic_cast<const RenderTexture*>(&inTexture);
	const bool isSingle = target != nullptr && target->ColorFormat() == RenderTexture::Format::SingleChannel;
	const bool hasMipmaps = isFile && !inTexture.IsLightmap();
	// Before the upload: otherwise drivers allocate memory for mipmaps.
	SetSampling(inTexture, hasMipmaps);
	glTexImage2D(GL_TEXTURE_2D, 0, isSingle ? GL_R8 : GL_RGBA8, width, height, 0, isSingle ? GL_RED : GL_RGBA,
	             GL_UNSIGNED_BYTE, pixels);
	if (hasMipmaps)
	{
		UploadMipmaps(std::move(read), width, height);
	}
	return hasMipmaps;
}

// Returns nullptr before its first use, and after its context was destroyed.
DeviceTexture* FindPresent(const Texture& inTexture)
{
	auto* device = inTexture.DeviceData.Get<DeviceTexture>();
	return device != nullptr && device->Context == CurrentContext() ? device : nullptr;
}

// Uploads through the given texture unit, since the others may hold what the same draw call has already bound.
DeviceTexture& FindDevice(const Texture& inTexture, int inUnit = 0)
{
	DeviceTexture* device = FindPresent(inTexture);
	if (device == nullptr)
	{
		device = &inTexture.DeviceData.Make<DeviceTexture>();
	}
	const RenderQuality& quality = RenderQuality::Current();
	const bool isNew = device->Version != inTexture.Version();
	const bool hasNewQuality =
	    device->HasMipmaps && (device->SkippedMips != quality.SkippedMips || device->Anisotropy != quality.Anisotropy);
	if (isNew || hasNewQuality)
	{
		device->Version = inTexture.Version();
		device->SkippedMips = quality.SkippedMips;
		device->Anisotropy = quality.Anisotropy;
		glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(inUnit));
		glBindTexture(GL_TEXTURE_2D, device->Texture.Name());
		if (isNew)
		{
			device->HasMipmaps = Upload(inTexture);
		}
		else
		{
			SetSampling(inTexture, true);
		}
	}
	return *device;
}

} // namespace

void TextureCache::Bind(int inUnit, const Texture* inTexture)
{
	const DeviceTexture& device = FindDevice(inTexture != nullptr ? *inTexture : *Texture::White(), inUnit);
	glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(inUnit));
	glBindTexture(GL_TEXTURE_2D, device.CopyVersion != 0 ? device.Copy.Name() : device.Texture.Name());
}

void TextureCache::UploadRegion(const Texture& inTexture, int inX, int inY, int inWidth, int inHeight)
{
	DeviceTexture* device = FindPresent(inTexture);
	// If other changes are missing as well, or mipmaps are needed, the whole texture is uploaded at its next use.
	if (device == nullptr || device->Version != inTexture.Version() - 1 || device->HasMipmaps)
	{
		return;
	}
	device->Version = inTexture.Version();
	glActiveTexture(GL_TEXTURE0);
	glBindTexture(GL_TEXTURE_2D, device->Texture.Name());
	glPixelStorei(GL_UNPACK_ROW_LENGTH, inTexture.Width());
	const std::size_t first = static_cast<std::size_t>(inY) * inTexture.Width() + inX;
	glTexSubImage2D(GL_TEXTURE_2D, 0, inX, inY, inWidth, inHeight, GL_RGBA, GL_UNSIGNED_BYTE,
	                inTexture.Pixels().data() + first * 4);
	glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

GLuint TextureCache::FindFramebuffer(const RenderTexture& inTexture)
{
	DeviceTexture& device = FindDevice(inTexture);
	if (!device.IsTarget)
	{
		device.IsTarget = true;
		glBindFramebuffer(GL_FRAMEBUFFER, device.Framebuffer.Name());
		glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, device.Texture.Name(), 0);
		if (inTexture.HasDepth())
		{
			glBindRenderbuffer(GL_RENDERBUFFER, device.Depth.Name());
			glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, inTexture.Width(), inTexture.Height());
			glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, device.Depth.Name());
		}
	}
	return device.Framebuffer.Name();
}

void TextureCache::FinishRenderTarget(const RenderTexture& inTexture)
{
	if (!NeedsCopies())
	{
		return;
	}
	DeviceTexture& device = FindDevice(inTexture);
	if (device.CopyVersion != device.Version)
	{
		device.CopyVersion = device.Version;
		glActiveTexture(GL_TEXTURE0);
		glBindTexture(GL_TEXTURE_2D, device.Copy.Name());
		Upload(inTexture);
	}
	CopyTexture(device.Texture, device.Copy, inTexture.Width(), inTexture.Height());
}

} // namespace engine
