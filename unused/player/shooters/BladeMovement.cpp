/*
 * Follows a swinging weapon and casts rays along the arc between its successive poses, so that a
 * fast blade doesn't jump over a surface. The task samples the weapon once a frame and hands the
 * pose to CheckCollision, which splits the turn into steps; HandleHit places the mark and reports
 * a change of material. Raising the task id ends a swing. That has to happen before the next one
 * starts, as both would share the last pose.
 */
#include "unused/player/shooters/BladeMovement.h"

#include "engine/core/SceneObject.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/fx/impacts/SoundParticleMaterial.h"

using engine::Quaternion;
using engine::Vector3;

BladeMovement::BladeMovement(engine::SceneObject& inWeapon, float inBladeLength, float inBladeOffset,
                             Math::Axis inBladeAxis, int inLayerMask)
    : m_WeaponTransform(inWeapon), m_BladeLength(inBladeLength), m_BladeOffset(inBladeOffset), m_BladeAxis(inBladeAxis),
      m_BladeHitTransform(engine::SceneObject::Create("BladeHit")), m_LayerMask(inLayerMask)
{
}

void BladeMovement::Destroy()
{
	if (m_BladeHitTransform)
	{
		m_BladeHitTransform->Destroy();
	}
}

engine::Task BladeMovement::HandleBladeMovement(float inPower)
{
	const int id = m_BladeMovementTaskID;
	m_LastHitMaterial = {};
	// Forgets the previous swing: a zero direction makes CheckCollision take its first sample as
	// the start instead of sweeping from the old pose.
	m_LastPosition = m_LastDirection = Vector3::Zero();
	while (id == m_BladeMovementTaskID && m_WeaponTransform)
	{
		const Vector3 direction = Math::DirectionOf(*m_WeaponTransform, m_BladeAxis);
		CheckCollision(inPower, m_WeaponTransform->Position() + direction * m_BladeOffset, direction);
		co_await engine::EndOfFrame();
	}
}

void BladeMovement::CheckCollision(float inPower, const Vector3& inPosition, const Vector3& inDirection)
{
	if (m_LastDirection == Vector3::Zero())
	{
		m_LastPosition = inPosition;
		m_LastDirection = inDirection;
		return;
	}
	// The turn of a slow blade accumulates until it amounts to a step.
	const int steps = static_cast<int>(engine::Angle(m_LastDirection, inDirection) / ANGLE_STEP);
	if (steps == 0)
	{
		return;
	}
	const Vector3 axis = Cross(m_LastDirection, inDirection).Normalized();
	const Quaternion step = Quaternion::FromAxis(ANGLE_STEP, axis);
	const Vector3 sweep = (inDirection - m_LastDirection).Normalized();
	// The rays run ahead of the blade. A turn of 12 degrees makes two steps, whose rays lie 20 and
	// 25 degrees past the old direction; m_LastDirection moves on by 10, and the other 2 count
	// towards the next sweep.
	Vector3 ahead = Quaternion::FromAxis(GO_AHEAD_ANGLE, axis) * m_LastDirection;
	for (int i = 1; i <= steps; ++i)
	{
		const Vector3 point =
		    engine::Lerp(m_LastPosition, inPosition, static_cast<float>(i) / static_cast<float>(steps));
		ahead = step * ahead;
		m_LastDirection = step * m_LastDirection;
		if (const auto hit = engine::PhysicsWorld::Raycast({point, ahead}, m_BladeLength, m_LayerMask))
		{
			HandleHit(inPower, ahead, RaycastHit(*hit), sweep);
		}
	}
	m_LastPosition = inPosition;
}

void BladeMovement::HandleHit(float inPower, const Vector3& inDirection, const RaycastHit& inHit,
                              const Vector3& inSweep)
{
	if (!inHit.transform)
	{
		return;
	}
	const Quaternion rotation = Quaternion::LookRotation(inHit.normal, inSweep);
	if (m_BladeHitTransform)
	{
		m_BladeHitTransform->SetPose(inHit.point, rotation);
	}
	const auto* surface = inHit.transform->GetComponent<SoundParticleMaterial>();
	const Material material = surface != nullptr ? surface->GetMaterial() : Material::Default;
	// While the blade stays on one material, the mark moves but the callback stays silent.
	if (material != m_LastHitMaterial)
	{
		m_LastHitMaterial = material;
		m_HandleHitCallback(*this, inPower, inDirection, inHit, material, rotation);
	}
}
