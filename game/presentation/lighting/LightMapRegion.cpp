/*
 * Switches a region between baked lighting versions, together with the lamps and renderers that
 * belong to them. HandleCreated prepares the blending materials and builds tables that say, for
 * each version, which objects are on and how bright the lamps were at the start. SetVersion and
 * SetWeight read those tables and pass the lightmap work to LightMapManipulator. A version number
 * is an index into the definitions, the tables and the built lightmaps alike, so these must have
 * the same order.
 */
#include "game/presentation/lighting/LightMapRegion.h"

#include "engine/core/Fields.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"

#include <algorithm>

// The enum has a negative value, which the range has to include. The specialisation must stand
// before any use that would instantiate the general template, and outside namespace Lumora.
template <>
struct engine::EnumRange<Lumora::LightMapRegion::TextureFormat>
{
	static constexpr int MIN = -1;
	static constexpr int MAX = 8;
};

namespace Lumora
{

namespace
{

const engine::Registration<LightMapRegion_Wrapper> LIGHTMAP_REGION_REGISTRATION("LightMapRegion_Wrapper");

// The lights in a scene are never baked, so all of them count.
bool Counts(const engine::Ref<engine::Light>& inLight)
{
	return static_cast<bool>(inLight);
}
bool Counts(const engine::Ref<engine::MeshRenderer>& inRenderer)
{
	// A renderer that is disabled when the region is created is left out of the tables, so
	// switching versions doesn't turn it on.
	return inRenderer && inRenderer->IsEnabled();
}

float Intensity(const engine::Light& inLight)
{
	return inLight.Intensity();
}
float Intensity(const engine::MeshRenderer&)
{
	// Renderers have no brightness. This overload lets FindVersions treat them like lights.
	return 1.0f;
}

template <class Object>
bool Holds(const std::vector<engine::Ref<Object>>& inList, const engine::Ref<Object>& inObject)
{
	return std::any_of(inList.begin(), inList.end(),
	                   [&](const auto& inOther) { return inOther.Get() == inObject.Get(); });
}

} // namespace

// Returns all lights or renderers of the region for each version, and whether they are on.
template <class Object>
std::vector<std::vector<LightMapRegion::BlendingInfo<Object>>>
LightMapRegion::FindVersions(std::vector<engine::Ref<Object>> LightHolder::*inMember) const
{
	// Adds the objects of the definition's groups in order, without duplicates, since groups may
	// share an object. Empty references are dropped here, so the table below can dereference what
	// it gets. A group number out of range throws std::out_of_range.
	const auto collect = [&](const LightMapVersionDefinition& inDefinition, std::vector<engine::Ref<Object>>& outAll) {
		for (const int group : inDefinition.m_LightGroupCombination)
		{
			for (const engine::Ref<Object>& object : m_LightGroups.at(static_cast<std::size_t>(group)).*inMember)
			{
				if (Counts(object) && !Holds(outAll, object))
				{
					outAll.push_back(object);
				}
			}
		}
	};
	// The union over the versions is needed because showing one version must also switch off the
	// objects of the others. If version 0 uses group 0 with lamp A, and version 1 uses groups 0
	// and 1, where group 1 has lamp B, version 0 lists A as on and B as off, and version 1 lists
	// both as on.
	std::vector<engine::Ref<Object>> all;
	for (const LightMapVersionDefinition& definition : m_LightMapVersionDefinitions)
	{
		collect(definition, all);
	}
	std::vector<std::vector<BlendingInfo<Object>>> versions;
	for (const LightMapVersionDefinition& definition : m_LightMapVersionDefinitions)
	{
		std::vector<engine::Ref<Object>> lit;
		collect(definition, lit);
		std::vector<BlendingInfo<Object>>& version = versions.emplace_back();
		for (const engine::Ref<Object>& object : all)
		{
			// The intensity is read now, before SetVersion or SetWeight changes it, and serves as
			// the full brightness later.
			version.push_back({object, Intensity(*object), Holds(lit, object)});
		}
	}
	return versions;
}

void LightMapRegion::HandleCreated()
{
	// Collects the indices of the versions marked for blending. Marks of false, true, true give
	// {1, 2}, so version 1 supplies _LightMap0.
	std::vector<std::size_t> blended;
	for (std::size_t i = 0; i < m_LightMapVersionDefinitions.size(); ++i)
	{
		if (m_LightMapVersionDefinitions[i].m_WantBlendThis)
		{
			blended.push_back(i);
		}
	}
	m_LumoraMaterials.clear();
	for (const LightMapManipulator::LightMapVersionInfo& info : m_BuiltLightMapVersions)
	{
		// Needs the LightMapManipulator to have been created already. Otherwise no blending shader
		// is found and the renderers keep their materials.
		for (auto& material : LightMapManipulator::ReplaceMaterialsAndReturnNew(info, blended))
		{
			m_LumoraMaterials.push_back(std::move(material));
		}
	}
	m_LightVersions = FindVersions(&LightHolder::m_Lights);
	m_RendererVersions = FindVersions(&LightHolder::m_Renderers);
	for (LightProbeManipulator::LightProbeInfoVersions& probes : m_BuiltLightProbeVersions)
	{
		for (auto& version : probes.m_Versions)
		{
			version.CopySerializedSHtoEngineSH(1.0f);
		}
	}
	m_IsStarted = true;
}

void LightMapRegion::SetVersion(int inVersion)
{
	if (!m_IsStarted)
	{
		return;
	}
	// A negative number becomes a very large index here, which at() rejects with
	// std::out_of_range.
	const auto version = static_cast<std::size_t>(inVersion);
	LightMapManipulator::SetVersion(version, m_LumoraMaterials, m_BuiltLightMapVersions);
	for (const LightBlendingInfo& info : m_LightVersions.at(version))
	{
		// The tables outlive HandleCreated, and an object may have gone since then.
		if (info.m_Object)
		{
			info.m_Object->SetEnabled(info.m_Enabled);
			// Restores full brightness, which an earlier SetWeight may have lowered.
			info.m_Object->SetIntensity(info.m_Enabled ? info.m_OriginalIntensity : 0.0f);
		}
	}
	for (const RendererBlendingInfo& info : m_RendererVersions.at(version))
	{
		if (info.m_Object)
		{
			info.m_Object->SetEnabled(info.m_Enabled);
		}
	}
}

// Sets the share of one version and leaves the weights of the others, so a blend takes one call
// for each version involved. Lamps that are off in this version and the renderers in the tables
// are not switched.
void LightMapRegion::SetWeight(int inVersion, float inWeight)
{
	if (!m_IsStarted)
	{
		return;
	}
	const auto version = static_cast<std::size_t>(inVersion);
	LightMapManipulator::SetWeight(version, inWeight, m_LumoraMaterials, m_BuiltLightMapVersions);
	for (const LightBlendingInfo& info : m_LightVersions.at(version))
	{
		if (info.m_Object && info.m_Enabled)
		{
			// A lamp of intensity 2 at weight 0.25 shines with 0.5. At weight 0 it is disabled
			// altogether.
			const float intensity = info.m_OriginalIntensity * inWeight;
			info.m_Object->SetIntensity(intensity);
			info.m_Object->SetEnabled(intensity > 0.0f);
		}
	}
}

// --- Data files ---

void LightMapRegion::LightHolder::Describe(engine::RecordDescription<LightHolder>& outRecord)
{
	outRecord.Field("m_Lights", &LightHolder::m_Lights);
	outRecord.Field("m_Renderers", &LightHolder::m_Renderers);
}

void LightMapRegion::LightMapVersionDefinition::Describe(
    engine::RecordDescription<LightMapVersionDefinition>& outRecord)
{
	outRecord.Field("m_WantBlendThis", &LightMapVersionDefinition::m_WantBlendThis);
	outRecord.Field("m_LightGroupCombination", &LightMapVersionDefinition::m_LightGroupCombination);
}

void LightMapRegion::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LightMapGroup", &LightMapRegion::m_LightMapGroup);
	outType.Field("m_TextureSize", &LightMapRegion::m_TextureSize);
	outType.Field("m_ColorTextureSize", &LightMapRegion::m_ColorTextureSize);
	outType.Field("m_ColorTextureFormat", &LightMapRegion::m_ColorTextureFormat);
	outType.Field("m_ScaleTextureSize", &LightMapRegion::m_ScaleTextureSize);
	outType.Field("m_ScaleTextureFormat", &LightMapRegion::m_ScaleTextureFormat);
	outType.Field("m_Resolution", &LightMapRegion::m_Resolution);
	outType.Field("m_LightGroups", &LightMapRegion::m_LightGroups);
	outType.Field("m_LightMapVersionDefinitions", &LightMapRegion::m_LightMapVersionDefinitions);
	outType.Field("m_BuiltLightMapVersions", &LightMapRegion::m_BuiltLightMapVersions);
	outType.Field("m_BuiltLightProbeVersions", &LightMapRegion::m_BuiltLightProbeVersions);
	outType.Field("m_DrawGizmo", &LightMapRegion::m_DrawGizmo);
}

void LightMapRegion_Wrapper::Describe(engine::TypeDescription& outType)
{
	LightMapRegion::Describe(outType);
	outType.Field("m_Color", &LightMapRegion_Wrapper::m_Color);
}

} // namespace Lumora
