#include "engine/render/RenderQuality.h"

namespace engine
{

RenderQuality& RenderQuality::Current()
{
	static RenderQuality current;
	return current;
}

void RenderQuality::UsePreset(int inLevel)
{
	Shadows = inLevel > 0 ? ShadowQuality::Soft : ShadowQuality::Slow;
}

void RenderQuality::UseShaderLevel(int inLevel)
{
	constexpr int WITH_EFFECTS = 500;
	constexpr int WITH_MIRRORS = 700;
	constexpr int FINEST = 1000;
	HasEffects = inLevel >= WITH_EFFECTS;
	HasMirrors = inLevel >= WITH_MIRRORS;
	SavesOcclusion = inLevel < FINEST;
	Antialiasing = inLevel >= FINEST ? 4 : inLevel >= WITH_MIRRORS ? 2 : 1;
}

RenderQuality RenderQuality::Low()
{
	return {.Shadows = ShadowQuality::Slow,
	        .PixelLights = 0,
	        .HasEffects = false,
	        .HasFineMeshes = false,
	        .Antialiasing = 1,
	        .SkippedMips = 0,
	        .Anisotropy = 0,
	        .HasVSync = false,
	        .HasMirrors = false,
	        .HasOcclusion = false};
}

} // namespace engine
