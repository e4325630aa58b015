#include "engine/window/RenderState.h"

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/window/ShaderCache.h"

#include <bit>
#include <deque>

namespace engine
{

namespace
{

const PropertyId MAIN_TEXTURE("_MainTex");
const PropertyId CUTOFF("_Cutoff");
const PropertyId CUTOFF_MAP("_CutoffMap");
const PropertyId CUTOFF_GLOW("_CutoffEdgeGlow");
const PropertyId CUTOFF_PLANE("_CutoffPlane");
const PropertyId GLOSS_VALUE("_Gloss");
const PropertyId EMISSION("_Emission");
const PropertyId TINT("_TintColor");
const PropertyId VISIBILITY("_Visibility"); // opacity factor for overlays
const PropertyId GLOW_STRENGTH("_EmmisionGlobalIntensity");
const PropertyId FRESNEL("_FresnelColor");
const PropertyId FIELD_OF_VIEW("_FOVMultiplier");
const PropertyId DEPTH_FACTOR("_ZCompress");
const PropertyId OUTLINE_COLOR("_OutlineColor");
const PropertyId OUTLINE_WIDTH("_Outline");
const PropertyId OUTLINE_FROM("_OutlineFrom"); // metres; closer outlines fade
const PropertyId FILL_COLOR("_FillColor");
const PropertyId SHAPE_COLOR("_ShadowColor");
const PropertyId SHADOW_STRENGTH("_ShadowStrength");
const PropertyId SHINE_COLOR("_EmmisiveColor");
const PropertyId SHINE_SPEED("_TimeMul");

// Glow of invulnerable characters, in neither team's colour.
constexpr Color INVULNERABLE{0.92f, 0.96f, 1.0f, 0.9f};
// Weaker on the weapon in hand: from the player's view, nearly all of it counts as an edge.
constexpr float HELD_GLOW = 0.4f;

void SetColor(RenderState& outState, std::size_t inPlace, const Color& inColor)
{
	// Converts the gamma-encoded colour to linear.
	outState.Extra[inPlace] = inColor.R * inColor.R;
	outState.Extra[inPlace + 1] = inColor.G * inColor.G;
	outState.Extra[inPlace + 2] = inColor.B * inColor.B;
	outState.Extra[inPlace + 3] = inColor.A;
}

Color FindInvulnerableGlow(const Material& inMaterial)
{
	const float strength =
	    inMaterial.GetFloat(GLOW_STRENGTH) * (inMaterial.GetFloat(FIELD_OF_VIEW) > 0.0f ? HELD_GLOW : 1.0f);
	return INVULNERABLE * Color{strength, strength, strength, strength};
}

void ReadTextures(const Material& inMaterial, RenderState& outState)
{
	// A display may only have an emission texture.
	const std::shared_ptr<Texture> main = inMaterial.MainTexture();
	if (const std::shared_ptr<Texture> texture = main != nullptr ? main : inMaterial.GetTexture(EMISSION))
	{
		outState.Features |= TEXTURED | (inMaterial.IsKeywordEnabled("WORLD_UV") ? WORLD_UV : 0u) |
		                     (inMaterial.IsKeywordEnabled("DYED") ? DYED : 0u);
		outState.Texture = texture.get();
		const Vector2 offset = inMaterial.TextureOffset(MAIN_TEXTURE);
		const Vector2 scale = inMaterial.TextureScale(MAIN_TEXTURE);
		outState.TextureArea = {offset.X, offset.Y, scale.X, scale.Y};
	}
	if (inMaterial.IsKeywordEnabled("_ALPHATEST_ON"))
	{
		outState.Features |= CUTOUT;
		outState.CutoffTexture = inMaterial.GetTexture(CUTOFF_MAP).get();
		outState.Extra[1] = inMaterial.GetFloat(CUTOFF);
		SetColor(outState, 4,
		         inMaterial.HasProperty(CUTOFF_GLOW) ? inMaterial.GetColor(CUTOFF_GLOW) : Color{0, 0, 0, 0});
		if (inMaterial.HasProperty(CUTOFF_PLANE))
		{
			const Color plane = inMaterial.GetColor(CUTOFF_PLANE);
			outState.Extra[12] = plane.R;
			outState.Extra[13] = plane.G;
			outState.Extra[14] = plane.B;
			outState.Extra[15] = plane.A;
		}
	}
}

void ReadSurface(const Material& inMaterial, const ShaderTraits& inShader, RenderState& outState)
{
	outState.Features |= inShader.IsLit ? LIT : 0u;
	outState.Features |= inShader.IsTwoSided ? TWO_SIDED : 0u;
	outState.Features |= inShader.Blend != ShaderBlend::None ? SEE_THROUGH : 0u;
	outState.Features |= inShader.Name == "Glass" ? GLASS : 0u;
	outState.Features |= inShader.Name == "Decal" ? COAT : 0u;
	outState.Features |= inShader.Name == "CutDecal" ? COAT | ADDED_LIGHT : 0u;
	if (inMaterial.GetFloat(GLOSS_VALUE) > 0.0f)
	{
		outState.Features |= GLOSS;
		outState.Extra[0] = inMaterial.GetFloat(GLOSS_VALUE);
	}
	if (inMaterial.GetFloat(FIELD_OF_VIEW) > 0.0f)
	{
		outState.Features |= HELD;
		outState.Extra[2] = inMaterial.GetFloat(FIELD_OF_VIEW);
		outState.Extra[3] = inMaterial.HasProperty(DEPTH_FACTOR) ? inMaterial.GetFloat(DEPTH_FACTOR) : 1.0f;
	}
	const bool isInvulnerable = inMaterial.IsKeywordEnabled("INVULNERABILITY_ON");
	if (isInvulnerable || inMaterial.HasProperty(FRESNEL))
	{
		outState.Features |= RIM;
		SetColor(outState, 8, isInvulnerable ? FindInvulnerableGlow(inMaterial) : inMaterial.GetColor(FRESNEL));
	}
	if (inShader.Name == "Shine")
	{
		outState.Features |= SHINE;
		SetColor(outState, 12, inMaterial.GetColor(SHINE_COLOR));
		outState.Extra[15] = inMaterial.HasProperty(SHINE_SPEED) ? inMaterial.GetFloat(SHINE_SPEED) : 0.3f;
	}
}

void ReadLightmaps(const Material& inMaterial, RenderState& outState)
{
	bool hasWeight = false;
	for (std::size_t i = 0; i < RenderState::MAX_LIGHTMAPS; ++i)
	{
		if (const std::shared_ptr<Texture> lightmap = inMaterial.GetTexture("_LightMap" + std::to_string(i)))
		{
			lightmap->SetForLightmap();
			outState.Lightmaps[i] = lightmap.get();
		}
		const PropertyId weight("_Weight" + std::to_string(i));
		hasWeight = hasWeight || inMaterial.HasProperty(weight);
		outState.LightmapWeights[i] = outState.Lightmaps[i] != nullptr ? inMaterial.GetFloat(weight) : 0.0f;
	}
	if (!hasWeight && outState.Lightmaps[0] != nullptr)
	{
		outState.LightmapWeights[0] = 1.0f;
	}
}

Color FindEmission(const Material& inMaterial)
{
	if (inMaterial.IsKeywordEnabled("INVULNERABILITY_ON"))
	{
		return FindInvulnerableGlow(inMaterial) * Color{0.16f, 0.16f, 0.16f, 0.16f};
	}
	return inMaterial.HasProperty(EMISSION) ? inMaterial.GetColor(EMISSION) : Color{0.0f, 0.0f, 0.0f, 0.0f};
}

// Equal states must have equal hashes, whatever material they come from.
std::uint32_t Hash(const RenderState& inState)
{
	std::uint32_t hash = inState.Features + static_cast<std::uint32_t>(inState.Blend);
	const auto mix = [&hash](std::uint32_t inValue) { hash = (hash ^ inValue) * 0x01000193u + 0x9e3779b9u; };
	mix(static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(inState.Texture) >> 4));
	mix(static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(inState.CutoffTexture) >> 4));
	for (const float value : inState.TextureArea)
	{
		mix(std::bit_cast<std::uint32_t>(value));
	}
	for (const float weight : inState.LightmapWeights)
	{
		mix(std::bit_cast<std::uint32_t>(weight));
	}
	for (const float value : inState.Extra)
	{
		mix(std::bit_cast<std::uint32_t>(value));
	}
	return hash;
}

GpuMaterial ReadMaterial(const Material& inMaterial, const ShaderTraits& inShader)
{
	GpuMaterial look;
	look.Queue = inMaterial.RenderQueue();
	look.MainColor = inMaterial.MainColor();
	look.Surface.Blend = inShader.Blend;
	look.Surface.IsOutlined = inMaterial.OverrideTag("RenderType") == "Outline";
	if (inShader.Name == "Outline")
	{
		look.Surface.Features = OUTLINE;
		SetColor(look.Surface, 4, inMaterial.GetColor(OUTLINE_COLOR) * look.MainColor);
		look.Surface.Extra[8] = inMaterial.GetFloat(OUTLINE_WIDTH);
		look.Surface.Extra[9] = inMaterial.HasProperty(OUTLINE_FROM) ? inMaterial.GetFloat(OUTLINE_FROM) : 1.0f;
		SetColor(look.Surface, 12,
		         inMaterial.HasProperty(FILL_COLOR) ? inMaterial.GetColor(FILL_COLOR) : Color{0, 0, 0, 0});
		return look;
	}
	if (inShader.Name == "Silhouette")
	{
		look.Surface.Features = SILHOUETTE;
		SetColor(look.Surface, 4, inMaterial.GetColor(SHAPE_COLOR));
		return look;
	}
	ReadTextures(inMaterial, look.Surface);
	if (inShader.Name == "ProjectedShadow")
	{
		look.Surface.Features = PROJECTED;
		look.Surface.Extra[0] = inMaterial.HasProperty(SHADOW_STRENGTH) ? inMaterial.GetFloat(SHADOW_STRENGTH) : 0.8f;
		return look;
	}
	ReadSurface(inMaterial, inShader, look.Surface);
	if (inShader.Name == "LitBlended")
	{
		look.Surface.Features |= LIGHTMAPPED | BLENDED_LIGHT;
		ReadLightmaps(inMaterial, look.Surface);
	}
	if (inMaterial.HasProperty(TINT))
	{
		look.MainColor = look.MainColor * inMaterial.GetColor(TINT);
	}
	if (inMaterial.HasProperty(VISIBILITY))
	{
		look.MainColor.A *= inMaterial.GetFloat(VISIBILITY);
	}
	look.Emission = FindEmission(inMaterial).ToBytes();
	return look;
}

GpuMaterial MakeGpuMaterial(const Material& inMaterial, const ShaderTraits& inShader)
{
	GpuMaterial look = ReadMaterial(inMaterial, inShader);
	look.Shader = &inShader;
	look.Version = inMaterial.Version();
	look.Surface.Hash = Hash(look.Surface);
	return look;
}

} // namespace

const GpuMaterial& GpuMaterial::Find(const Material& inMaterial, const ShaderTraits* inShader)
{
	// A deque, since draw lists point to its entries during a frame.
	using Looks = std::deque<GpuMaterial>;
	const ShaderTraits& shader = inShader != nullptr ? *inShader : ShaderTable::Find(inMaterial.Shader());
	auto* looks = inMaterial.DeviceData.Get<Looks>();
	if (looks == nullptr)
	{
		looks = &inMaterial.DeviceData.Make<Looks>();
	}
	for (GpuMaterial& look : *looks)
	{
		if (look.Shader == &shader)
		{
			if (look.Version != inMaterial.Version())
			{
				look = MakeGpuMaterial(inMaterial, shader);
			}
			return look;
		}
	}
	return looks->emplace_back(MakeGpuMaterial(inMaterial, shader));
}

} // namespace engine
