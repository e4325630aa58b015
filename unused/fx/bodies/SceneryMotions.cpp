/*
 * Moves simple scenery without physics. One component travels in a straight line between two
 * points and jumps back to the first; the other takes over the camera's rotation at each update.
 */
#include "unused/fx/bodies/SceneryMotions.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"

namespace
{

const engine::Registration<MovementAnimation> MOVEMENT_ANIMATION_REGISTRATION("MovementAnimation");
const engine::Registration<CameraFacingBillboard> BILLBOARD_REGISTRATION("CameraFacingBillboard");

constexpr float ARRIVED = 1.0f;
constexpr float PAUSE_AT_START = 0.1f;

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
		// Computed once, so the points must keep their relative placement, although their
		// positions are read again later.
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
	// Arrival counts within one unit. A step must be shorter than this zone: at speed 12 and 60
	// frames per second it is 0.2.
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
	// While this is off, HandleUpdate returns early, so the object rests at A.
	m_Moving = false;
	co_await engine::Seconds(PAUSE_AT_START);
	m_Moving = true;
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
