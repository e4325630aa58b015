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
	        .PixelLights = 2,
	        .HasEffects = false,
	        .Antialiasing = 1,
	        .TextureLimit = 1,
	        .Anisotropy = 1,
	        .WaitsForDisplay = false};
}

} // namespace engine
