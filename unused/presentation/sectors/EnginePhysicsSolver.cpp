#include "unused/presentation/sectors/EnginePhysicsSolver.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<EnginePhysicsSolver> ENGINE_PHYSICS_SOLVER_REGISTRATION("EnginePhysicsSolver");
} // namespace

void EnginePhysicsSolver::HandleCreated()
{
	m_LinkedTransform = Holder().Parent();
	Holder().SetParent(nullptr);
}

void EnginePhysicsSolver::HandleUpdate()
{
	if (m_LinkedTransform)
	{
		Holder().SetPosition(m_LinkedTransform->Position());
	}
	else
	{
		StartTask(SelfDestruct());
	}
}

engine::Task EnginePhysicsSolver::SelfDestruct()
{
	constexpr float FAR_AWAY = 1000.0f;
	SetEnabled(false);
	Holder().SetPosition({0.0f, FAR_AWAY, 0.0f});
	co_await engine::NextFrame();
	Holder().Destroy();
}
