#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <vector>

namespace engine
{

class Material;
class Mesh;

// Base class of everything that is drawn with materials: meshes, lines, trails and particles.
class Renderer : public Component
{
public:
	// Raised for every camera that sees this, right before it draws. Camera::Current() is that camera. Listeners may
	// let other cameras draw into their textures.
	Event<> OnWillRender;

	void HandleEnabled() override;
	void HandleDisabled() override;

	// One material per mesh part; the mesh's own by default. Changing a shared material affects all its users.
	// Instances stay instances when set again.
	const std::vector<std::shared_ptr<Material>>& SharedMaterials() const;
	void SetSharedMaterials(std::vector<std::shared_ptr<Material>> inMaterials);
	std::shared_ptr<Material> SharedMaterial() const; // the first, or nullptr
	void SetSharedMaterial(std::shared_ptr<Material> inMaterial);
	// Material instances: copies for this renderer alone, which replace the shared materials on first use.
	const std::vector<std::shared_ptr<Material>>& MaterialInstances();
	std::shared_ptr<Material> MaterialInstance(); // the first, or nullptr
	bool IsInstance(const Material& inMaterial) const;

	// World-space bounding box.
	virtual engine::Bounds Bounds() const = 0;

	// Index into the scene's lightmaps. Negative for dynamic objects, which use light probes.
	int LightmapIndex() const { return m_LightmapIndex; }
	void SetLightmapIndex(int inIndex) { m_LightmapIndex = inIndex; }

	bool CastsShadow() const { return m_CastsShadow; }
	void SetCastsShadow(bool inCastsShadow) { m_CastsShadow = inCastsShadow; }

	// Only casts a shadow: levels have simplified meshes for the shadow map.
	bool IsOnlyShadow() const { return m_IsOnlyShadow; }

	// Set by LodGroup while another level of detail is shown.
	bool IsHiddenByLevel = false;

	// Hidden because the camera is inside it or very close. Still casts a shadow. Independent of SetEnabled().
	bool IsTooNear = false;

	// All enabled renderers, unsorted.
	static const std::vector<Renderer*>& All();

protected:
	static void DescribeRenderer(TypeDescription& outType);
	// Default materials.
	virtual std::vector<std::shared_ptr<Material>> FindMaterials() const { return {}; }
	void ForgetFoundMaterials();

	mutable std::vector<std::shared_ptr<Material>> m_Materials;
	bool m_CastsShadow = true;
	bool m_IsOnlyShadow = false;
	int m_LightmapIndex = -1;

private:
	std::vector<bool> m_AreOwn;      // per material: whether it is an instance
	mutable bool m_AreFound = false; // m_Materials are the defaults
};

class MeshRenderer : public Renderer
{
public:
	engine::Bounds Bounds() const override;

	const std::shared_ptr<engine::Mesh>& Mesh() const { return m_Mesh; }
	void SetMesh(std::shared_ptr<engine::Mesh> inMesh);

	// Multiplied with the materials' colour. Cheaper than a material instance.
	const Color& Tint() const { return m_Tint; }
	void SetTint(const Color& inTint) { m_Tint = inTint; }

	static void Describe(TypeDescription& outType);

protected:
	std::vector<std::shared_ptr<Material>> FindMaterials() const override;

	std::shared_ptr<engine::Mesh> m_Mesh;
	Color m_Tint;
};

// Skeletal animation (skinning): draws a skinned mesh, whose bones are scene objects.
class SkinnedRenderer final : public MeshRenderer
{
public:
	engine::Bounds Bounds() const override;

	// One per bone of the mesh. By default they are found by name, below the root bone or the object's parent.
	const std::vector<Ref<SceneObject>>& Bones() const;
	void SetBones(std::vector<Ref<SceneObject>> inBones) { m_Bones = std::move(inBones); }
	SceneObject* RootBone() const { return m_RootBone.Get(); }
	void SetRootBone(SceneObject* inRootBone) { m_RootBone = inRootBone; }

	static void Describe(TypeDescription& outType);

private:
	Vector3 MiddleOfBones(const Vector3& inWithoutBones) const;

	mutable std::vector<Ref<SceneObject>> m_Bones; // found on first use
	Ref<SceneObject> m_RootBone;
};

} // namespace engine
