/*
 * Turns its holder between two characters and lets it rise while the player drags. A task steps
 * the wanted yaw, while each late update handles the press and the height. BeginPress stores where
 * a press began and what it hit, and the later drag and release rely on that. A tap on the
 * character of the other side starts the same turn as the public methods. The places' clips move
 * the characters themselves, and going back also turns the view to the heister.
 */
#include "unused/menus/loadouts/turntable/SceneRotator.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/UiManager.h"
#include "game/defs/match/MultiplayerDefs.h"

#include <algorithm>
#include <cmath>
#include <limits>

using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<SceneRotator> SCENE_ROTATOR_REGISTRATION("SceneRotator");
const engine::Registration<CharacterPlace> CHARACTER_PLACE_REGISTRATION("CharacterPlace");

// Both are values of m_X, which RotateCamera negates before it turns the holder.
constexpr float COP_YAW = 0.0f;
constexpr float HEISTER_YAW = 180.0f;
constexpr float TURN_STEP = 5.0f; // degrees per frame
constexpr float ANGLE_TOLERANCE = 0.1f;
constexpr float MAX_RISE = 0.3f;
constexpr float TAP_PIXELS = 2.0f;
constexpr float UNLIMITED_DISTANCE = std::numeric_limits<float>::infinity();

} // namespace

void SceneRotator::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Camera", &SceneRotator::m_Camera);
	outType.Field("m_CameraSpeed", &SceneRotator::m_CameraSpeed);
	outType.Field("m_YSpeed", &SceneRotator::m_YSpeed);
	outType.Operation("RotateToHeister", &SceneRotator::RotateToHeister);
	outType.Operation("RotateToCop", &SceneRotator::RotateToCop);
}

void SceneRotator::HandleStarted()
{
	m_X = Holder().Euler().Y;
	m_Y = Holder().Euler().X;
	// Both the lowest height of the rise and the place to return to.
	m_OriginalPosition = Holder().Position();
}

void SceneRotator::RotateToHeister()
{
	TurnTo(MultiplayerDefs::Side::SideRed);
}

void SceneRotator::RotateToCop()
{
	TurnTo(MultiplayerDefs::Side::SideBlue);
}

void SceneRotator::TurnTo(MultiplayerDefs::Side inSide)
{
	// Set when the turn starts, not when it ends, so another tap on the same character does not
	// restart it.
	m_Side = inSide;
	// Two turns at once would never end.
	m_Turning.Stop();
	m_Turning = StartTask(RotateToChar(0.0f, inSide == MultiplayerDefs::Side::SideBlue ? COP_YAW : HEISTER_YAW));
}

engine::Task SceneRotator::RotateToChar(float /*inX*/, float inY)
{
	// The yaw only grows. From 0 to 180 it stops at 175; from 180 to 0 it passes 360, where 365
	// wraps to 5.
	while (std::abs(m_X - inY) > TURN_STEP)
	{
		RotateCamera();
		co_await engine::NextFrame();
		m_X = ClampAngle(m_X + TURN_STEP, 0.0f, 360.0f);
		m_Y = engine::MoveTowards(m_Y, 0.0f, 1.0f);
	}
	// The steps may miss the angle slightly.
	m_X = inY;
	// Compares with -inY because the holder turns to -m_X. DeltaAngle treats 180 and -180 as
	// equal, and the tolerance is needed since the Slerp only draws nearer.
	while (std::abs(engine::DeltaAngle(Holder().Euler().Y, -inY)) > ANGLE_TOLERANCE)
	{
		RotateCamera();
		co_await engine::NextFrame();
	}
}

void SceneRotator::RotateCamera()
{
	const engine::Quaternion target = engine::Quaternion::FromEuler(0.0f, -m_X, 0.0f);
	Holder().SetRotation(engine::Slerp(Holder().Rotation(), target, m_CameraSpeed * engine::Time::Delta()));
}

float SceneRotator::ClampAngle(float inAngle, float inMin, float inMax)
{
	// Takes off one full turn at most: 365 becomes 5, but 800 becomes 440 and is then clamped.
	// With a minimum of 0, -10 becomes 0, not 350.
	if (inAngle < -360.0f)
	{
		inAngle += 360.0f;
	}
	else if (inAngle > 360.0f)
	{
		inAngle -= 360.0f;
	}
	return std::clamp(inAngle, inMin, inMax);
}

void SceneRotator::HandleLateUpdate()
{
	// Stops only the player's input; a turn that is started still runs.
	if (!m_Enabled)
	{
		GoToOriginalPosition();
	}
	else if (!engine::Input::Touches().empty())
	{
		FollowTouch();
	}
	else
	{
		FollowMouse();
	}
	const Vector3 place = Holder().Position();
	// A negative m_Y raises the holder. From an original height of 1, an m_Y of -1 asks for 2 and
	// gets 1.3.
	const float height = std::clamp(place.Y - m_Y, m_OriginalPosition.Y, m_OriginalPosition.Y + MAX_RISE);
	Holder().SetPosition(engine::Lerp(place, Vector3(place.X, height, place.Z), m_CameraSpeed * engine::Time::Delta()));
}

void SceneRotator::FollowTouch()
{
	const engine::Touch& touch = engine::Input::Touches().front();
	switch (touch.Phase)
	{
	case engine::TouchPhase::Began:
		BeginPress(touch.Position);
		break;
	case engine::TouchPhase::Moved:
		if (m_IsHit)
		{
			// Measured from the start of the press as a part of the screen height. At speed 120, a
			// way of 0.5 adds 120 * 0.5 * -0.05 = -3 to m_Y.
			const float way = (touch.Position.Y - m_Firstpoint.Y) / static_cast<float>(engine::Screen::Height());
			m_Y += m_YSpeed * way * -0.05f;
		}
		break;
	case engine::TouchPhase::Ended:
		EndPress(touch.Position);
		break;
	default:
		break;
	}
}

void SceneRotator::FollowMouse()
{
	const Vector2 mouse = engine::Input::MousePosition();
	if (engine::Input::WentDown(engine::KeyCode::MouseLeft))
	{
		BeginPress(mouse);
	}
	else if (engine::Input::WentUp(engine::KeyCode::MouseLeft))
	{
		EndPress(mouse);
	}
	else if (!engine::Input::IsHeld(engine::KeyCode::MouseLeft))
	{
		// Also reached on a touch screen once no finger is down, as the frame then comes here
		// instead of to FollowTouch.
		GoToOriginalPosition();
	}
	else if (m_IsHit)
	{
		// The axis points down.
		m_Y += engine::Input::Axis("Mouse Y") * m_YSpeed * 0.02f;
	}
}

void SceneRotator::BeginPress(Vector2 inPoint)
{
	m_Firstpoint = inPoint;
	// Kept until the release, so a press that began on the UI never counts as a tap on a
	// character.
	m_PressHitUi = engine::EventSystem::IsPointerOver();
	m_IsHit = !m_PressHitUi && m_Camera &&
	          engine::PhysicsWorld::Raycast(m_Camera->ScreenToRay(inPoint), UNLIMITED_DISTANCE).has_value();
}

void SceneRotator::EndPress(Vector2 inPoint)
{
	// Compares only the two end points; from 2 pixels on, the press was a drag.
	if (!m_PressHitUi && (inPoint - m_Firstpoint).Length() < TAP_PIXELS)
	{
		DetectClick(inPoint);
	}
}

void SceneRotator::DetectClick(Vector2 inPoint)
{
	if (!m_Camera)
	{
		return;
	}
	// Goes through all hits, because another collider may lie in front of the character.
	for (const engine::RayHit& hit :
	     engine::PhysicsWorld::RaycastAll(m_Camera->ScreenToRay(inPoint), UNLIMITED_DISTANCE))
	{
		const auto* place = hit.Collider->GetComponentInParents<CharacterPlace>();
		if (place == nullptr || place->Side() == m_Side)
		{
			continue;
		}
		// The heister can be tapped at any time, the police officer only while the "Loadout"
		// element is visible.
		if (place->Side() != MultiplayerDefs::Side::SideBlue)
		{
			RotateToHeister();
		}
		else if (engine::UiManager::IsVisible("Loadout"))
		{
			RotateToCop();
		}
	}
}

void SceneRotator::GoToOriginalPosition()
{
	// Forgets the drag, or the height step in HandleLateUpdate would push the holder up again.
	m_Y = 0.0f;
	Holder().SetPosition(
	    engine::Lerp(Holder().Position(), m_OriginalPosition, m_CameraSpeed * 0.1f * engine::Time::Delta()));
}

// --- Character positions ---

void CharacterPlace::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Side", &CharacterPlace::m_Side);
}

void CharacterPlace::HandleStarted()
{
	m_Animation = GetComponent<engine::ClipPlayer>();
}

void CharacterPlace::Play()
{
	Run(2.0f, 0.0f);
}

void CharacterPlace::PlayReverse()
{
	if (SceneRotator* rotator = SceneRotator::Instance())
	{
		rotator->RotateToHeister();
	}
	// Backwards from the end of the clip, at the same pace as Play; from time 0 nothing would be
	// left to play.
	Run(-2.0f, 1.0f);
}

void CharacterPlace::Run(float inSpeed, float inNormalizedTime)
{
	if (!m_Animation)
	{
		return;
	}
	const char* name = m_Side == MultiplayerDefs::Side::SideBlue ? "CopPlace" : "HeisterPlace";
	// A missing clip leaves the character where it is. Speed and time are set before Play, so that
	// it starts from the right end.
	if (engine::ClipState* state = m_Animation->FindState(name))
	{
		state->Speed = inSpeed;
		state->SetNormalizedTime(inNormalizedTime);
		m_Animation->Play(name);
	}
}
