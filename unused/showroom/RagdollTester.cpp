#include "unused/showroom/RagdollTester.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joints.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/ragdoll/RagdollPart.h"

#include <chrono>
#include <limits>
#include <stdexcept>

namespace
{

const engine::Registration<RagdollRunTest> RAGDOLL_RUN_TEST_REGISTRATION("RagdollRunTest");
const engine::Registration<RagdollTester> RAGDOLL_TESTER_REGISTRATION("RagdollTester");

constexpr float TEST_FORCE = 3000.0f;

// Spring of the dragger, and drag of the dragged body.
constexpr float DRAG_SPRING = 1000.0f;
constexpr float DRAG_DAMPER = 5.0f;
constexpr float DRAG_DISTANCE = 1.0f;
constexpr float DRAGGED_DRAG = 10.0f;
constexpr float DRAGGED_ANGULAR_DRAG = 5.0f;

} // namespace

void RagdollRunTest::HandleCreated()
{
	m_Ragdoll = Holder().GetComponent<RagdollController>();
}

void RagdollRunTest::HandleUpdate()
{
	if (m_Ragdoll->RagdollActive())
	{
		return;
	}
	Holder().SetPosition(Holder().Position() + m_Speed * engine::Time::Delta());
	m_Timer += m_AutoKill ? engine::Time::Delta() : 0.0f;
	if (m_Timer > m_AutoKillTime)
	{
		m_Timer = 0.0f;
		m_Ragdoll->SetRagdollActive(true);
	}
}

void RagdollRunTest::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Speed", &RagdollRunTest::m_Speed);
	outType.Field("m_AutoKill", &RagdollRunTest::m_AutoKill);
	outType.Field("m_AutoKillTime", &RagdollRunTest::m_AutoKillTime);
}

void RagdollTester::HandleCreated()
{
	SetTestType(TesterType::HitAndRagdoll);
	m_TestCamera = Holder().GetComponent<engine::Camera>();
	if (!m_TestCamera)
	{
		engine::Log::Error("No camera");
	}
}

std::string RagdollTester::TypeName() const
{
	return std::string(engine::EnumName(m_Type));
}

void RagdollTester::SetTestType(TesterType inType)
{
	m_Type = inType;
	if (m_InfoText)
	{
		m_InfoText->SetText(TypeName());
	}
}

void RagdollTester::ResetScene()
{
	engine::Scenes::Load(engine::Scenes::Active().Name());
}

void RagdollTester::HandleUpdate()
{
	if (!m_TestCamera || !engine::Input::WentDown(engine::KeyCode::MouseLeft))
	{
		return;
	}
	const engine::Ray ray = m_TestCamera->ScreenToRay(engine::Input::MousePosition());
	const auto hit = engine::PhysicsWorld::Raycast(ray, std::numeric_limits<float>::infinity());
	if (!hit)
	{
		return;
	}
	engine::Log::Information("Hit " + hit->Collider->Holder().Name());
	engine::RigidBody* body = hit->Collider->Body();
	auto* part = body == nullptr ? nullptr : body->Holder().GetComponent<RagdollPart>();
	if (part == nullptr)
	{
		return;
	}
	const auto start = std::chrono::steady_clock::now();
	TestOn(*part, *hit, ray.Direction.Normalized() * TEST_FORCE);
	const auto passed = std::chrono::steady_clock::now() - start;
	if (m_InfoText)
	{
		const auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(passed).count();
		m_InfoText->SetText(TypeName() + " - " + std::to_string(milliseconds) + " miliseconds");
	}
}

void RagdollTester::TestOn(RagdollPart& inPart, const engine::RayHit& inHit, const engine::Vector3& inForce)
{
	RagdollController& ragdoll = *inPart.Ragdoll();
	switch (m_Type)
	{
	case TesterType::PhysicalHit:
	case TesterType::HitAndRagdoll:
	case TesterType::RagdollFreeze:
		ragdoll.SetRagdollActive(true);
		if (m_Type == TesterType::PhysicalHit)
		{
			inPart.Body().SetKinematic(false);
		}
		inPart.Body().AddForceAtPosition(inForce, inHit.Point, engine::ForceMode::Acceleration);
		break;
	case TesterType::Dismember:
		inPart.m_PartHidden = true;
		break;
	case TesterType::Explode:
		break;
	case TesterType::Standup:
		if (ragdoll.RagdollActive())
		{
			ragdoll.StandUp(false);
		}
		ragdoll.RestoreAllParts();
		break;
	case TesterType::DragRagdoll:
		ragdoll.SetRagdollActive(true);
		Drag(inHit);
		break;
	default:
		throw std::out_of_range("RagdollTester: unknown test type " + std::to_string(static_cast<int>(m_Type)));
	}
}

void RagdollTester::Drag(const engine::RayHit& inHit)
{
	if (!m_SpringJoint)
	{
		engine::SceneObject& dragger = engine::SceneObject::Create("Rigidbody dragger");
		dragger.AddComponent<engine::RigidBody>().SetKinematic(true);
		m_SpringJoint = dragger.AddComponent<engine::SpringJoint>();
	}
	m_SpringJoint->Holder().SetPosition(inHit.Point);
	m_SpringJoint->SetAnchor(engine::Vector3());
	m_SpringJoint->SetSpring(DRAG_SPRING);
	m_SpringJoint->SetDamper(DRAG_DAMPER);
	m_SpringJoint->SetMaxDistance(DRAG_DISTANCE);
	m_SpringJoint->SetConnectedBody(inHit.Collider->Body());
	StartTask(DragObject(inHit.Distance));
}

engine::Task RagdollTester::DragObject(float inDistance)
{
	const engine::Ref<engine::RigidBody> dragged = m_SpringJoint->ConnectedBody();
	const float drag = dragged->Drag();
	const float angularDrag = dragged->AngularDrag();
	dragged->SetDrag(DRAGGED_DRAG);
	dragged->SetAngularDrag(DRAGGED_ANGULAR_DRAG);
	while (engine::Input::IsHeld(engine::KeyCode::MouseLeft))
	{
		const engine::Ray ray = m_TestCamera->ScreenToRay(engine::Input::MousePosition());
		m_SpringJoint->Holder().SetPosition(ray.Origin + ray.Direction.Normalized() * inDistance);
		co_await engine::NextFrame();
	}
	if (dragged)
	{
		dragged->SetDrag(drag);
		dragged->SetAngularDrag(angularDrag);
		m_SpringJoint->SetConnectedBody(nullptr);
	}
}

void RagdollTester::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_InfoText", &RagdollTester::m_InfoText);
	outType.Operation("SetHit", &RagdollTester::SetHit);
	outType.Operation("SetRagdoll", &RagdollTester::SetRagdoll);
	outType.Operation("SetGore", &RagdollTester::SetGore);
	outType.Operation("Explosion", &RagdollTester::Explosion);
	outType.Operation("SetStandup", &RagdollTester::SetStandup);
	outType.Operation("SetDrag", &RagdollTester::SetDrag);
	outType.Operation("RagdollFreeze", &RagdollTester::RagdollFreeze);
	outType.Operation("ResetScene", &RagdollTester::ResetScene);
}
