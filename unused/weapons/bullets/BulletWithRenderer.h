#pragma once

#include "game/weapons/bullets/BulletWithEffect.h"

namespace engine
{
class Renderer;
}

// A bullet with a visible body that sticks in what it hits, like an arrow.
class BulletWithRenderer : public BulletWithEffect
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override { ResetLocalCoordinates(); }

protected:
	void AttachProjectileToCollider(const RaycastHit& inHit, const engine::Vector3& inDirection) override;
	void TryDestroy() override { StartTask(StartDestroyAction()); }
	void CreateParticle(SoundParticleTable::Material inMaterial, bool inDoDecal, const RaycastHit& inHit) override;
	// Runs from the end of the flight until the bullet is back in its pool.
	virtual engine::Task StartDestroyAction() = 0;

	void StoreLocalCoordinates(engine::SceneObject& inParent);
	void ResetLocalCoordinates() { m_ParentTransform = nullptr; }
	void HideRenderer();

	engine::Ref<engine::Renderer> m_Renderer;
	SoundParticleTable::Material m_LastHitMaterial = SoundParticleTable::Material::Default;

private:
	engine::Ref<engine::SceneObject> m_ParentTransform;
	engine::Vector3 m_LocalPosition;
	engine::Quaternion m_LocalRotation;
};
