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

// What is drawn with materials: meshes, lines, trails and particles. Switching the component off hides it.
class Renderer : public Component
{
public:
	// Right before a camera draws this, and only when the camera sees it. Camera::Current() tells which one; the
	// listener may let another camera draw into its texture.
	Event<> OnWillRender;

	void HandleEnabled() override;
	void HandleDisabled() override;

	// In the order of the mesh's parts; the mesh's own when none were set. What others share changes for them too.
	// Copies of its own that are set again stay its own.
	const std::vector<std::shared_ptr<Material>>& SharedMaterials() const;
	void SetSharedMaterials(std::vector<std::shared_ptr<Material>> inMaterials);
	std::shared_ptr<Material> SharedMaterial() const; // the first, or none
	void SetSharedMaterial(std::shared_ptr<Material> inMaterial);
	// Copies that only this renderer uses; made when first asked for, in place of the shared ones.
	const std::vector<std::shared_ptr<Material>>& MaterialInstances();
	std::shared_ptr<Material> MaterialInstance(); // the first, or none
	bool IsInstance(const Material& inMaterial) const;

	// In the world, around everything that is drawn.
	virtual engine::Bounds Bounds() const = 0;

	// Which of the scene's lightmaps shows the light on it; below 0 for what moves, which the probes light.
	int LightmapIndex() const { return m_LightmapIndex; }
	void SetLightmapIndex(int inIndex) { m_LightmapIndex = inIndex; }

	bool CastsShadow() const { return m_CastsShadow; }
	void SetCastsShadow(bool inCastsShadow) { m_CastsShadow = inCastsShadow; }

	// Nobody sees it but the sun: a level throws its shadows from fewer faces than it shows.
	bool IsOnlyShadow() const { return m_IsOnlyShadow; }

	// For LodGroup alone: another level of detail stands in for it.
	bool IsHiddenByLevel = false;

	// The eye is inside of it, or nearly so: only its shadow is seen. Whether it is switched on is another matter.
	bool IsTooNear = false;

	// All that are switched on, in no order.
	static const std::vector<Renderer*>& All();

protected:
	static void DescribeRenderer(TypeDescription& outType);
	// What to draw with when nobody has said it.
	virtual std::vector<std::shared_ptr<Material>> FindMaterials() const { return {}; }
	void ForgetFoundMaterials();

	mutable std::vector<std::shared_ptr<Material>> m_Materials;
	bool m_CastsShadow = true;
	bool m_IsOnlyShadow = false;
	int m_LightmapIndex = -1;

private:
	std::vector<bool> m_AreOwn;      // a copy that nobody else uses
	mutable bool m_AreFound = false; // nobody has set them
};

// Draws a mesh where its object stands.
class MeshRenderer : public Renderer
{
public:
	engine::Bounds Bounds() const override;

	const std::shared_ptr<engine::Mesh>& Mesh() const { return m_Mesh; }
	void SetMesh(std::shared_ptr<engine::Mesh> inMesh);

	// Multiplies the materials' colour on this renderer alone. Cheaper than a material of its own.
	const Color& Tint() const { return m_Tint; }
	void SetTint(const Color& inTint) { m_Tint = inTint; }

	static void Describe(TypeDescription& outType);

protected:
	std::vector<std::shared_ptr<Material>> FindMaterials() const override;

	std::shared_ptr<engine::Mesh> m_Mesh;
	Color m_Tint;
};

// Draws a mesh that bends with bones, which are scene objects.
class SkinnedRenderer final : public MeshRenderer
{
public:
	engine::Bounds Bounds() const override;

	// One for each bone of the mesh. While none are set, they are searched by name below the root bone, or below the
	// object's parent.
	const std::vector<Ref<SceneObject>>& Bones() const;
	void SetBones(std::vector<Ref<SceneObject>> inBones) { m_Bones = std::move(inBones); }
	SceneObject* RootBone() const { return m_RootBone.Get(); }
	void SetRootBone(SceneObject* inRootBone) { m_RootBone = inRootBone; }

	static void Describe(TypeDescription& outType);

private:
	Vector3 MiddleOfBones(const Vector3& inWithoutBones) const;

	mutable std::vector<Ref<SceneObject>> m_Bones; // searched when somebody asks first
	Ref<SceneObject> m_RootBone;
};

} // namespace engine
