#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

namespace DestructionDefs
{
enum class DamageType : int;
}

class ObjectStatus;
struct HitInfo;

// Keeps a character's blob shadow on the ground: below the feet during jumps, below the ragdoll after death.
class ShadowSwitcher final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleLateUpdate() override;

private:
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*);
	void HandleRevival();
	void LowerToGround();

	engine::Ref<ObjectStatus> m_ObjectStatus; // nullptr: on this object or its parents
	engine::Ref<engine::SceneObject> m_BlobShadow;
	engine::Ref<engine::SceneObject> m_RagdollTransform;

	engine::Vector3 m_OriginalTransformLocalPosition;
	bool m_IsDead = false;
};

// Blob shadow of the local player. It stays on the ground during jumps and is switched off while out of view. An
// invisible renderer on its object reports when it would be rendered.
class PlayerShadowManager final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleUpdate() override;

private:
	void HandleWillRender();
	engine::Task HideUnseen();

	engine::Ref<engine::SceneObject> m_blobShadow;
	engine::Ref<engine::SceneObject> m_projectorShadow;

	engine::Ref<engine::SceneObject> m_Player;
	engine::Ref<engine::SceneObject> m_currentShadow;
	double m_timeOutOfView = 0.0;
};
