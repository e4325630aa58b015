/*
 * Lets surfaces show one of several baked lightmaps, or a weighted mix of them.
 * ReplaceMaterialsAndReturnNew gives renderers copies of their materials that use a blending
 * shader, and returns those copies to the caller, who passes them back to SetVersion or SetWeight.
 * SetVersion returns the copies to their ordinary shader and swaps the scene's lightmaps, while
 * SetWeight selects the blending shader and sets one weight. The shader table belongs to the
 * instance that HandleCreated stores in m_THIS, so that must run before materials are replaced.
 */
#include "game/presentation/lighting/LightMapManipulator.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Material.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "game/core/scene/Extensions.h"

#include <algorithm>
#include <map>

namespace Lumora
{

namespace
{
const engine::Registration<LightMapManipulator_Wrapper>
    LIGHTMAP_MANIPULATOR_REGISTRATION("LightMapManipulator_Wrapper");
} // namespace

// Works on a copy, so the source material keeps its shader and textures. The textures are numbered
// by their position in inVersions: the first becomes _LightMap0, the second _LightMap1.
LightMapManipulator::MaterialInfo::MaterialInfo(const std::string& inShader, const engine::Material& inSource,
                                                std::vector<LightMapTextures> inVersions)
    : m_NewMaterial(std::make_shared<engine::Material>(inSource)), m_LightMapVersions(std::move(inVersions)),
      m_OldShader(inSource.Shader()), m_NewShader(inShader)
{
	SwitchShader(true);
	for (std::size_t i = 0; i < m_LightMapVersions.size(); ++i)
	{
		m_NewMaterial->SetTexture("_LightMap" + std::to_string(i), m_LightMapVersions[i].m_LightMapFar);
	}
}

void LightMapManipulator::MaterialInfo::SwitchShader(bool inIsNew)
{
	// Skips the shader change when the wanted one is already set, since SetWeight asks for it on
	// each call.
	if (inIsNew != m_SwitchedToNewShader)
	{
		m_NewMaterial->SetShader(inIsNew ? m_NewShader : m_OldShader);
		m_SwitchedToNewShader = inIsNew;
	}
}

// The first holder that lists the material's shader decides, even if it has no entry for this many
// versions. inVersions must be at least 1, because it is turned into an index: 3 blended versions
// use entry 2.
std::string LightMapManipulator::FindNewShaderFor(const engine::Material* inMaterial, std::size_t inVersions)
{
	if (inMaterial == nullptr || m_THIS == nullptr)
	{
		return {};
	}
	for (const ShaderHolder& holder : m_THIS->m_Shaders)
	{
		const auto& sources = holder.m_SourceShaders;
		if (std::find(sources.begin(), sources.end(), inMaterial->Shader()) == sources.end())
		{
			continue;
		}
		if (holder.m_LumoraShaders.size() < inVersions)
		{
			return {};
		}
		const std::string& shader = holder.m_LumoraShaders[inVersions - 1];
		if (shader.empty())
		{
			// The caller takes the empty result as a missing shader and leaves the renderer's
			// material alone.
			engine::Log::Error("Lumora Shader is NULL! - " + inMaterial->Shader());
		}
		return shader;
	}
	return {};
}

LightMapManipulator::MaterialInfos
LightMapManipulator::ReplaceMaterialsAndReturnNew(const LightMapVersionInfo& inInfo,
                                                  const std::vector<std::size_t>& inBlendedVersions)
{
	MaterialInfos infos;
	// Without versions to blend, the renderers keep their own materials, and FindNewShaderFor is
	// not called with 0.
	if (inBlendedVersions.empty())
	{
		return infos;
	}
	std::vector<LightMapTextures> versions;
	for (const std::size_t version : inBlendedVersions)
	{
		// The order of inBlendedVersions sets the texture numbers. With {1, 3}, version 1 becomes
		// _LightMap0 and version 3 becomes _LightMap1. An index outside the built versions throws
		// std::out_of_range.
		versions.push_back(inInfo.m_LightMapVersions.at(version));
	}
	// Renderers that share a material within this call also share its copy, so a weight is set
	// once for the whole group.
	std::map<const engine::Material*, std::shared_ptr<MaterialInfo>> known;
	for (const engine::Ref<engine::MeshRenderer>& renderer : inInfo.m_MeshRenderers)
	{
		if (!renderer)
		{
			engine::Log::Error("Invalid MeshRenderer [NULL]");
			continue;
		}
		const std::shared_ptr<engine::Material> source = renderer->SharedMaterial();
		if (source == nullptr)
		{
			continue;
		}
		// Creates a null entry for a new material. It stays null if no shader is found, so the
		// next renderer with that material searches and logs again.
		std::shared_ptr<MaterialInfo>& info = known[source.get()];
		if (info == nullptr)
		{
			const std::string shader = FindNewShaderFor(source.get(), versions.size());
			if (shader.empty())
			{
				engine::Log::Error("[" + Extensions::GetPath(renderer->Holder()) +
				                   "]Can't find Lumora Shader in SHADER_MAP: " + source->Shader());
				continue;
			}
			info = std::make_shared<MaterialInfo>(shader, *source, versions);
			infos.push_back(info);
		}
		renderer->SetSharedMaterial(info->m_NewMaterial);
	}
	return infos;
}

// Shows a single version without blending. The ordinary shaders are restored first, even if the
// scene has no baked light to change.
void LightMapManipulator::SetVersion(std::size_t inVersion, const MaterialInfos& inMaterials,
                                     const VersionInfos& inVersions)
{
	for (const std::shared_ptr<MaterialInfo>& material : inMaterials)
	{
		material->SwitchShader(false);
	}
	engine::BakedLight* baked = engine::RenderSettings::ChangeBaked();
	if (baked == nullptr)
	{
		return;
	}
	std::vector<engine::Lightmap> lightmaps = baked->Lightmaps();
	for (const LightMapVersionInfo& info : inVersions)
	{
		// The renderers of one entry share a lightmap, so the first one tells which slot to
		// replace. If it has index 2, slot 2 gets the textures of this version. An empty list, a
		// lost renderer or an index out of range leaves the slots as they are.
		const engine::MeshRenderer* first = info.m_MeshRenderers.empty() ? nullptr : info.m_MeshRenderers[0].Get();
		const int place = first != nullptr ? first->LightmapIndex() : -1;
		if (place >= 0 && static_cast<std::size_t>(place) < lightmaps.size())
		{
			const LightMapTextures& textures = info.m_LightMapVersions.at(inVersion);
			lightmaps[static_cast<std::size_t>(place)].Color = textures.m_LightMapFar;
			lightmaps[static_cast<std::size_t>(place)].Direction = textures.m_LightMapNear;
		}
	}
	baked->SetLightmaps(std::move(lightmaps));
}

void LightMapManipulator::SetWeight(std::size_t inVersion, float inWeight, const MaterialInfos& inMaterials,
                                    const VersionInfos& inVersions)
{
	// The blending index is read from the first entry and used for all the materials, so the
	// entries must agree on it. An index of 1 sets _Weight1. An empty inVersions throws
	// std::out_of_range.
	const int place = inVersions.at(0).m_LightMapVersions.at(inVersion).m_BlendingIndex;
	const engine::PropertyId weight("_Weight" + std::to_string(place));
	for (const std::shared_ptr<MaterialInfo>& material : inMaterials)
	{
		// SetVersion may have put the ordinary shader back since the last blend.
		material->SwitchShader(true);
		material->m_NewMaterial->SetFloat(weight, inWeight);
	}
}

// --- Data files ---

void LightMapManipulator::LightMapTextures::Describe(engine::RecordDescription<LightMapTextures>& outRecord)
{
	outRecord.Field("m_BlendingIndex", &LightMapTextures::m_BlendingIndex);
	outRecord.Field("m_LightMapFar", &LightMapTextures::m_LightMapFar);
	outRecord.Field("m_LightMapNear", &LightMapTextures::m_LightMapNear);
}

void LightMapManipulator::LightMapVersionInfo::Describe(engine::RecordDescription<LightMapVersionInfo>& outRecord)
{
	outRecord.Field("m_MeshRenderers", &LightMapVersionInfo::m_MeshRenderers);
	outRecord.Field("m_LightMapVersions", &LightMapVersionInfo::m_LightMapVersions);
}

void LightMapManipulator::ShaderHolder::Describe(engine::RecordDescription<ShaderHolder>& outRecord)
{
	outRecord.Field("m_SourceShaders", &ShaderHolder::m_SourceShaders);
	outRecord.Field("m_LumoraShaders", &ShaderHolder::m_LumoraShaders);
}

void LightMapManipulator::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Shaders", &LightMapManipulator::m_Shaders);
}

} // namespace Lumora
