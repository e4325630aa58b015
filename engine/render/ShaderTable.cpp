#include "engine/render/ShaderTable.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <functional>
#include <set>
#include <string>

namespace engine
{

namespace
{

constexpr ShaderTraits SHADERS[] = {
    {"Lit", "Opaque", 2000, ShaderBlend::None, true, false},
    // For rooms whose light changes: blends up to five lightmaps "_LightMap0", "_LightMap1" and so on, with the weights
    // "_Weight0", "_Weight1" and so on, instead of using the scene's. As long as no weight is set, only the first is
    // used.
    {"LitBlended", "Opaque", 2000, ShaderBlend::None, true, false},
    {"Unlit", "Opaque", 2000, ShaderBlend::None, false, false},
    // A highlight sweeps over the surface every few seconds: "_EmmisiveColor", "_Shiness", "_TimeMul", "_Delay".
    {"Shine", "Opaque", 2000, ShaderBlend::None, true, false},
    {"Decal", "Transparent", 2900, ShaderBlend::Alpha, true, false},
    // A decal mesh that was cut out of its surface. Its vertex colours are light that is added, not albedo.
    {"CutDecal", "Transparent", 2900, ShaderBlend::Alpha, true, false},
    {"Glass", "Transparent", 3000, ShaderBlend::Alpha, true, true},
    {"Transparent", "Transparent", 3000, ShaderBlend::Alpha, false, true},
    {"Additive", "Transparent", 3000, ShaderBlend::Additive, false, true},
    // Darkens surfaces by "_ShadowStrength" where the projected texture is bright.
    {"ProjectedShadow", "Transparent", 2800, ShaderBlend::Multiply, false, false},
    // Replacement shaders: the outline around a character, and its silhouette in its "_ShadowColor", if it has one.
    {"Outline", "Outline", 2000, ShaderBlend::Alpha, false, false},
    {"Silhouette", "Opaque", 2000, ShaderBlend::None, false, true},
};

} // namespace

std::span<const ShaderTraits> ShaderTable::All()
{
	return SHADERS;
}

const ShaderTraits& ShaderTable::Find(std::string_view inName)
{
	const auto* found = std::find_if(std::begin(SHADERS), std::end(SHADERS),
	                                 [inName](const ShaderTraits& inShader) { return inShader.Name == inName; });
	if (found != std::end(SHADERS))
	{
		return *found;
	}
	static std::set<std::string, std::less<>> told;
	if (!told.contains(inName))
	{
		told.emplace(inName);
		Log::Warning("There is no shader '" + std::string(inName) + "'");
	}
	return SHADERS[0];
}

} // namespace engine
