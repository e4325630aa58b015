#pragma once

namespace engine
{

// How much the picture may cost, for the whole program. The player's settings write it.
struct RenderQuality
{
	enum class ShadowQuality
	{
		Slow, // level and doors only, brought up to date over several frames
		Soft
	};

	ShadowQuality Shadows = ShadowQuality::Soft;
	// How many lamps light every pixel of a surface; 2 to 4 have an effect. With 0 they only light its corners.
	int PixelLights = 4;
	bool HasEffects = true;    // bloom and colour grading
	bool HasFineMeshes = true; // round and with soft edges; counts for meshes that are read from now on
	int Antialiasing = 4;      // samples a pixel; 1 is none
	int SkippedMips = 0;       // each step halves the width and height of textures
	int Anisotropy = 4;        // 1 is none; with 0 patterns are not even smoothed where software draws
	bool HasVSync = true;
	bool HasMirrors = true; // every pixel of what shines mirrors its room, not just the corners of triangles
	// What takes up less of the picture's height is left out.
	float MinScreenHeight = 0.0f;

	static RenderQuality& Current();

	// --- Whole groups at once, as the levels of the player's settings choose them ---
	// 0 to 2: how much a picture may cost before anything is drawn in it.
	void UsePreset(int inLevel);
	// How much work a surface may be: 300, 500, 700 or 1000.
	void UseShaderLevel(int inLevel);

	// Everything as cheap as it gets, for slow machines and drawing in software.
	static RenderQuality Low();
};

} // namespace engine
