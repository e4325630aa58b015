#pragma once

#include "engine/window/GlObject.h"

namespace engine
{

class RenderTexture;
class Texture;

// Brings textures to the graphics card when they are first used, and their changes later.
class TextureCache
{
public:
	// None is white.
	static void Bind(int inUnit, const Texture* inTexture);
	// After a change of its pixels in this part alone. A whole page of letters would take milliseconds.
	static void SendPart(const Texture& inTexture, int inX, int inY, int inWidth, int inHeight);
	// What a camera draws into to fill the texture.
	static GLuint FindFramebuffer(const RenderTexture& inTexture);
	// After each camera that drew into it.
	static void FinishPicture(const RenderTexture& inTexture);
};

} // namespace engine
