#pragma once

#include "engine/core/Component.h"
#include "engine/core/Subscriptions.h"
#include "engine/core/Task.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <vector>

namespace engine
{
class Camera;
class Material;
class Renderer;
} // namespace engine

namespace DestructionDefs
{
enum class DamageType : int;
}

class ObjectStatus;
class ResourceLoader_Texture;
struct HitInfo;

// Shows teammates through walls with an outline, and makes invulnerable characters glow. There is one on the
// character's model and on each of its armour parts and weapons.
class OutlineMesh final : public engine::Component
{
public:
	// Teammates can walk through each other. Nearer than this, in metres, a teammate would fill the whole screen, so
	// they aren't rendered and don't stop bullets.
	static constexpr float MIN_VISIBLE_DISTANCE = 0.75f;
	// The same for players who can't step aside because they are dead or the round is over, and for all characters.
	static constexpr float MIN_SPECTATOR_DISTANCE = 1.6f;
	static bool IsNear(const engine::Vector3& inOne, const engine::Vector3& inOther,
	                   float inRoom = MIN_VISIBLE_DISTANCE);

	// Set in the template. Renderers and loaders of equipment are added when it is put on.
	std::vector<engine::Ref<engine::Renderer>> m_Meshes;
	std::vector<engine::Ref<ResourceLoader_Texture>> m_ResourceLoaders; // empty: all below the parent object

	// Whether the outline is enabled. Jammers disable it for a while.
	bool HandleOutline() const { return m_HandleOutline; }
	void SetHandleOutline(bool inIsShown);
	// Turning the glow off fades it out.
	void SetInvulnerability(bool inIsActive);
	// Call it after the meshes have changed: copies their materials again and checks the character's side.
	void Reset();
	// Copies colours, width and render queues, but not the meshes.
	void CopyLookTo(OutlineMesh& outOther) const;

	// Gives the renderers material instances, so that changes don't affect other objects. Renderers that shared a
	// material share its copy. Returns the copies.
	static std::vector<std::shared_ptr<engine::Material>>
	CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers);
	static std::vector<std::shared_ptr<engine::Material>>
	CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers,
	                         const std::vector<std::shared_ptr<engine::Material>>& inSources);
	// Without duplicates, in the order of the renderers.
	static std::vector<std::shared_ptr<engine::Material>>
	GetOriginalSharedMaterials(const std::vector<engine::Renderer*>& inRenderers);

	// Glow of a single material. Starting it again cancels a fade-out.
	static void StartInvulnerability(engine::Material& outMaterial);
	static engine::Task StopInvulnerability(std::shared_ptr<engine::Material> inMaterial);
	static void StopInvulnerabilityImmediate(engine::Material& outMaterial);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleLateUpdate() override;

private:
	static constexpr float MAX_CHARACTER_HEIGHT = 2.2f;

	engine::Task WaitForTextures(int inRun);
	engine::Task CheckSide(int inRun);
	// Whether the materials have the render tag for outlines. A jammer removes it from teammates only, because outlines
	// aren't drawn over tagged characters.
	bool IsTagged() const { return m_HandleOutline || !m_ShowOutline; }
	void SetMaterialValues();
	void KeepGlowing();
	void UpdateLayer();
	void SetTooNear(bool inIsTooNear);
	bool IsBlockingView(const engine::Camera& inCamera) const;
	std::vector<engine::Renderer*> Renderers() const;

	void FollowStatus(ObjectStatus* inStatus);
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*) { UpdateLayer(); }
	void HandleRevival() { UpdateLayer(); }

	engine::Color m_OutlineColor{0.5f, 1.0f, 1.0f, 1.0f};
	engine::Color m_FillColor{12.0f / 255.0f, 17.0f / 255.0f, 38.0f / 255.0f, 1.0f};
	bool m_HandleOutline = true;
	float m_OutlineWidth = 0.003f; // at a distance of one metre
	int m_RenderQueueOff = 2000;   // 0 or less keeps the materials' own
	int m_RenderQueueOn = 2000;

	std::vector<std::shared_ptr<engine::Material>> m_Materials; // instances used only here
	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Subscriptions m_StatusSubscriptions;
	engine::Ref<engine::SceneObject> m_Head; // of the ragdoll, if dead
	bool m_ShowOutline = true;               // on the local player's side
	bool m_IsTeammate = false;               // on that side, but not the local player
	bool m_IsTooNear = false;                // too near to the camera to be rendered
	bool m_IsInvulnerable = false;
	int m_Run = 0; // ID of the tasks started by `Reset`
};
