#include "unused/showroom/T3PVCharTester.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/navigation/NavigationAgent.h"

#include <array>

namespace
{

const engine::Registration<T3PVCharTester> T3PV_CHAR_TESTER_REGISTRATION("T3PVCharTester");
const engine::Registration<CameraControllerFor3PVTest>
    CAMERA_CONTROLLER_FOR_3PV_TEST_REGISTRATION("CameraControllerFor3PVTest");

constexpr float TESTED_RUN_SPEED = 5.0f;
constexpr float TESTED_TURN = 5.0f; // degrees a frame
constexpr float NEAR_THE_POINT = 0.5f;
constexpr int MAX_TRIES = 30; // per frame, if hardly any point is reachable

struct WalkingKey
{
	engine::KeyCode Key;
	engine::Vector3 Direction;
};
const std::array<WalkingKey, 4> WALKING_KEYS{{{engine::KeyCode::W, engine::Vector3::Forward()},
                                              {engine::KeyCode::S, -engine::Vector3::Forward()},
                                              {engine::KeyCode::E, engine::Vector3::Right()},
                                              {engine::KeyCode::Q, -engine::Vector3::Right()}}};

void ToggleBy(engine::KeyCode inKey, bool& outValue)
{
	outValue = outValue != engine::Input::WentDown(inKey);
}

} // namespace

void T3PVCharTester::HandleUpdate()
{
	if (m_UseNavMeshAgent)
	{
		if (m_NavMeshAgent->RemainingDistance() < NEAR_THE_POINT)
		{
			ChooseDestination();
		}
		m_ActualSpeed = m_NavMeshAgent->Velocity().Length();
	}
	Walk();
	Toggle();
	SendToAnimator();
}

void T3PVCharTester::ChooseDestination()
{
	if (m_Points.empty())
	{
		GoToRandomPoint();
		return;
	}
	m_Index = (m_Index + 1) % static_cast<int>(m_Points.size());
	if (const engine::SceneObject* point = m_Points[static_cast<std::size_t>(m_Index)].Get())
	{
		m_NavMeshAgent->SetDestination(point->Position());
	}
}

void T3PVCharTester::GoToRandomPoint()
{
	for (int i = 0; i < MAX_TRIES; ++i)
	{
		engine::Vector3 way;
		do
		{
			way = {engine::Random::Range(-1.0f, 1.0f), 0.0f, engine::Random::Range(-1.0f, 1.0f)};
		} while (way.Length() > 1.0f);
		const engine::Vector3 place = Holder().Position() + way * static_cast<float>(m_RandomPointRadius);
		engine::Log::Information("New path calculated");
		if (m_NavMeshAgent->CalculatePath(place, m_NavMeshPath))
		{
			m_NavMeshAgent->SetPath(m_NavMeshPath);
			return;
		}
	}
}

void T3PVCharTester::Walk()
{
	for (const WalkingKey& key : WALKING_KEYS)
	{
		if (engine::Input::WentDown(key.Key))
		{
			m_ActualSpeed = m_Run ? TESTED_RUN_SPEED : m_Speed;
			m_IsWalking = true;
		}
	}
	for (const WalkingKey& key : WALKING_KEYS)
	{
		if (engine::Input::IsHeld(key.Key))
		{
			const float way = engine::Time::Delta() * m_ActualSpeed;
			Holder().SetPosition(Holder().Position() + Holder().Rotation() * key.Direction * way);
		}
	}
	const float turn = (engine::Input::IsHeld(engine::KeyCode::D) ? TESTED_TURN : 0.0f) -
	                   (engine::Input::IsHeld(engine::KeyCode::A) ? TESTED_TURN : 0.0f);
	Holder().SetRotation(engine::Quaternion::FromAxis(turn, engine::Vector3::Up()) * Holder().Rotation());
}

void T3PVCharTester::Toggle()
{
	ToggleBy(engine::KeyCode::C, m_Crouch);
	ToggleBy(engine::KeyCode::F, m_Shoot);
	ToggleBy(engine::KeyCode::R, m_Reload);
	ToggleBy(engine::KeyCode::LeftAlt, m_Aim);
	if (engine::Input::WentDown(engine::KeyCode::LeftShift))
	{
		m_Run = !m_Run;
		m_ActualSpeed = !m_IsWalking ? 0.0f : m_Run ? TESTED_RUN_SPEED : m_Speed;
	}
	for (const WalkingKey& key : WALKING_KEYS)
	{
		if (engine::Input::WentUp(key.Key))
		{
			m_ActualSpeed = 0.0f;
			m_IsWalking = false;
		}
	}
}

void T3PVCharTester::SendToAnimator()
{
	m_Animator->SetInteger("Weapon_Type", m_WeaponType);
	m_Animator->SetBool("Shoot", m_Shoot);
	m_Animator->SetBool("Reload", m_Reload);
	m_Animator->SetBool("Aim", m_Aim);
	m_Animator->SetBool("Run", m_Run);
	m_Animator->SetBool("Crouch", m_Crouch);
	m_Animator->SetFloat("Speed", m_ActualSpeed);
}

void T3PVCharTester::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_UseNavMeshAgent", &T3PVCharTester::m_UseNavMeshAgent);
	outType.Field("m_NavMeshAgent", &T3PVCharTester::m_NavMeshAgent);
	outType.Field("m_Animator", &T3PVCharTester::m_Animator);
	outType.Field("m_WeaponType", &T3PVCharTester::m_WeaponType);
	outType.Field("m_Speed", &T3PVCharTester::m_Speed);
	outType.Field("m_RandomPointRadius", &T3PVCharTester::m_RandomPointRadius);
	outType.Field("m_Points", &T3PVCharTester::m_Points);
}

void CameraControllerFor3PVTest::HandleStarted()
{
	m_Offset = Holder().Position() - m_Player->Position();
}

void CameraControllerFor3PVTest::HandleLateUpdate()
{
	Holder().SetPosition(m_Player->Position() + m_Offset);
}

void CameraControllerFor3PVTest::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Player", &CameraControllerFor3PVTest::m_Player);
}
