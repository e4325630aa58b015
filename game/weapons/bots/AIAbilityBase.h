#pragma once

#include "engine/core/Component.h"
#include "game/abilities/runtime/AbilityValues.h"

class BasicBrain;
class HumanData;
class HumanGameData;
class HumanStatus;
struct ClientHolder;

// An ability as a computer-controlled character has it, on the server. Its wrapper keeps the time.
class AIAbilityBase : public engine::Component, public AbilityValues
{
public:
	// Game time; -1 while stopped.
	double m_RechargeTimerStart = -1.0;
	double m_DurationTimerStart = -1.0;
	// Where something that is put up looks.
	engine::Ref<engine::SceneObject> m_HintTransform;
	::AbilityType AbilityType = ::AbilityType::Unknown;

	// Below its character, before it is switched on.
	virtual void SetupAbility(::AbilityType inType);
	// The clients show it, too.
	void Execute();
	void SendUsedEventToClient(::AbilityType inType, const BasicBrain* inTarget, const ClientHolder& inClient) const;

protected:
	virtual void SetupAbilityValues(const AbilityCustomData& inData) { Take(inData); }
	virtual engine::Task ExecuteInternal() = 0;

	::HumanData* HumanData() const { return m_HumanData.Get(); }
	::HumanGameData* HumanGameData() const { return m_HumanGameData.Get(); }
	HumanStatus* OwnStatus() const;
	bool IsDead() const;
	// Before the gesture has come to its point: he has died, or the round has ended.
	bool IsCutShort() const;
	int ItemLevel() const;

private:
	engine::Ref<::HumanData> m_HumanData;
	engine::Ref<::HumanGameData> m_HumanGameData;
};
