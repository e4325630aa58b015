#include "engine/render/RenderQuality.h"

namespace engine
{

RenderQuality& RenderQuality::Current()
{
	static RenderQuality current;
	return current;
}

RenderQuality RenderQuality::Low()
{
	return {.Shadows = ShadowQuality::Slow,
	        .PixelLights = 0,
	        .HasEffects = false,
	        .HasFineMeshes = false,
	        .Antialiasing = 1,
	        .TextureLimit = 0,
	        .Anisotropy = 0,
	        .WaitsForDisplay = false,
	        .HasMirrors = false,
	        .SmallestShare = 0.04f};
}

} // namespace engine
