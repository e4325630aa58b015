#pragma once

namespace engine
{

// Graphics quality of the whole program, as chosen in the player's settings.
struct RenderQuality
{
	enum class ShadowQuality
	{
		Slow, // level and doors only, updated over several frames
		Hard,
		Soft
	};

	ShadowQuality Shadows = ShadowQuality::Soft;
	// How many lamps light every pixel of a surface; 2 to 4 have an effect. With 0 they only light its corners.
	int PixelLights = 4;
	bool HasEffects = true;    // bloom and colour grading
	bool HasFineMeshes = true; // round and with soft edges; counts for meshes that are read from now on
	int Antialiasing = 4;      // MSAA samples per pixel; 1 disables it
	int SkippedMips = 0;       // each halves the width and height of textures
	int Anisotropy = 4;        // 1 is none; with 0 patterns are not even smoothed where software draws
	bool HasVSync = true;
	bool HasMirrors = true; // every pixel of what shines mirrors its room, not just the corners of triangles
	// Small-object culling: skips what is below this fraction of the image height.
	float MinScreenHeight = 0.0f;

	static RenderQuality& Current();

	// --- Presets for the levels in the player's settings ---
	// Level 0 to 2: shadows and small-object culling.
	void UsePreset(int inLevel);
	// Shader level 300, 500, 700 or 1000: effects, reflections and antialiasing.
	void UseShaderLevel(int inLevel);

	// The cheapest settings, for slow machines and software rendering.
	static RenderQuality Low();
};

} // namespace engine
