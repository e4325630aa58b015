#include "engine/window/ProgramStore.h"

#include "engine/window/ShaderText.h"

#include <array>
#include <map>
#include <memory>

namespace engine
{

namespace
{

constexpr const char* FEATURE_WORDS[] = {
    "SKINNED",       "TEXTURED",    "WORLD_UV",  "CUTOUT",      "LIT",        "SHADOWS",    "SOFT_SHADOWS",
    "LIGHTS",        "SPOTS",       "GLOSS",     "RIM",         "GLASS",      "SHINE",      "HELD",
    "TWO_SIDED",     "SEE_THROUGH", "PROJECTED", "OUTLINE",     "SILHOUETTE", "DEPTH_ONLY", "COAT",
    "CORNER_LIGHTS", "FILL",        "FOG",       "LIGHTMAPPED", "BAKED_SUN",  "MIRRORS",    "CORNER_MIRRORS",
    "BLENDED_LIGHT", "ADDED_LIGHT", "DYED"};

std::string DefineWords(std::uint32_t inFeatures)
{
	std::string defines;
	for (std::size_t i = 0; i < std::size(FEATURE_WORDS); ++i)
	{
		if ((inFeatures >> i & 1u) != 0)
		{
			defines += std::string("#define ") + FEATURE_WORDS[i] + "\n";
		}
	}
	if ((inFeatures & (GLOSS | RIM | GLASS | SHINE | MIRRORS)) != 0)
	{
		defines += "#define SHINY\n"; // looks different from different sides
	}
	return defines;
}

std::map<std::uint32_t, std::unique_ptr<SurfaceProgram>> g_Surfaces;
std::array<std::unique_ptr<GlProgram>, 2> g_Ribbons;

} // namespace

SurfaceProgram::SurfaceProgram(std::uint32_t inFeatures)
    : Program(ShaderText::SURFACE_VERTEX, ShaderText::SURFACE_FRAGMENT, DefineWords(inFeatures)),
      Extra(Program.Uniform("u_Extra")), TextureArea(Program.Uniform("u_TextureArea")),
      Projector(Program.Uniform("u_Projector")), LightmapWeights(Program.Uniform("u_LightmapWeights"))
{
}

const SurfaceProgram& ProgramStore::Surface(std::uint32_t inFeatures)
{
	std::unique_ptr<SurfaceProgram>& program = g_Surfaces[inFeatures];
	if (program == nullptr)
	{
		program = std::make_unique<SurfaceProgram>(inFeatures);
	}
	return *program;
}

const GlProgram& ProgramStore::Ribbon(bool inIsAdditive)
{
	std::unique_ptr<GlProgram>& program = g_Ribbons[inIsAdditive ? 1 : 0];
	if (program == nullptr)
	{
		program = std::make_unique<GlProgram>(ShaderText::RIBBON_VERTEX, ShaderText::RIBBON_FRAGMENT,
		                                      inIsAdditive ? "#define ADDITIVE\n" : "");
	}
	return *program;
}

void ProgramStore::Clear()
{
	g_Surfaces.clear();
	g_Ribbons = {};
}

} // namespace engine
