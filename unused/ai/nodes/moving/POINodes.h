#pragma once

#include "game/ai/nodes/HumanNodes.h"
#include "unused/ai/nodes/moving/POIItem.h"

// Behaviour nodes for points of interest: they lead characters there and start the action. The game's own brain manager
// doesn't register them.

class DesireIdleMoveToPOI final : public HumanDesire
{
public:
	DesireIdleMoveToPOI(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
};

class BehaviorMoveToPOI final : public HumanBehavior
{
public:
	explicit BehaviorMoveToPOI(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	void MoveToPOI(POIItem& outPOI);
};

class DesireScriptOrIdle final : public HumanDesire
{
public:
	DesireScriptOrIdle(int inDesireValueInScript, int inDesireValueWhenIdle, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_DesirabilityScript(inDesireValueInScript), m_DesirabilityIdle(inDesireValueWhenIdle)
	{
	}

	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	int m_DesirabilityScript;
	int m_DesirabilityIdle;
};

// Lets the point of interest run its action with the character.
class BehaviorDoPOIAction final : public HumanBehavior
{
public:
	explicit BehaviorDoPOIAction(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	void AcceptPOI(POIItem& outPOI);
	void LeavePOI();

	engine::Ref<POIItem> m_ActualPOI; // whose action is running
};
