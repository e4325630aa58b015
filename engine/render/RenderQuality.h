#pragma once

namespace engine
{

// Graphics quality of the whole program, as chosen in the player's settings.
struct RenderQuality
{
	enum class ShadowQuality
	{
		Slow, // level and doors only, updated over several frames
		Soft
	};

	ShadowQuality Shadows = ShadowQuality::Soft;
	// Maximum number of per-pixel lights on a surface, treated as 2 to 4. With 0, lights are computed per vertex
	// (vertex lighting).
	int PixelLights = 4;
	bool HasEffects = true;      // bloom and colour grading
	bool HasFineMeshes = true;   // rounder built-in shapes; affects meshes read afterwards
	int Antialiasing = 4;        // MSAA samples per pixel; 1 disables it
	int SkippedMips = 0;         // each halves the width and height of textures
	int Anisotropy = 4;          // 1: off; 0: software rendering skips bilinear filtering
	bool HasVSync = true;        // vertical sync
	bool HasMirrors = true;      // per-pixel reflections; otherwise per vertex
	bool HasOcclusion = true;    // screen-space ambient occlusion (SSAO)
	bool SavesOcclusion = false; // leaves it out if the GPU has no time for it

	static RenderQuality& Current();

	// --- Presets for the levels in the player's settings ---
	// Level 0 to 2: slow shadows at level 0, soft ones otherwise.
	void UsePreset(int inLevel);
	// Shader level 300, 500, 700 or 1000: effects, reflections and antialiasing.
	void UseShaderLevel(int inLevel);

	// The cheapest settings, for slow machines and software rendering.
	static RenderQuality Low();
};

} // namespace engine
