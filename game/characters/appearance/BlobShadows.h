#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

namespace DestructionDefs
{
enum class DamageType : int;
}

class ObjectStatus;
struct HitInfo;

// Keeps the round shadow below somebody under his limp body once he is dead.
class ShadowSwitcher final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleLateUpdate() override;
	void HandleDestroyed() override;

private:
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*);
	void HandleRevival();

	engine::Ref<ObjectStatus> m_ObjectStatus; // none: of whoever carries this
	engine::Ref<engine::SceneObject> m_BlobShadow;
	engine::Ref<engine::SceneObject> m_RagdollTransform;

	engine::Vector3 m_OriginalTransformLocalPosition;
	bool m_IsDead = false;
};

// The player's own round shadow: it lies on the ground below him, also while he jumps, and is only there while he
// looks at it. Its object has a renderer that draws nothing but tells when it would be seen.
class PlayerShadowManager final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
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
