#include "game/ai/controllers/AIController.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/controllers/IMoveHandler.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/ai/paths/AIAgentPath.h"
#include "game/core/scene/NetworkingUtilities.h"

AIController::AIController() = default;
AIController::~AIController() = default;

void AIController::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CanBeMindControlled", &AIController::m_CanBeMindControlled);
	outType.Field("m_WeightCategory", &AIController::m_WeightCategory);
}

BasicBrain* AIController::GetBrain() const
{
	return m_BrainComponent ? m_BrainComponent->GetBrain() : nullptr;
}

void AIController::HandleCreated()
{
	m_CharacterController = GetComponent<engine::CharacterController>();
	m_AIAgentPath = GetComponentInChildren<AIAgentPath>(true);
	m_ResourcesInternal = std::make_unique<HumanResourcesInternal>();
	m_Resources = std::make_shared<HumanResources>(*m_ResourcesInternal);
	m_ResourcesInternal->InitializeResources();
	if (!NetworkingUtilities::HasAuthority())
	{
		SetEnabled(false);
	}
}

void AIController::HandleEnabled()
{
	if (m_BrainComponent)
	{
		m_BrainComponent->SetEnabled(true);
	}
	if (!m_IsInitialized)
	{
		SetupBrainMemory();
		SetupMoveHandlers();
		m_IsInitialized = true;
	}
	m_ResourcesInternal->InitializeResources();
	HookResourceEvents();
}

void AIController::SetupBrainMemory()
{
	m_BrainComponent = GetComponentInChildren<BaseBrain_Component>(true);
	BasicBrain* const brain = GetBrain();
	if (brain != nullptr)
	{
		brain->WeightCategory = m_WeightCategory;
		brain->CanBeMindControlled = m_CanBeMindControlled;
		m_Memory = dynamic_cast<HumanMemory*>(&brain->Memory());
	}
}

void AIController::HookResourceEvents()
{
	Listen(m_ResourcesInternal->m_MovePosition.OnValueChanged, &AIController::OnMovePositionChanged);
}

void AIController::OnMovePositionChanged(engine::Vector3 inPosition)
{
	if (m_AIAgentPath)
	{
		m_AIAgentPath->SetUsePathFinding(m_ResourcesInternal->m_UsePathFinding.GetValue());
		m_AIAgentPath->SetTarget(inPosition);
	}
}

void AIController::HandleLateUpdate()
{
	if (m_ActualMoveHandler != nullptr && m_AIAgentPath)
	{
		m_ActualMoveHandler->Update(m_AIAgentPath->AgentVelocity(), m_AIAgentPath->AgentDirection());
	}
}

void AIController::SwitchHandler(IMoveHandler* inHandler)
{
	if (inHandler == m_ActualMoveHandler)
	{
		return;
	}
	if (m_ActualMoveHandler != nullptr)
	{
		m_ActualMoveHandler->Deactivate();
	}
	m_ActualMoveHandler = inHandler;
	if (inHandler != nullptr)
	{
		inHandler->Activate();
	}
}
