#include "engine/render/RenderQuality.h"

#include <algorithm>
#include <array>

namespace engine
{

RenderQuality& RenderQuality::Current()
{
	static RenderQuality current;
	return current;
}

void RenderQuality::UsePreset(int inLevel)
{
	struct Preset
	{
		ShadowQuality Shadows;
		float MinScreenHeight;
	};
	constexpr std::array PRESETS{Preset{ShadowQuality::Slow, 0.04f}, Preset{ShadowQuality::Soft, 0.01f},
	                             Preset{ShadowQuality::Soft, 0.0f}};
	const Preset& preset = PRESETS[static_cast<std::size_t>(std::clamp(inLevel, 0, 2))];
	Shadows = preset.Shadows;
	MinScreenHeight = preset.MinScreenHeight;
}

void RenderQuality::UseShaderLevel(int inLevel)
{
	constexpr int WITH_EFFECTS = 500;
	constexpr int WITH_MIRRORS = 700;
	constexpr int FINEST = 1000;
	HasEffects = inLevel >= WITH_EFFECTS;
	HasMirrors = inLevel >= WITH_MIRRORS;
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
	        .MinScreenHeight = 0.04f};
}

} // namespace engine
