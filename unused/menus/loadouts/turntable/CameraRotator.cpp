/*
 * Orbits a target in two stages: dragging and the turning task change only the wanted yaw and
 * pitch, and RotateCamera moves the camera part of the way there. Each late update reads the
 * pointer, limits the pitch and then moves, so the camera never heads for a pitch outside the
 * limits there. Without a target nothing moves.
 */
#include "unused/menus/loadouts/turntable/CameraRotator.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Screen.h"
#include "unused/menus/loadouts/turntable/SceneRotator.h"

#include <cmath>

using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<CameraRotator> CAMERA_ROTATOR_REGISTRATION("CameraRotator");

constexpr float DEGREES_PER_FRAME = 5.0f;
constexpr float TOUCH_GAIN = 0.05f;
constexpr float MOUSE_GAIN = 0.02f;

} // namespace

void CameraRotator::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Target", &CameraRotator::m_Target);
	outType.Field("m_CameraSpeed", &CameraRotator::m_CameraSpeed);
	outType.Field("m_XSpeed", &CameraRotator::m_XSpeed);
	outType.Field("m_YSpeed", &CameraRotator::m_YSpeed);
	outType.Field("m_YMinLimit", &CameraRotator::m_YMinLimit);
	outType.Field("m_YMaxLimit", &CameraRotator::m_YMaxLimit);
	outType.Operation("RotateToHeister", &CameraRotator::RotateToHeister);
	outType.Operation("RotateToCop", &CameraRotator::RotateToCop);
}

void CameraRotator::HandleStarted()
{
	m_X = Holder().Euler().Y;
	// Brings the pitch into the range around zero: 350 becomes -10, which lies within the default
	// limits, while 350 itself would be clamped to 80.
	m_Y = engine::DeltaAngle(0.0f, Holder().Euler().X);
	if (m_Target)
	{
		m_Offset = Holder().Position() - m_Target->Position();
		m_Distance = std::abs(m_Offset.Z);
	}
}

void CameraRotator::HandleLateUpdate()
{
	if (m_Target)
	{
		FollowPointer();
		m_Y = SceneRotator::ClampAngle(m_Y, m_YMinLimit, m_YMaxLimit);
		RotateCamera();
	}
}

void CameraRotator::FollowPointer()
{
	if (!engine::Input::Touches().empty())
	{
		const engine::Touch& touch = engine::Input::Touches().front();
		if (touch.Phase == engine::TouchPhase::Began)
		{
			m_Firstpoint = touch.Position;
		}
		else if (touch.Phase == engine::TouchPhase::Moved)
		{
			const Vector2 way = touch.Position - m_Firstpoint;
			// The way counts from the start of the touch, not from the last frame, so a longer
			// drag turns faster. At distance 5 and speed 120, half a screen width adds 5 * 120 *
			// 0.5 * 0.05 = 15 degrees per moved frame.
			m_X += m_Distance * m_XSpeed * (way.X / static_cast<float>(engine::Screen::Width())) * TOUCH_GAIN;
			m_Y -= m_YSpeed * (way.Y / static_cast<float>(engine::Screen::Height())) * TOUCH_GAIN;
		}
	}
	else if (engine::Input::IsHeld(engine::KeyCode::MouseLeft))
	{
		m_X += engine::Input::Axis("Mouse X") * m_XSpeed * m_Distance * MOUSE_GAIN;
		// The axis points down.
		m_Y += engine::Input::Axis("Mouse Y") * m_YSpeed * MOUSE_GAIN;
	}
}

void CameraRotator::RotateCamera()
{
	// At speed 5 and 1/60 second this is 1/12 of the remaining way, which gives the soft stop.
	const float part = m_CameraSpeed * engine::Time::Delta();
	const engine::Quaternion turned = engine::Quaternion::FromEuler(m_Y, m_X, 0.0f);
	const Vector3 place = turned * Vector3(0.0f, 0.0f, -m_Distance) + m_Target->Position();
	Holder().SetPose(engine::Lerp(Holder().Position(), {place.X, place.Y + m_Offset.Y, place.Z}, part),
	                 engine::Slerp(Holder().Rotation(), turned, part));
}

void CameraRotator::Turn(float inYaw)
{
	if (m_Target)
	{
		m_Turning.Stop();
		m_Turning = StartTask(RotateToChar(0.0f, inYaw));
	}
}

// Needs m_Target, which Turn checks first, because RotateCamera reads its position.
engine::Task CameraRotator::RotateToChar(float /*inX*/, float inY)
{
	while (std::abs(m_X - inY) > DEGREES_PER_FRAME)
	{
		RotateCamera();
		co_await engine::NextFrame();
		// The yaw only grows: 360 becomes 365, wraps to 5 and so ends a turn to 0.
		// HandleLateUpdate then brings the camera the rest of the way to m_X.
		m_X = SceneRotator::ClampAngle(m_X + DEGREES_PER_FRAME, 0.0f, 360.0f);
		m_Y = engine::MoveTowards(m_Y, 0.0f, 1.0f);
	}
}
