#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/maths/Quaternion.h"
#include "game/core/maths/Axis.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/fx/impacts/ImpactMaterial.h"

// Sweeps a blade through space along with its weapon, in small steps, and tells of every new kind of surface that it
// meets.
class BladeMovement final : public engine::Trackable
{
public:
	using Material = SoundParticleTable::Material;
	using RaycastHit = DestructionDefs::RaycastHit;
	// The blade, its power, the way that it looks ahead, what it has met, of which kind, and how it lies there.
	using HitCallback = engine::Callback<void(BladeMovement&, float, const engine::Vector3&, const RaycastHit&,
	                                          Material, const engine::Quaternion&)>;

	static constexpr float ANGLE_STEP = 5.0f;
	static constexpr float GO_AHEAD_ANGLE = 15.0f;

	BladeMovement(engine::SceneObject& inWeapon, float inBladeLength, float inBladeOffset, Math::Axis inBladeAxis,
	              int inLayerMask);

	const HitCallback& HandleHitCallback() const { return m_HandleHitCallback; }
	void SetHandleHitCallback(HitCallback inCallback) { m_HandleHitCallback = std::move(inCallback); }

	// To be started by the owner, for each swing.
	engine::Task HandleBladeMovement(float inPower);
	void StopBladeMovement() { ++m_BladeMovementTaskID; }
	// Lies where the blade has hit last.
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
	// Of this swing, as far as it has been looked at.
	engine::Vector3 m_LastPosition;
	engine::Vector3 m_LastDirection;
};
