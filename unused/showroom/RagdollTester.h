#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

namespace engine
{
class Camera;
class Label;
class SpringJoint;
struct RayHit;
} // namespace engine

class RagdollController;
class RagdollPart;

// Test tool: moves a model until it becomes a ragdoll, to check that the body keeps its speed.
class RagdollRunTest final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Vector3 m_Speed = engine::Vector3::Forward(); // metres per second
	bool m_AutoKill = false;
	float m_AutoKillTime = 2.0f; // seconds
	engine::Ref<RagdollController> m_Ragdoll;
	float m_Timer = 0.0f;
};

// Test tool on the camera of a test scene: applies the selected test to the clicked body part.
class RagdollTester final : public engine::Component
{
public:
	enum class TesterType
	{
		PhysicalHit = 0,
		HitAndRagdoll = 1,
		Dismember = 2,
		Explode = 3,
		Standup = 4,
		DragRagdoll = 5,
		RagdollFreeze = 6
	};

	TesterType TestType() const { return m_Type; }
	void SetTestType(TesterType inType);
	void SetHit() { SetTestType(TesterType::PhysicalHit); }
	void SetRagdoll() { SetTestType(TesterType::HitAndRagdoll); }
	void SetGore() { SetTestType(TesterType::Dismember); }
	void Explosion() { SetTestType(TesterType::Explode); }
	void SetStandup() { SetTestType(TesterType::Standup); }
	void SetDrag() { SetTestType(TesterType::DragRagdoll); }
	void RagdollFreeze() { SetTestType(TesterType::RagdollFreeze); }
	void ResetScene();

	// Drags the body with the mouse until the button is released.
	void Drag(const engine::RayHit& inHit);

	void HandleCreated() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void TestOn(RagdollPart& inPart, const engine::RayHit& inHit, const engine::Vector3& inForce);
	engine::Task DragObject(float inDistance);
	std::string TypeName() const;

	engine::Ref<engine::Label> m_InfoText;
	TesterType m_Type = TesterType::HitAndRagdoll;
	engine::Ref<engine::Camera> m_TestCamera;
	engine::Ref<engine::SpringJoint> m_SpringJoint;
};
