#include "game/player/control/DeathCam.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/appearance/Outlines.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Physics.h"

#include <algorithm>
#include <cmath>

using engine::Quaternion;
using engine::Vector3;

namespace
{

constexpr float RATE = 5.0f; // of the remaining angle, per second
constexpr float BODY = 0.3f; // metres; anything closer is the player's own body

// In metres: a view is open if no obstacle is closer than this. The fall of the camera tilts the view down a little.
constexpr float OPEN_VIEW = 4.0f;
constexpr float VIEW_DOWN = 12.0f;
constexpr float VIEW_SIDES[] = {-25.0f, 0.0f, 25.0f};
constexpr float VIEW_STEP = 15.0f;

// Keeps the killer between the messages at the top of the screen and those about the death.
constexpr Vector3 CHEST{0.0f, 1.3f, 0.0f};
constexpr Vector3 HEAD{0.0f, 1.7f, 0.0f};
constexpr Vector3 NAME{0.0f, 2.1f, 0.0f};
constexpr float HIGHEST_NAME = 0.7f; // of the screen's height
constexpr float LOWEST_CHEST = 0.36f;
constexpr float MAX_RISE = 40.0f;

} // namespace

DeathCam::DeathCam(PlayerGameData& inData, PlayerStatus& inStatus, const engine::SceneObject& inBody,
                   const engine::Ref<engine::SceneObject>& inEyes)
    : m_PlayerGameData(inData), m_Status(inStatus), m_Body(inBody), m_Eyes(inEyes)
{
}

DeathCam::~DeathCam() = default;

void DeathCam::Enable()
{
	m_Status.OnDestruction.Add(this, &DeathCam::HandleDestruction);
}

void DeathCam::Disable()
{
	m_Status.OnDestruction.Remove(this, &DeathCam::HandleDestruction);
	End();
}

void DeathCam::End()
{
	OutlineKiller(false);
	m_PlayerGameData.SetKiller(nullptr);
	m_PlayerGameData.SetKillerInSight(false);
	m_Turn = 0.0f;
	m_Rise = 0.0f;
}

void DeathCam::HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	m_Status.StartTask(Show());
}

engine::Task DeathCam::Show()
{
	co_await engine::NextFrame();
	float goal = FindOpenView();
	while (m_Status.IsDeath())
	{
		const bool isInSight = IsKillerInSight();
		m_PlayerGameData.SetKillerInSight(isInSight);
		OutlineKiller(isInSight);
		if (isInSight)
		{
			goal = TurnToKiller();
			RiseToKiller();
		}
		m_Turn += std::remainder(goal - m_Turn, 360.0f) * std::min(1.0f, RATE * engine::Time::Delta());
		co_await engine::NextFrame();
	}
	End();
}

// --- The killer ---

bool DeathCam::IsKillerInSight() const
{
	const engine::SceneObject* killer = m_PlayerGameData.Killer();
	if (!m_Eyes || killer == nullptr)
	{
		return false;
	}
	const Vector3 eyes = m_Eyes->Position();
	const auto isFree = [&](const Vector3& inPart) {
		const Vector3 way = killer->Position() + inPart - eyes;
		return std::hypot(way.X, way.Z) > BODY &&
		       !engine::PhysicsWorld::Raycast({eyes, way}, way.Length(), Physics::StaticObjects);
	};
	return isFree(CHEST) || isFree(HEAD);
}

float DeathCam::TurnToKiller() const
{
	const Vector3 way = m_PlayerGameData.Killer()->Position() - m_Eyes->Position();
	return std::atan2(way.X, way.Z) * engine::RADIANS_TO_DEGREES - m_Body.Euler().Y;
}

void DeathCam::RiseToKiller()
{
	const engine::Camera* camera = m_PlayerGameData.SceneCamera();
	if (camera == nullptr)
	{
		return;
	}
	const Vector3 feet = m_PlayerGameData.Killer()->Position();
	const Vector3 name = camera->WorldToViewport(feet + NAME);
	const Vector3 chest = camera->WorldToViewport(feet + CHEST);
	// If the killer is very close, name and chest don't fit on the screen together: then the view stays where it is.
	const float above = std::min(name.Y - HIGHEST_NAME, chest.Y - LOWEST_CHEST);
	const float below = std::min(LOWEST_CHEST - chest.Y, HIGHEST_NAME - name.Y);
	const float way = std::max(above, 0.0f) - std::max(below, 0.0f);
	if (chest.Z > 0.0f && name.Z > 0.0f)
	{
		const float step = way * camera->FieldOfView() * std::min(1.0f, RATE * engine::Time::Delta());
		m_Rise = std::clamp(m_Rise + step, -MAX_RISE, MAX_RISE);
	}
}

void DeathCam::OutlineKiller(bool inIsOutlined)
{
	if (inIsOutlined)
	{
		// The killer may have changed weapons, or put on heavy armour.
		NetStateUtils::SetUpOutlineMeshes(*m_PlayerGameData.Killer(), m_Outlines);
	}
	for (const engine::Ref<OutlineMesh>& outline : m_Outlines)
	{
		if (outline)
		{
			outline->SetKiller(inIsOutlined && outline->Holder().IsActive());
		}
	}
	if (!inIsOutlined)
	{
		m_Outlines.clear();
	}
}

// --- The open view ---

float DeathCam::FindOpenView() const
{
	if (!m_Eyes)
	{
		return 0.0f;
	}
	const auto measure = [this](float inTurn) {
		float room = OPEN_VIEW;
		for (const float side : VIEW_SIDES)
		{
			const Quaternion view = m_Body.Rotation() * Quaternion::FromAxis(inTurn + side, Vector3::Up()) *
			                        Quaternion::FromAxis(VIEW_DOWN, Vector3::Right());
			const auto hit = engine::PhysicsWorld::Raycast({m_Eyes->Position(), view * Vector3::Forward()}, OPEN_VIEW,
			                                               Physics::StaticObjects);
			room = std::min(room, hit ? hit->Distance : OPEN_VIEW);
		}
		return room;
	};
	float best = 0.0f;
	float most = measure(best);
	for (float turn = VIEW_STEP; turn <= 180.0f && most < OPEN_VIEW; turn += VIEW_STEP)
	{
		for (const float way : {turn, -turn})
		{
			const float room = measure(way);
			if (room > most)
			{
				best = way;
				most = room;
			}
		}
	}
	return best;
}
