#pragma once

#include "engine/core/Component.h"
#include "game/abilities/runtime/AbilityValues.h"

class BasicBrain;
class HumanData;
class HumanGameData;
class HumanStatus;
struct ClientHolder;

// An ability of a bot, on the server. `AbilityWrapper` measures cooldown and duration.
class AIAbilityBase : public engine::Component, public AbilityValues
{
public:
	// Game time; -1 while stopped.
	double m_RechargeTimerStart = -1.0;
	double m_DurationTimerStart = -1.0;
	// Gives the direction that a deployed object faces.
	engine::Ref<engine::SceneObject> m_HintTransform;
	::AbilityType AbilityType = ::AbilityType::Unknown;

	// Call it after putting the ability below its character and before activating it.
	virtual void SetupAbility(::AbilityType inType);
	// Also sends the use to the clients, which show it.
	void Execute();

	// --- Not called yet ---
	void SendUsedEventToClient(::AbilityType inType, const BasicBrain* inTarget, const ClientHolder& inClient) const;

protected:
	virtual void SetupAbilityValues(const AbilityCustomData& inData) { Take(inData, AbilityType, ItemLevel()); }
	virtual engine::Task ExecuteInternal() = 0;

	::HumanData* HumanData() const { return m_HumanData.Get(); }
	::HumanGameData* HumanGameData() const { return m_HumanGameData.Get(); }
	HumanStatus* OwnStatus() const;
	bool IsDead() const;
	// Whether the use must stop before it takes effect: the bot has died, or the round has ended.
	bool IsInterrupted() const;
	int ItemLevel() const;

private:
	engine::Ref<::HumanData> m_HumanData;
	engine::Ref<::HumanGameData> m_HumanGameData;
};
