#pragma once

#include "engine/core/Component.h"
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

// Lets the player see his side-mates through walls, with a line around them, and lets whoever cannot be hurt glow. It
// stands on a character's model, and on each armour and weapon of his.
class OutlineMesh final : public engine::Component
{
public:
	// Side-mates walk through each other. Nearer than this one of them would fill the whole picture: he is not drawn,
	// and no shot stops at him.
	static constexpr float ROOM_TO_SEE = 0.75f;
	static bool IsNear(const engine::Vector3& inOne, const engine::Vector3& inOther, float inRoom = ROOM_TO_SEE);

	// From the template, but for the lists that grow with what the character puts on.
	std::vector<engine::Ref<engine::Renderer>> m_Meshes;
	std::vector<engine::Ref<ResourceLoader_Texture>> m_ResourceLoaders; // none: those beside it

	// Whether the outline is shown, whoever it is.
	bool HandleOutline() const { return m_HandleOutline; }
	void SetHandleOutline(bool inIsShown);
	// Outlined in white, for whom he has killed.
	void SetKiller(bool inIsKiller);
	// Glows; once stopped, it fades.
	void SetInvulnerability(bool inIsActive);
	// After its meshes have changed: copies their materials anew and looks whose side the character is on.
	void Reset();
	// Colours, width and queues, for another one's meshes.
	void CopyLookTo(OutlineMesh& outOther) const;

	// Gives the renderers copies of their materials, so that nobody else sees what is changed on them. Renderers that
	// shared a material share its copy. Returns the copies.
	static std::vector<std::shared_ptr<engine::Material>>
	CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers);
	static std::vector<std::shared_ptr<engine::Material>>
	CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers,
	                         const std::vector<std::shared_ptr<engine::Material>>& inSources);
	// Each once, in the order in which they are met.
	static std::vector<std::shared_ptr<engine::Material>>
	GetOriginalSharedMaterials(const std::vector<engine::Renderer*>& inRenderers);

	// The glow on one material. A start during the fade ends the fade.
	static void StartInvulnerability(engine::Material& outMaterial);
	static engine::Task StopInvulnerability(std::shared_ptr<engine::Material> inMaterial);
	static void StopInvulnerabilityImmediate(engine::Material& outMaterial);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleLateUpdate() override;

private:
	static constexpr float TALLEST = 2.2f;

	engine::Task WaitForTextures(int inRun);
	engine::Task CheckSide(int inRun);
	// A jammer takes the line from the player's mates alone. By their tag it is known whom a mate's line must not paint
	// over, and his killer needs his.
	bool IsTagged() const { return m_HandleOutline || !m_ShowOutline; }
	void SetMaterialValues();
	void KeepGlowing();
	void UpdateLayer();
	void SetTooNear(bool inIsTooNear);
	bool IsInTheWay(const engine::Camera& inCamera) const;
	bool HidesKiller(const engine::Vector3& inEye) const;
	std::vector<engine::Renderer*> Renderers() const;

	void FollowStatus(ObjectStatus* inStatus);
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*) { UpdateLayer(); }
	void HandleRevival() { UpdateLayer(); }

	engine::Color m_OutlineColor{0.5f, 1.0f, 1.0f, 1.0f};
	engine::Color m_FillColor{12.0f / 255.0f, 17.0f / 255.0f, 38.0f / 255.0f, 1.0f};
	bool m_HandleOutline = true;
	float m_OutlineWidth = 0.003f; // at a metre's distance
	int m_RenderQueueOff = 2000;   // 0 or less leaves the materials' own
	int m_RenderQueueOn = 2000;

	std::vector<std::shared_ptr<engine::Material>> m_Materials; // copies that nobody else has
	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Ref<engine::SceneObject> m_Head; // falls where his body does
	bool m_ShowOutline = true;               // on the player's side
	bool m_IsMate = false;                   // somebody else on that side
	bool m_IsKiller = false;
	bool m_IsTooNear = false; // he stands where the player stands
	bool m_IsInvulnerable = false;
	int m_Run = 0; // of the waits that `Reset` starts
};
