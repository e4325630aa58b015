/*
 * Three independent components that animate their object or its particles. RotationAnimation turns
 * the object a little in each update, while Rotator leaves the turning to an endless tween that
 * lives from enabling to disabling. SetCustomDataOnParticles writes an age into each particle per
 * update and looks for the floor once after each enabling.
 */
#include "game/fx/bodies/Motions.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/scene/Physics.h"

#include <utility>

using engine::Vector3;

namespace
{

const engine::Registration<RotationAnimation> ROTATION_ANIMATION_REGISTRATION("RotationAnimation");
const engine::Registration<Rotator> ROTATOR_REGISTRATION("Rotator");
const engine::Registration<SetCustomDataOnParticles> CUSTOM_DATA_REGISTRATION("SetCustomDataOnParticles");

constexpr float MAX_DROP = 4.0f;

} // namespace

void RotationAnimation::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RotationSpeed", &RotationAnimation::m_RotationSpeed);
	outType.Field("m_RotationAxis", &RotationAnimation::m_RotationAxis);
}

void RotationAnimation::HandleUpdate()
{
	const engine::Quaternion step =
	    engine::Quaternion::FromAxis(m_RotationSpeed * engine::Time::Delta(), m_RotationAxis);
	Holder().SetLocalRotation(Holder().LocalRotation() * step);
}

void Rotator::Describe(engine::TypeDescription& outType)
{
	outType.Field("speed", &Rotator::speed);
	outType.Field("axis", &Rotator::axis);
}

void Rotator::HandleEnabled()
{
	// The order must match the Axis enum, whose value is the index.
	constexpr Vector3 AXES[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};
	if (speed != 0.0f)
	{
		const float turn = speed > 0.0f ? 360.0f : -360.0f;
		// The turn has the sign of the speed, so the duration is positive: a speed of -90 gives
		// -360 degrees in 4 s. Zero is excluded above because it would divide by zero.
		m_Tweener = engine::Tween::TurnBy(Holder(), AXES[static_cast<int>(axis)] * turn, turn / speed)
		                .SetEase(engine::Ease::Linear)
		                .SetLoops(-1, engine::TweenLoop::Add);
	}
}

void Rotator::HandleDisabled()
{
	m_Tweener.Stop();
	m_Tweener = {};
}

void SetCustomDataOnParticles::HandleStarted()
{
	ps = GetComponent<engine::ParticleSystem>();
}

void SetCustomDataOnParticles::HandleUpdate()
{
	// Without rendering, particles are not simulated.
	if (engine::DrawDevice::Current() == nullptr)
	{
		return;
	}
	// Not in HandleEnabled, because new objects are only moved to their position afterwards.
	if (!std::exchange(m_HasFoundFloor, true))
	{
		// The height is not updated until the next enabling, even if the object moves.
		FindFloor();
	}
	for (engine::Particle& particle : ps->Particles())
	{
		// Rises from 0 at birth to 1 at the end: with 0.5 s of 2 s remaining it is 0.75.
		particle.Dissolved = 1.0f - particle.Remaining / particle.Lifetime;
	}
}

void SetCustomDataOnParticles::FindFloor()
{
	// Starts slightly above the object so that ground exactly at its height is still hit. The ray
	// therefore ends 3.9 below the object, not 4.
	const Vector3 start = Holder().Position() + Vector3::Up() * 0.1f;
	const auto ground = engine::PhysicsWorld::Raycast({start, -Vector3::Up()}, MAX_DROP, Physics::StaticObjects);
	ps->SetFloorHeight(ground ? ground->Point.Y : engine::ParticleSystem::NO_FLOOR);
}
