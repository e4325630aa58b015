#pragma once

#include "game/abilities/effects/AbilityBase3PV.h"
#include "game/abilities/runtime/AbilityWithHandAnimation.h"

class HumanGameData;

// ECM jammer: for a while, the other side's players don't see their teammates' outlines, and its bots neither throw
// grenades nor use abilities.
class AbilityJammer final : public AbilityUsableWithHandAnimation
{
public:
	// Server only.
	static void JammAllEnemyClients(const HumanGameData& inUser, float inDuration);

protected:
	BasicBrain* GetTarget() const override { return nullptr; }
	float GetDuration() const override { return m_Duration; }
	float GetForceMultiplier() const override { return 0.0f; }
	engine::Task GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int inTaskID) override;
};

// Plays a beep for jammed players.
class AbilityJammer3PV final : public AbilityWithHandAnimation3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Beep(float inDuration);

	engine::Ref<engine::AudioSource> m_BeepAudioSource;
};
