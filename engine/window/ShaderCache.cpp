#include "engine/window/ShaderCache.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/render/RenderQuality.h"
#include "engine/window/ShaderSource.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <memory>
#include <sstream>
#include <utility>
#include <vector>

namespace engine
{

namespace
{

constexpr const char* FEATURE_WORDS[] = {
    "SKINNED",       "TEXTURED",    "WORLD_UV",  "CUTOUT",        "LIT",        "SHADOWS",    "SOFT_SHADOWS",
    "LIGHTS",        "SPOTS",       "GLOSS",     "RIM",           "GLASS",      "SHINE",      "HELD",
    "TWO_SIDED",     "SEE_THROUGH", "PROJECTED", "OUTLINE",       "SILHOUETTE", "DEPTH_ONLY", "COAT",
    "VERTEX_LIGHTS", "FILL",        "FOG",       "LIGHTMAPPED",   "BAKED_SUN",  "MIRRORS",    "VERTEX_MIRRORS",
    "BLENDED_LIGHT", "ADDED_LIGHT", "DYED",      "VERTEX_SHADOWS"};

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
		defines += "#define SHINY\n"; // view-dependent shading
	}
	return defines;
}

std::map<std::uint32_t, std::unique_ptr<SurfaceProgram>> g_Surfaces;
std::array<std::unique_ptr<GlProgram>, 2> g_Ribbons;

// --- Shader precompilation ---

constexpr const char* LIST = "Settings/Surfaces";

std::vector<std::uint32_t> g_Listed;

std::string NameFeatures(std::uint32_t inFeatures)
{
	std::string names;
	for (std::size_t i = 0; i < std::size(FEATURE_WORDS); ++i)
	{
		names += (inFeatures >> i & 1u) != 0 ? std::string(FEATURE_WORDS[i]) + " " : "";
	}
	return names;
}

// The list is written for high quality; this converts an entry to the current one.
std::uint32_t AtPresentQuality(std::uint32_t inFeatures)
{
	const RenderQuality& quality = RenderQuality::Current();
	const auto exchange = [&inFeatures](std::uint32_t inFeature, std::uint32_t inCheaper) {
		inFeatures = (inFeatures & inFeature) != 0 ? (inFeatures & ~inFeature) | inCheaper : inFeatures;
	};
	using ShadowQuality = RenderQuality::ShadowQuality;
	if (quality.Shadows == ShadowQuality::Slow)
	{
		// Lightmaps already contain the sun's shadows.
		exchange(SHADOWS, (inFeatures & LIGHTMAPPED) != 0 ? 0u : VERTEX_SHADOWS);
	}
	exchange(SHADOWS, SHADOWS | SOFT_SHADOWS);
	exchange(LIGHTS, quality.PixelLights > 0 ? LIGHTS : VERTEX_LIGHTS);
	exchange(MIRRORS, quality.HasMirrors ? MIRRORS : VERTEX_MIRRORS);
	return inFeatures;
}

std::vector<std::uint32_t> ReadList()
{
	std::vector<std::uint32_t> list;
	std::istringstream lines(Resources::Text(LIST).value_or(""));
	for (std::string line; std::getline(lines, line);)
	{
		std::uint32_t features = 0;
		std::istringstream words(line);
		for (std::string word; words >> word;)
		{
			const auto found = std::find(std::begin(FEATURE_WORDS), std::end(FEATURE_WORDS), word);
			if (found == std::end(FEATURE_WORDS))
			{
				Log::Error("{}: unknown surface feature {}", LIST, word);
				continue;
			}
			features |= 1u << (found - std::begin(FEATURE_WORDS));
		}
		list.push_back(features);
	}
	return list;
}

} // namespace

SurfaceProgram::SurfaceProgram(std::uint32_t inFeatures)
    : Program(ShaderSource::SURFACE_VERTEX, ShaderSource::SURFACE_FRAGMENT, DefineWords(inFeatures)),
      Extra(Program.Uniform("u_Extra")), TextureArea(Program.Uniform("u_TextureArea")),
      Projector(Program.Uniform("u_Projector")), LightmapWeights(Program.Uniform("u_LightmapWeights"))
{
}

const SurfaceProgram& ShaderCache::Surface(std::uint32_t inFeatures)
{
	std::unique_ptr<SurfaceProgram>& program = g_Surfaces[inFeatures];
	if (program == nullptr)
	{
		Log::Debug("Shader compiled at first use: {}", NameFeatures(inFeatures));
		program = std::make_unique<SurfaceProgram>(inFeatures);
	}
	return *program;
}

void ShaderCache::PrecompileNext()
{
	if (g_Listed.empty())
	{
		g_Listed = ReadList();
	}
	// Checks the whole list each time: the player's settings arrive some frames after the first one, and may change at
	// any time.
	for (const std::uint32_t listed : g_Listed)
	{
		std::unique_ptr<SurfaceProgram>& program = g_Surfaces[AtPresentQuality(listed)];
		if (program == nullptr)
		{
			program = std::make_unique<SurfaceProgram>(AtPresentQuality(listed));
			return;
		}
	}
}

const GlProgram& ShaderCache::Billboard(bool inIsAdditive)
{
	std::unique_ptr<GlProgram>& program = g_Ribbons[inIsAdditive ? 1 : 0];
	if (program == nullptr)
	{
		program = std::make_unique<GlProgram>(ShaderSource::BILLBOARD_VERTEX, ShaderSource::BILLBOARD_FRAGMENT,
		                                      inIsAdditive ? "#define ADDITIVE\n" : "");
	}
	return *program;
}

void ShaderCache::Clear()
{
	g_Surfaces.clear();
	g_Ribbons = {};
}

} // namespace engine
