#pragma once

namespace engine
{

// How much the picture may cost, for the whole program. The player's settings write it.
struct RenderQuality
{
	enum class ShadowQuality
	{
		Slow, // level and doors only, brought up to date over several frames
		Hard,
		Soft
	};

	ShadowQuality Shadows = ShadowQuality::Soft;
	// How many point lights and spots reach a surface at most.
	int PixelLights = 4;
	bool HasEffects = true; // bloom and colour grading
	int Antialiasing = 4;   // samples a pixel; 1 is none
	int TextureLimit = 0;   // each step halves the width and height of textures that are loaded from now on
	int Anisotropy = 4;     // 1 is none
	bool WaitsForDisplay = true;

	static RenderQuality& Current();
	// Everything as cheap as it gets, for slow machines and drawing in software.
	static RenderQuality Low();
};

} // namespace engine
