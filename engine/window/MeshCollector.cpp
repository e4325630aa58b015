#include "engine/window/MeshCollector.h"

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Renderer.h"
#include "engine/window/DrawList.h"
#include "engine/window/ShaderCache.h"
#include "engine/window/ViewUniforms.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <span>

namespace engine
{

namespace
{

// Writes the first three rows of an object-to-world matrix.
void WriteRows(const Matrix4& inMatrix, Float4* outRows)
{
	for (std::size_t row = 0; row < 3; ++row)
	{
		outRows[row] = {inMatrix.M[row], inMatrix.M[4 + row], inMatrix.M[8 + row], inMatrix.M[12 + row]};
	}
}

void AddPose(SkinnedRenderer& inRenderer, DrawList::Item& outItem, DrawList& outList)
{
	const std::vector<MeshBone>& modelled = inRenderer.Mesh()->Bones();
	const std::vector<Ref<SceneObject>>& bones = inRenderer.Bones();
	const std::span<Float4> rows = outList.AddBones(modelled.size(), outItem);
	for (std::size_t i = 0; i < modelled.size(); ++i)
	{
		const SceneObject* bone = i < bones.size() ? bones[i].Get() : nullptr;
		const SceneObject& object = bone != nullptr ? *bone : inRenderer.Holder();
		WriteRows(object.LocalToWorld() * modelled[i].ToBone, &rows[i * 3]);
	}
}

// Whether a camera with a replacement shader renders the material: its tag must match that of the shader.
bool IsReplaced(const Material& inMaterial, const Camera& inCamera, const ShaderTraits& inReplacement)
{
	static const PropertyId SHAPE_COLOR("_ShadowColor");
	if (inReplacement.Name == "Silhouette" && !inMaterial.HasProperty(SHAPE_COLOR))
	{
		return false;
	}
	if (inCamera.ReplacementTag().empty())
	{
		return true;
	}
	const std::string_view tag = inMaterial.OverrideTag(inCamera.ReplacementTag());
	return (tag.empty() ? ShaderTable::Find(inMaterial.Shader()).RenderType : tag) == inReplacement.RenderType;
}

// Whether a material casts shadows: it is opaque and less than 40 % dissolved.
bool IsSolid(const Material& inMaterial)
{
	const RenderState& look = GpuMaterial::Find(inMaterial).Surface;
	return look.Blend == ShaderBlend::None && ((look.Features & CUTOUT) == 0 || look.Extra[1] < 0.4f);
}

} // namespace

MeshCollector::MeshCollector(DrawList& outList) : m_List(&outList)
{
}

MeshCollector::MeshCollector(DrawList& outList, const Camera& inCamera, const ViewLights& inLights,
                             const ViewUniforms& inBlock)
    : m_List(&outList), m_Camera(&inCamera), m_Lights(&inLights), m_Baked(RenderSettings::Of(inCamera).Baked.get()),
      m_FogStart(inBlock.Fog[0]), m_Eye(inCamera.Holder().Position())
{
	for (std::size_t color = 0; color < m_Ambient.size(); ++color)
	{
		const float top = inBlock.AmbientTop[color];
		const float bottom = inBlock.AmbientBottom[color];
		m_Ambient[color] = {0.0f, (top - bottom) * 0.5f, 0.0f, (top + bottom) * 0.5f};
	}
	if (!inCamera.ReplacementShader().empty())
	{
		m_Replacement = &ShaderTable::Find(inCamera.ReplacementShader());
	}
}

void MeshCollector::ApplyBakedLight(const MeshRenderer& inRenderer, const Vector3& inPlace,
                                    DrawList::Item& ioItem) const
{
	ioItem.Instance.Irradiance = m_Ambient;
	// Slow shadows have a low resolution, which would be visible as jagged edges on dynamic objects. Those get shadows
	// per vertex instead.
	const bool isSlow = RenderQuality::Current().Shadows == RenderQuality::ShadowQuality::Slow;
	const bool hasCornerShadows = isSlow && m_Baked != nullptr && inRenderer.LightmapIndex() < 0;
	ioItem.UnusedFeatures |= hasCornerShadows ? SHADOWS : VERTEX_SHADOWS;
	if (m_Baked == nullptr)
	{
		return;
	}
	const auto lightmap = static_cast<std::size_t>(inRenderer.LightmapIndex());
	if (inRenderer.LightmapIndex() >= 0 && lightmap < m_Baked->Lightmaps().size())
	{
		ioItem.Lightmap = &m_Baked->Lightmaps()[lightmap];
		ioItem.UnusedFeatures |= isSlow && ioItem.Lightmap->HasSun ? SHADOWS : 0u;
	}
	else if (!m_Baked->Probes().IsEmpty())
	{
		ioItem.Instance.Irradiance = m_Baked->Probes().At(inPlace).LinearIrradiance();
	}
	const int room = m_Baked->FindReflectionProbe(inPlace);
	ioItem.Instance.ReflectionProbe = static_cast<std::uint32_t>(std::max(room, 0));
	ioItem.UnusedFeatures |= room < 0 ? MIRRORS | VERTEX_MIRRORS : 0u;
}

// In software rendering, lights and fog are expensive, so objects that neither reaches use cheaper shaders. With a
// graphics card fewer shaders are better: then fewer have to be compiled when something first comes into view.
std::uint32_t MeshCollector::FindUnusedFeatures(const DrawList::Item& inItem, const Bounds& inBounds) const
{
	if (!UsesSoftwareRenderer())
	{
		return 0;
	}
	const float farthest = Distance(inBounds.Center, m_Eye) + inBounds.HalfExtents.Length();
	const std::uint32_t lamps = inItem.Instance.Lights[0] == 255 ? LIGHTS | VERTEX_LIGHTS | SPOTS : 0u;
	return lamps | (farthest < m_FogStart ? FOG : 0u);
}

void MeshCollector::Add(MeshRenderer& inRenderer, const Bounds& inBounds) const
{
	const Mesh* mesh = inRenderer.Mesh().get();
	if (mesh == nullptr || mesh->Parts().empty() || inRenderer.SharedMaterials().empty())
	{
		return;
	}
	DrawList::Item item;
	item.Mesh = mesh;
	if (m_Lights != nullptr)
	{
		item.Instance.Lights = m_Lights->Choose(inBounds, inRenderer.Holder().Layer());
		item.UnusedFeatures = FindUnusedFeatures(item, inBounds);
		ApplyBakedLight(inRenderer, inBounds.Center, item);
		if (item.Instance.Lights[0] != 255 && RenderQuality::Current().PixelLights == 0 && mesh->Bones().empty())
		{
			const Vector3& half = inBounds.HalfExtents;
			item.Mesh = &MeshCache::Tessellate(*mesh, 2.0f * std::max({half.X, half.Y, half.Z}));
		}
	}
	auto* skinned = dynamic_cast<SkinnedRenderer*>(&inRenderer);
	if (skinned != nullptr && !mesh->Bones().empty())
	{
		AddPose(*skinned, item, *m_List);
	}
	else
	{
		std::array<Float4, 3> rows;
		WriteRows(inRenderer.Holder().LocalToWorld(), rows.data());
		std::memcpy(item.Instance.Rows.data(), rows.data(), sizeof(rows));
	}
	if (m_Camera != nullptr)
	{
		AddParts(inRenderer, Distance(inBounds.Center, m_Eye), item);
	}
	else
	{
		AddShape(inRenderer, item);
	}
}

// Merges adjacent opaque parts.
void MeshCollector::AddShape(const MeshRenderer& inRenderer, DrawList::Item& ioItem) const
{
	static const RenderState SHAPE_ONLY;
	ioItem.Look = &SHAPE_ONLY;
	const std::vector<std::shared_ptr<Material>>& materials = inRenderer.SharedMaterials();
	const std::vector<Mesh::Part>& parts = ioItem.Mesh->Parts();
	for (std::size_t i = 0; i < parts.size(); ++i)
	{
		const bool isSolid = i < materials.size() && materials[i] != nullptr && IsSolid(*materials[i]);
		ioItem.FirstIndex = ioItem.IndexCount == 0 ? parts[i].First : ioItem.FirstIndex;
		ioItem.IndexCount += isSolid ? parts[i].Count : 0;
		if (ioItem.IndexCount > 0 && (!isSolid || i + 1 == parts.size()))
		{
			m_List->Add(ioItem, 0, 0.0f);
			ioItem.IndexCount = 0;
		}
	}
}

void MeshCollector::AddParts(const MeshRenderer& inRenderer, float inDistance, DrawList::Item& ioItem) const
{
	const std::vector<std::shared_ptr<Material>>& materials = inRenderer.SharedMaterials();
	const std::vector<Mesh::Part>& parts = ioItem.Mesh->Parts();
	const Color& tint = inRenderer.Tint();
	const auto isRim = [](const std::shared_ptr<Material>& inMaterial) {
		return inMaterial != nullptr && (GpuMaterial::Find(*inMaterial).Surface.Features & OUTLINE) != 0;
	};
	const bool hasRim = m_Replacement == nullptr && std::any_of(materials.begin(), materials.end(), isRim);
	for (std::size_t i = 0; i < materials.size(); ++i)
	{
		const Material* material = materials[i].get();
		if (material == nullptr || (m_Replacement != nullptr && !IsReplaced(*material, *m_Camera, *m_Replacement)))
		{
			continue;
		}
		const GpuMaterial& look = GpuMaterial::Find(*material, m_Replacement);
		if (look.MainColor.A <= 0.0f && look.Surface.Blend != ShaderBlend::None)
		{
			continue;
		}
		// Materials beyond the last part are additional passes over it.
		const Mesh::Part& part = parts[std::min(i, parts.size() - 1)];
		ioItem.FirstIndex = part.First;
		ioItem.IndexCount = part.Count;
		ioItem.Look = &look.Surface;
		ioItem.Instance.Color = (look.MainColor * tint).ToBytes();
		ioItem.Instance.Emission = look.Emission;
		// An outline is drawn over what is behind its object. Then the object's other materials cover the remains of
		// the outline around its own small parts, such as bolts and wheels.
		m_List->Add(ioItem, look.Queue + (!hasRim ? 0 : isRim(materials[i]) ? 1 : 2), inDistance);
	}
}

} // namespace engine
