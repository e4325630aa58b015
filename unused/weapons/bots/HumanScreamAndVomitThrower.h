#pragma once

#include "game/defs/characters/EnemyDefs.h"
#include "game/defs/characters/ReactionDefs.h"
#include "unused/weapons/bots/HumanObjectThrower.h"

class AbilityVomitEnemyMouth;

// Shows a bot's scream, and lets the bot vomit on enemies.
class HumanScreamAndVomitThrower final : public HumanObjectThrower
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;

protected:
	void SetupObject() override;

private:
	void HandleSpitState(ReactionDefs::AnimatorStateProgress inProgress);
	void HandleAttackType(EnemyDefs::AttackSide inSide, EnemyDefs::AttackPower inPower);

	engine::Template m_ObjectToVomit;
	engine::Ref<AbilityVomitEnemyMouth> m_AbilityVomitEnemyMouth;
};
