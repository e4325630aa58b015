#include "game/fx/bodies/Motions.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/scene/Physics.h"

#include <utility>

using engine::Vector3;

namespace
{

const engine::Registration<MovementAnimation> MOVEMENT_ANIMATION_REGISTRATION("MovementAnimation");
const engine::Registration<RotationAnimation> ROTATION_ANIMATION_REGISTRATION("RotationAnimation");
const engine::Registration<Rotator> ROTATOR_REGISTRATION("Rotator");
const engine::Registration<CameraFacingBillboard> BILLBOARD_REGISTRATION("CameraFacingBillboard");
const engine::Registration<SetCustomDataOnParticles> CUSTOM_DATA_REGISTRATION("SetCustomDataOnParticles");

constexpr float ARRIVED = 1.0f;
constexpr float PAUSE_AT_START = 0.1f;
constexpr float MAX_DROP = 4.0f;

} // namespace

void MovementAnimation::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MovementSpeed", &MovementAnimation::m_MovementSpeed);
	outType.Field("m_PointA", &MovementAnimation::m_PointA);
	outType.Field("m_PointB", &MovementAnimation::m_PointB);
	outType.Field("m_OffSet", &MovementAnimation::m_OffSet);
	outType.Field("m_Moving", &MovementAnimation::m_Moving);
}

void MovementAnimation::HandleCreated()
{
	if (m_PointA && m_PointB)
	{
		m_Direction = (m_PointB->Position() - m_PointA->Position()).Normalized();
	}
}

void MovementAnimation::HandleUpdate()
{
	if (!m_Moving || !m_PointA || !m_PointB)
	{
		return;
	}
	m_DistanceToTarget = Distance(Holder().Position(), m_PointB->Position() + m_OffSet);
	if (m_DistanceToTarget < ARRIVED)
	{
		StartTask(Restart());
		return;
	}
	Holder().SetPosition(Holder().Position() + m_Direction * (engine::Time::Delta() * m_MovementSpeed));
}

engine::Task MovementAnimation::Restart()
{
	Holder().SetPosition(m_PointA->Position() + m_OffSet);
	m_Moving = false;
	co_await engine::Seconds(PAUSE_AT_START);
	m_Moving = true;
}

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
	constexpr Vector3 AXES[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};
	if (speed != 0.0f)
	{
		const float turn = speed > 0.0f ? 360.0f : -360.0f;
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

void CameraFacingBillboard::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Camera", &CameraFacingBillboard::m_Camera);
}

void CameraFacingBillboard::HandleUpdate()
{
	if (m_Camera)
	{
		Holder().SetRotation(m_Camera->Holder().Rotation());
	}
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
		FindFloor();
	}
	for (engine::Particle& particle : ps->Particles())
	{
		particle.Dissolved = 1.0f - particle.Remaining / particle.Lifetime;
	}
}

void SetCustomDataOnParticles::FindFloor()
{
	const Vector3 start = Holder().Position() + Vector3::Up() * 0.1f;
	const auto ground = engine::PhysicsWorld::Raycast({start, -Vector3::Up()}, MAX_DROP, Physics::StaticObjects);
	ps->SetFloorHeight(ground ? ground->Point.Y : engine::ParticleSystem::NO_FLOOR);
}
