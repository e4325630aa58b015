#include "engine/render/Renderer.h"

#include "engine/core/Fields.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RunningList.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <optional>

namespace engine
{

namespace
{

const Registration<MeshRenderer> MESH_RENDERER_REGISTRATION("MeshRenderer");
const Registration<SkinnedRenderer> SKINNED_RENDERER_REGISTRATION("SkinnedRenderer");

RunningList<Renderer> g_RunningRenderers;

// The axis-aligned box around a transformed one.
Bounds ToWorld(const Bounds& inLocal, const Matrix4& inToWorld)
{
	const std::array<float, 16>& m = inToWorld.M;
	const Vector3& half = inLocal.HalfExtents;
	const auto extent = [&m, &half](int inRow) {
		return std::abs(m[static_cast<std::size_t>(inRow)]) * half.X +
		       std::abs(m[static_cast<std::size_t>(inRow) + 4]) * half.Y +
		       std::abs(m[static_cast<std::size_t>(inRow) + 8]) * half.Z;
	};
	return {inToWorld.MultiplyPoint(inLocal.Center), {extent(0), extent(1), extent(2)}};
}

// Finds the objects with the names of the mesh's bones, from the given one down.
std::vector<Ref<SceneObject>> FindBones(const Mesh& inMesh, SceneObject& inTop)
{
	const std::vector<MeshBone>& wanted = inMesh.Bones();
	std::vector<Ref<SceneObject>> bones(wanted.size());
	const std::function<void(SceneObject&)> search = [&](SceneObject& inObject) {
		for (std::size_t i = 0; i < wanted.size(); ++i)
		{
			if (wanted[i].Name == inObject.Name() && !bones[i])
			{
				bones[i] = inObject;
			}
		}
		for (SceneObject* child : inObject.Children())
		{
			search(*child);
		}
	};
	search(inTop);
	return bones;
}

} // namespace

void Renderer::HandleEnabled()
{
	g_RunningRenderers.Add(*this);
}

void Renderer::HandleDisabled()
{
	g_RunningRenderers.Remove(*this);
}

const std::vector<Renderer*>& Renderer::All()
{
	return g_RunningRenderers.All();
}

const std::vector<std::shared_ptr<Material>>& Renderer::SharedMaterials() const
{
	if (m_Materials.empty())
	{
		m_Materials = FindMaterials();
		m_AreFound = true;
	}
	return m_Materials;
}

void Renderer::ForgetFoundMaterials()
{
	if (m_AreFound)
	{
		SetSharedMaterials({});
	}
}

void Renderer::SetSharedMaterials(std::vector<std::shared_ptr<Material>> inMaterials)
{
	std::vector<bool> areOwn;
	for (const std::shared_ptr<Material>& material : inMaterials)
	{
		const auto known = std::find(m_Materials.begin(), m_Materials.end(), material);
		const auto place = static_cast<std::size_t>(known - m_Materials.begin());
		areOwn.push_back(place < m_AreOwn.size() && m_AreOwn[place]);
	}
	m_Materials = std::move(inMaterials);
	m_AreOwn = std::move(areOwn);
	m_AreFound = false;
}

std::shared_ptr<Material> Renderer::SharedMaterial() const
{
	return SharedMaterials().empty() ? nullptr : m_Materials.front();
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> inMaterial)
{
	m_Materials.resize(std::max<std::size_t>(SharedMaterials().size(), 1));
	m_Materials.front() = std::move(inMaterial);
	m_AreFound = false;
	if (!m_AreOwn.empty())
	{
		m_AreOwn.front() = false;
	}
}

const std::vector<std::shared_ptr<Material>>& Renderer::MaterialInstances()
{
	m_AreOwn.resize(SharedMaterials().size());
	for (std::size_t i = 0; i < m_Materials.size(); ++i)
	{
		if (!m_AreOwn[i] && m_Materials[i] != nullptr)
		{
			m_Materials[i] = std::make_shared<Material>(*m_Materials[i]);
			m_AreOwn[i] = true;
		}
	}
	return m_Materials;
}

std::shared_ptr<Material> Renderer::MaterialInstance()
{
	return SharedMaterials().empty() ? nullptr : MaterialInstances().front();
}

bool Renderer::IsInstance(const Material& inMaterial) const
{
	for (std::size_t i = 0; i < m_AreOwn.size(); ++i)
	{
		if (m_AreOwn[i] && m_Materials[i].get() == &inMaterial)
		{
			return true;
		}
	}
	return false;
}

void Renderer::DescribeRenderer(TypeDescription& outType)
{
	outType.Field("Material", &Renderer::SetSharedMaterial);
	outType.Field("Materials", &Renderer::m_Materials);
	outType.Field("CastsShadow", &Renderer::m_CastsShadow);
	outType.Field("IsOnlyShadow", &Renderer::m_IsOnlyShadow);
	outType.Field("Lightmap", &Renderer::m_LightmapIndex);
}

void MeshRenderer::SetMesh(std::shared_ptr<engine::Mesh> inMesh)
{
	m_Mesh = std::move(inMesh);
	ForgetFoundMaterials();
}

engine::Bounds MeshRenderer::Bounds() const
{
	const Matrix4 toWorld = Holder().LocalToWorld();
	return ToWorld(m_Mesh != nullptr ? m_Mesh->Bounds() : engine::Bounds(), toWorld);
}

std::vector<std::shared_ptr<Material>> MeshRenderer::FindMaterials() const
{
	std::vector<std::shared_ptr<Material>> materials;
	// Without a device, the mesh's file is not worth reading.
	const bool isDrawn = m_Mesh != nullptr && DrawDevice::Current() != nullptr;
	for (std::size_t i = 0; isDrawn && i < m_Mesh->Parts().size(); ++i)
	{
		if (const std::shared_ptr<Material>& material = m_Mesh->Parts()[i].Material)
		{
			materials.push_back(material);
		}
	}
	return materials;
}

void MeshRenderer::Describe(TypeDescription& outType)
{
	DescribeRenderer(outType);
	outType.Field("Mesh", &MeshRenderer::m_Mesh);
	outType.Field("Tint", &MeshRenderer::m_Tint);
}

engine::Bounds SkinnedRenderer::Bounds() const
{
	// Assumes that the limbs reach about as far from the root bone, or from the centre of all bones, as in the bind
	// pose.
	const engine::Bounds mesh = m_Mesh != nullptr ? m_Mesh->Bounds() : engine::Bounds();
	const SceneObject& root = m_RootBone ? *m_RootBone : Holder();
	const Vector3 scale = root.WorldScale();
	const float reach = mesh.HalfExtents.Length() * std::max({scale.X, scale.Y, scale.Z});
	return {m_RootBone ? root.Position() : MiddleOfBones(root.TransformPoint(mesh.Center)), {reach, reach, reach}};
}

Vector3 SkinnedRenderer::MiddleOfBones(const Vector3& inWithoutBones) const
{
	std::optional<engine::Bounds> bones;
	for (const Ref<SceneObject>& bone : Bones())
	{
		if (bone)
		{
			bones = bones.value_or(engine::Bounds{bone->Position(), {}});
			bones->Encapsulate(bone->Position());
		}
	}
	return bones ? bones->Center : inWithoutBones;
}

const std::vector<Ref<SceneObject>>& SkinnedRenderer::Bones() const
{
	if (m_Bones.empty() && m_Mesh != nullptr)
	{
		SceneObject* parent = Holder().Parent();
		m_Bones = FindBones(*m_Mesh, m_RootBone ? *m_RootBone : parent != nullptr ? *parent : Holder());
	}
	return m_Bones;
}

void SkinnedRenderer::Describe(TypeDescription& outType)
{
	MeshRenderer::Describe(outType);
	outType.Field("Bones", &SkinnedRenderer::m_Bones);
	outType.Field("RootBone", &SkinnedRenderer::m_RootBone);
}

} // namespace engine
