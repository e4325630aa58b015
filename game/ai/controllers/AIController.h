#pragma once

#include "engine/core/Component.h"
#include "game/ai/memory/HumanResources.h"

#include <memory>

namespace engine
{
class CharacterController;
}

class AIAgentPath;
class BaseBrain_Component;
class BasicBrain;
class HumanMemory;
class IMoveHandler;

// AI controller: the body of a computer-controlled character. Its brain writes requests to the blackboard that this
// component owns, and the controller carries them out. Disabled on clients.
class AIController : public engine::Component
{
public:
	AIController();
	~AIController() override;

	AIAgentPath* AgentPath() const { return m_AIAgentPath.Get(); }
	BasicBrain* GetBrain() const;
	// Null until the body was first enabled, and without a human brain.
	HumanMemory* MemorySpecific() const { return m_Memory; }
	HumanResources& ResourcesSpecific() const { return *m_Resources; }
	EnemyDefs::WeightCategories WeightCategory() const { return m_WeightCategory; }

	// Null: the body doesn't move.
	void SwitchHandler(IMoveHandler* inHandler);
	// Releases all locks of behaviour nodes.
	void UnlockInternalResources() { m_ResourcesInternal->ForceUnlockAll(); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleLateUpdate() override;

protected:
	// Called once, when the body is first enabled.
	virtual void SetupBrainMemory();
	virtual void SetupMoveHandlers() = 0;
	virtual void HookResourceEvents();
	IMoveHandler* ActualMoveHandler() const { return m_ActualMoveHandler; }

	engine::Ref<engine::CharacterController> m_CharacterController;
	engine::Ref<AIAgentPath> m_AIAgentPath;
	engine::Ref<BaseBrain_Component> m_BrainComponent;
	HumanMemory* m_Memory = nullptr; // lives as long as the brain component
	std::unique_ptr<HumanResourcesInternal> m_ResourcesInternal;
	std::shared_ptr<HumanResources> m_Resources;

private:
	void OnMovePositionChanged(engine::Vector3 inPosition);

	bool m_CanBeMindControlled = false;
	EnemyDefs::WeightCategories m_WeightCategory = EnemyDefs::WeightCategories::Normal;

	IMoveHandler* m_ActualMoveHandler = nullptr;
	bool m_IsInitialized = false;
};
