#pragma once

#include "game/ai/nodes/HumanNodes.h"
#include "game/core/scene/ComponentSingleton.h"

class ObjectStatus;

// Registry of the windows that bots can shoot out: all of the level, unless the level lists some.
class AIWindowManager final : public Singletons::ComponentSingleton<AIWindowManager>
{
public:
	std::vector<engine::SceneObject*> GetListOfBreakableWindows() const;

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;

private:
	std::vector<engine::Ref<engine::SceneObject>> m_Windows;
};

// Trigger of a window: a body that passes through breaks the glass.
class AIWindowCollision final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleTriggerEntered(engine::Collider& inCollider) override;

private:
	engine::Ref<ObjectStatus> m_ObjectStatus;
};

// Wants to shoot out a window right in front of it.
class DesireShootOnWindows final : public HumanDesire
{
public:
	DesireShootOnWindows(int inDesireValue, int inDesireValueWhileShooting, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityWhileShooting(inDesireValueWhileShooting)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

private:
	engine::Vector3 FindWindow(const std::vector<engine::SceneObject*>& inWindows) const;
	void ResetResources();

	int m_Desirability;
	int m_DesirabilityWhileShooting;
	engine::Vector3 m_Window; // its centre; zero: none
	int m_FrameCounter = 0;
};

class BehaviorShootOnWindows final : public HumanBehavior
{
public:
	explicit BehaviorShootOnWindows(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;
};
