#include "game/player/control/DeathCam.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/core/scene/Physics.h"

#include <algorithm>

using engine::Quaternion;
using engine::Vector3;

namespace
{

constexpr float RATE = 5.0f; // of the remaining angle, per second

// In metres: a view is open if no obstacle is closer than this, also in its lower half.
constexpr float OPEN_VIEW = 4.0f;
constexpr float VIEW_DOWN = 12.0f;
constexpr float VIEW_SIDES[] = {-25.0f, 0.0f, 25.0f};
constexpr float VIEW_STEP = 15.0f;

} // namespace

DeathCam::DeathCam(PlayerStatus& inStatus, const engine::SceneObject& inBody,
                   const engine::Ref<engine::SceneObject>& inEyes)
    : m_Status(inStatus), m_Body(inBody), m_Eyes(inEyes)
{
}

void DeathCam::Enable()
{
	m_Status.OnDestruction.Add(this, &DeathCam::HandleDestruction);
}

void DeathCam::Disable()
{
	m_Status.OnDestruction.Remove(this, &DeathCam::HandleDestruction);
	m_Turn = 0.0f;
}

void DeathCam::HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	m_Status.StartTask(Show());
}

engine::Task DeathCam::Show()
{
	co_await engine::NextFrame();
	const float goal = FindOpenView();
	while (m_Status.IsDeath())
	{
		m_Turn += (goal - m_Turn) * std::min(1.0f, RATE * engine::Time::Delta());
		co_await engine::NextFrame();
	}
	m_Turn = 0.0f;
}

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
