#pragma once

#include "engine/window/GlObject.h"

namespace engine
{

class RenderTexture;
class Texture;

// Uploads textures with their mipmaps to the GPU on first use, and again after changes.
class TextureCache
{
public:
	// nullptr binds white.
	static void Bind(int inUnit, const Texture* inTexture);
	// Call it after changing only this part of the pixels. Uploading a whole page of the glyph atlas would take
	// milliseconds.
	static void UploadRegion(const Texture& inTexture, int inX, int inY, int inWidth, int inHeight);
	// Returns the framebuffer with which cameras render into the texture.
	static GLuint FindFramebuffer(const RenderTexture& inTexture);
	// Call it after each camera that has rendered into the texture.
	static void FinishRenderTarget(const RenderTexture& inTexture);
};

} // namespace engine
