#include "game/ai/controllers/EnemyInitializer.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/controllers/AIController.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/characters/animation/AnimatorBase.h"
#include "game/characters/appearance/ICloakingDevice.h"
#include "game/characters/appearance/OnWillRenderRedirectorWrapper.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/characters/records/PlayerGameData.h"

namespace
{
const engine::Registration<EnemyInitializer> ENEMY_INITIALIZER("EnemyInitializer");
} // namespace

void EnemyInitializer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Brain", &EnemyInitializer::m_Brain);
	outType.Field("m_OnWillRenderRedirectors", &EnemyInitializer::m_OnWillRenderRedirectors);
	outType.Field("m_LevelIncreaseWithoutEmitter", &EnemyInitializer::m_LevelIncreaseWithoutEmitter);
}

BasicBrain* EnemyInitializer::Brain() const
{
	return m_Brain ? m_Brain->GetBrain() : nullptr;
}

// All components are on this object, except for the brain and the animator, which may be on a child.
void EnemyInitializer::HandleCreated()
{
	m_Brain = m_Brain ? m_Brain : GetComponentInChildren<BaseBrain_Component>(true);
	m_AIController = GetComponent<::AIController>();
	m_CharacterController = GetComponent<engine::CharacterController>();
	m_AnimatorBase = GetComponentInChildren<::AnimatorBase>(true);
	m_RootObjectStatus = GetComponent<ObjectStatus>();
	m_CloakingDevice = GetComponent<ICloakingDevice>();
	SetupEnemy(1);
	if (HumanGameData* data = GetComponent<HumanGameData>())
	{
		data->SetHumanTransform(Holder());
		data->SetHumanState(GetComponent<HumanStatus>());
	}
}

void EnemyInitializer::SetupEnemy(int inLevel)
{
	BasicBrain* const brain = Brain();
	if (brain == nullptr)
	{
		return;
	}
	brain->SetLevel(inLevel);
	if (m_CharacterController)
	{
		brain->SizeRadius = m_CharacterController->Radius() * Holder().WorldScale().Z;
	}
	brain->SetIsVisible(!m_CloakingDevice || m_CloakingDevice->GetState() != ICloakingDevice::State::On);
}

void EnemyInitializer::HandleEnabled()
{
	StartTask(WaitForPlayer(++m_RegisterTaskID));
}

// Has no effect: nothing follows the wait.
engine::Task EnemyInitializer::WaitForPlayer(int inTaskID)
{
	while (inTaskID == m_RegisterTaskID && PlayerGameData::CurrentClient() == nullptr)
	{
		co_await engine::NextFrame();
	}
}
