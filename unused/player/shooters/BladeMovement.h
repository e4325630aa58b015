#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/maths/Quaternion.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/fx/impacts/ImpactMaterial.h"
#include "unused/core/maths/Axis.h"

// Swept collision test for a blade: casts rays in small steps along the swing of the weapon, and reports every new kind
// of surface that it hits.
class BladeMovement final : public engine::Trackable
{
public:
	using Material = SoundParticleTable::Material;
	using RaycastHit = DestructionDefs::RaycastHit;
	// Parameters: the blade, its power, the direction of the ray, the hit, the material of the surface, and the
	// orientation of the blade's mark.
	using HitCallback = engine::Callback<void(BladeMovement&, float, const engine::Vector3&, const RaycastHit&,
	                                          Material, const engine::Quaternion&)>;

	static constexpr float ANGLE_STEP = 5.0f;
	static constexpr float GO_AHEAD_ANGLE = 15.0f;

	BladeMovement(engine::SceneObject& inWeapon, float inBladeLength, float inBladeOffset, Math::Axis inBladeAxis,
	              int inLayerMask);

	const HitCallback& HandleHitCallback() const { return m_HandleHitCallback; }
	void SetHandleHitCallback(HitCallback inCallback) { m_HandleHitCallback = std::move(inCallback); }

	// The owner has to start this task for each swing.
	engine::Task HandleBladeMovement(float inPower);
	void StopBladeMovement() { ++m_BladeMovementTaskID; }
	// An object at the latest hit of the blade.
	engine::SceneObject* GetBladeHitTransform() const { return m_BladeHitTransform.Get(); }
	void Destroy();

private:
	void CheckCollision(float inPower, const engine::Vector3& inPosition, const engine::Vector3& inDirection);
	void HandleHit(float inPower, const engine::Vector3& inDirection, const RaycastHit& inHit,
	               const engine::Vector3& inSweep);

	HitCallback m_HandleHitCallback;
	Material m_LastHitMaterial{};
	engine::Ref<engine::SceneObject> m_WeaponTransform;
	float m_BladeLength;
	float m_BladeOffset;
	Math::Axis m_BladeAxis;
	engine::Ref<engine::SceneObject> m_BladeHitTransform;
	int m_LayerMask;
	int m_BladeMovementTaskID = 0;
	// How far this swing has been tested.
	engine::Vector3 m_LastPosition;
	engine::Vector3 m_LastDirection;
};
