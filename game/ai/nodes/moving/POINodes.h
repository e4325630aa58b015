#pragma once

#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/nodes/moving/POIItem.h"

// How characters get to their points of interest and do there what is to be done, for brain managers that register
// them.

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

// Hands the character to its point.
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

	engine::Ref<POIItem> m_ActualPOI; // that it has been handed to
};
