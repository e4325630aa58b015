#include "game/ai/framework/BrainManagerSpecific.h"

#include "game/ai/cover/MoveToCoverNodes.h"
#include "game/ai/nodes/abilities/AbilityNodes.h"
#include "game/ai/nodes/abilities/SentryGunNodes.h"
#include "game/ai/nodes/combat/ReloadNodes.h"
#include "game/ai/nodes/combat/ShootInCoverNodes.h"
#include "game/ai/nodes/combat/ShootNodes.h"
#include "game/ai/nodes/moving/MoveToTargetNodes.h"
#include "game/ai/nodes/objectives/GoBackNodes.h"
#include "game/ai/nodes/objectives/MoveToSafeNodes.h"
#include "game/ai/nodes/objectives/SafeNodes.h"
#include "game/ai/nodes/objectives/WindowNodes.h"
#include "game/ai/nodes/reactions/ReactionNodes.h"
#include "game/ai/nodes/reactions/ThrowGrenadeNodes.h"
#include "game/ai/nodes/reactions/TripMineNodes.h"
#include "game/ai/nodes/tutorial/TutorialNodes.h"

namespace
{

using FactoryDefs::CreateBehaviorDelegate;
using FactoryDefs::CreateDesireDelegate;
using FactoryDefs::GetParameter;
using FactoryDefs::GetParameterOptional;
using FactoryDefs::Parameters;

const std::string VALUE = "ParameterDesireValue";

// Factory of a desire with one value for how strong it is.
template <class Desire>
CreateDesireDelegate Wanting()
{
	return [](const Parameters& inParameters, BaseMemory& inMemory) {
		return std::make_unique<Desire>(GetParameter<int>(VALUE, inParameters), inMemory);
	};
}

// With another value for while its behaviour is running.
template <class Desire>
CreateDesireDelegate Wanting(const std::string& inValue, const std::string& inWhileValue)
{
	return [inValue, inWhileValue](const Parameters& inParameters, BaseMemory& inMemory) {
		const int value = GetParameter<int>(inValue, inParameters);
		return std::make_unique<Desire>(value, GetParameter<int>(inWhileValue, inParameters), inMemory);
	};
}

template <class Desire>
CreateDesireDelegate WantingCover()
{
	return [](const Parameters& inParameters, BaseMemory& inMemory) {
		DesireMoveToCover::Settings settings;
		settings.DesireValue = GetParameter<int>(VALUE, inParameters);
		settings.EnemyIdealDistance =
		    GetParameterOptional("ParameterIdealDistance", inParameters, settings.EnemyIdealDistance);
		settings.CoverBonusMultiplier =
		    GetParameterOptional("ParameterCoverMultiplier", inParameters, settings.CoverBonusMultiplier);
		return std::make_unique<Desire>(settings, inMemory);
	};
}

template <class Desire = DesireUseAbility>
CreateDesireDelegate WantingAbility(AbilityType inAbility)
{
	return [inAbility](const Parameters& inParameters, BaseMemory& inMemory) {
		return std::make_unique<Desire>(inAbility, GetParameter<int>(VALUE, inParameters), inMemory);
	};
}

template <class Behavior>
CreateBehaviorDelegate Doing()
{
	return [](const Parameters&, BaseMemory& inMemory) { return std::make_unique<Behavior>(inMemory); };
}

template <class Behavior>
CreateBehaviorDelegate MovingToCover()
{
	return [](const Parameters& inParameters, BaseMemory& inMemory) {
		BehaviorMoveToCover::Settings settings;
		settings.SetupLookDirection =
		    GetParameterOptional("ParameterSetupLookDirection", inParameters, settings.SetupLookDirection);
		settings.ForceAimToFalse =
		    GetParameterOptional("ParameterForceAimToFalse", inParameters, settings.ForceAimToFalse);
		// Definitions may contain these two. They are validated, but have no effect.
		GetParameterOptional("ParameterForceSpeedToSlow", inParameters, false);
		GetParameterOptional("ParameterForceSpeedToFast", inParameters, false);
		return std::make_unique<Behavior>(settings, inMemory);
	};
}

} // namespace

BrainManagerSpecific::BrainManagerSpecific(const std::vector<BrainTreeBuilder::BrainPair>& inBrainDefs)
    : BrainManager(inBrainDefs)
{
	RegisterGeneralDesires();
	RegisterFightDesires();
	RegisterGeneralBehaviors();
	RegisterFightBehaviors();
	RegisterAbilities();
	RegisterTutorial();
}

void BrainManagerSpecific::RegisterGeneralDesires()
{
	RegisterCustomDesire("Constant", [](const Parameters& inParameters, BaseMemory&) {
		return std::make_unique<DesireConstant>(
		    GetParameter<int>(VALUE, inParameters),
		    GetParameterOptional("ParameterDescription", inParameters, std::string()));
	});
	RegisterCustomDesire("IsInRookieMode", [](const Parameters& inParameters, BaseMemory&) {
		return std::make_unique<DesireIsInRookieMode>(GetParameter<int>(VALUE, inParameters));
	});
	RegisterCustomDesire("MoveToSafe", Wanting<DesireMoveToSafe>());
	RegisterCustomDesire("MoveToNearSafe", Wanting<DesireMoveToNearSafe>());
	RegisterCustomDesire("DrillSafe", Wanting<DesireDrillSafe>(VALUE, VALUE + "WhileDrilling"));
	RegisterCustomDesire("GuardSafe", Wanting<DesireGuardSafe>(VALUE, VALUE + "WhileGuarding"));
	RegisterCustomDesire("GoBack", Wanting<DesireGoBack>(VALUE, VALUE + "WhileMoving"));
	RegisterCustomDesire("MoveToTarget", Wanting<DesireMoveToTarget>(VALUE, "ParameterDesireWhileMoving"));
	RegisterCustomDesire("ShootOnWindows", Wanting<DesireShootOnWindows>(VALUE, VALUE + "WhileShooting"));
}

void BrainManagerSpecific::RegisterFightDesires()
{
	const std::string base = VALUE + "Base";
	RegisterCustomDesire("Battle", Wanting<DesireBattle>());
	RegisterCustomDesire("Death", Wanting<DesireDeath>());
	RegisterCustomDesire("Ragdoll", Wanting<DesireRagdoll>());
	RegisterCustomDesire("MoveToCover", WantingCover<DesireMoveToCover>());
	RegisterCustomDesire("MoveToCoverNearSafe", WantingCover<DesireMoveToCoverNearSafe>());
	RegisterCustomDesire("Reload", Wanting<DesireReload>(base, VALUE + "WhileReloading"));
	RegisterCustomDesire("ReloadInCover", Wanting<DesireReloadInCover>(base, VALUE + "WhileReloading"));
	RegisterCustomDesire("HitReaction", Wanting<DesireHitReaction>(base, VALUE + "WhileReaction"));
	RegisterCustomDesire("FlashReaction", Wanting<DesireFlashReaction>(base, VALUE + "WhileReacting"));
	RegisterCustomDesire("ThrowGrenade", Wanting<DesireThrowGrenade>(base, VALUE + "WhileThrowing"));
	RegisterCustomDesire("SoldierAttackShootInCover",
	                     Wanting<DesireSoldierAttackShootInCover>(base, VALUE + "WhileAttacking"));
	RegisterCustomDesire("SoldierAttackShoot", [base](const Parameters& inParameters, BaseMemory& inMemory) {
		GetParameterOptional("ParameterDesireShootAtLowHP", inParameters, false); // no effect
		return Wanting<DesireSoldierAttackShoot>(base, VALUE + "WhileAttacking")(inParameters, inMemory);
	});
}

void BrainManagerSpecific::RegisterGeneralBehaviors()
{
	RegisterCustomBehavior("Empty", [](const Parameters&, BaseMemory&) { return std::make_unique<BehaviorEmpty>(); });
	RegisterCustomBehavior("MoveToSafe", Doing<BehaviorMoveToSafe>());
	RegisterCustomBehavior("MoveToNearSafe", Doing<BehaviorMoveNearToSafe>());
	RegisterCustomBehavior("DrillSafe", Doing<BehaviorDrillSafe>());
	RegisterCustomBehavior("GuardSafe", Doing<BehaviorGuardSafe>());
	RegisterCustomBehavior("GoBack", Doing<BehaviorGoBack>());
	RegisterCustomBehavior("MoveToTarget", Doing<BehaviorMoveToTarget>());
	RegisterCustomBehavior("ShootOnWindows", Doing<BehaviorShootOnWindows>());
}

void BrainManagerSpecific::RegisterFightBehaviors()
{
	RegisterCustomBehavior("Death", Doing<BehaviorDeath>());
	RegisterCustomBehavior("MoveToCover", MovingToCover<BehaviorMoveToCover>());
	RegisterCustomBehavior("MoveToCoverNearSafe", MovingToCover<BehaviorMoveToCoverNearSafe>());
	RegisterCustomBehavior("Reload", Doing<BehaviorReload>());
	RegisterCustomBehavior("HitReaction", Doing<BehaviorHitReaction>());
	RegisterCustomBehavior("FlashReaction", Doing<BehaviorFlashReaction>());
	RegisterCustomBehavior("ThrowGrenade", Doing<BehaviorThrowGrenade>());
	RegisterCustomBehavior("SoldierAttackShootInCover", Doing<BehaviorSoldierAttackShootInCover>());
	RegisterCustomBehavior("SoldierAttackShoot", [](const Parameters& inParameters, BaseMemory& inMemory) {
		const float delay = GetParameterOptional("ParameterDelayBeforeShoot", inParameters,
		                                         BehaviorSoldierAttackShoot::DEFAULT_DELAY_BEFORE_SHOOT);
		return std::make_unique<BehaviorSoldierAttackShoot>(inMemory, delay);
	});
}

void BrainManagerSpecific::RegisterAbilities()
{
	using enum AbilityType;
	RegisterCustomDesire("UseMedishotAbilityRandomly", WantingAbility<DesireUseMedishotAbility>(HealSelf));
	RegisterCustomDesire("UseAmmoDropAbility", WantingAbility<DesireUseAmmoDropAbility>(AmmoDrop));
	RegisterCustomDesire("UseBulldozerAbility", WantingAbility<DesireUseHeavyAbility>(Bulldozer));
	RegisterCustomDesire("UseGravebreakerAbility", WantingAbility<DesireUseHeavyAbility>(Gravebreaker));
	RegisterCustomDesire("UseECMJammerAbility", WantingAbility<DesireUseECMJammerAbility>(Jammer));
	RegisterCustomDesire("UseTripmineAbilityRandomly", WantingAbility(TripMine));
	RegisterCustomDesire("UseTripmineAbilityPassively", WantingAbility<DesireUseAbilityPassively>(TripMine));
	RegisterCustomDesire("UseTripmineAbilityActively", WantingAbility<DesireUseAbilityActively>(TripMine));
	RegisterCustomDesire("UseSentryGunAbilityRandomly", WantingAbility(SentryGun));
	RegisterCustomDesire("UseSentryGunAbilityPassively", WantingAbility<DesireUseAbilityPassively>(SentryGun));
	RegisterCustomDesire("UseSentryGunAbilityActively", WantingAbility<DesireUseAbilityActively>(SentryGun));
	for (const char* name :
	     {"UseAbilityBase", "UseSentryGunAbilityRandomly", "UseSentryGunAbilityActively", "UseTripmineAbilityRandomly"})
	{
		RegisterCustomBehavior(name, Doing<BehaviorUseAbility>());
	}
	RegisterCustomBehavior("UseTripmineAbilityActively", Doing<BehaviorGoToAbilityHint>());

	RegisterCustomDesire("AttackTripMine", Wanting<DesireAttackTripMine>());
	RegisterCustomBehavior("AttackTripMine", Doing<BehaviorAttackTripMine>());
	RegisterCustomDesire("LeaveTripMine", Wanting<DesireLeaveTripMine>());
	RegisterCustomBehavior("LeaveTripMine", Doing<BehaviorLeaveTripMine>());
	RegisterCustomDesire("SentryGunAttackShoot", Wanting<DesireSentryGunAttackShoot>(VALUE, VALUE + "WhileAttacking"));
	RegisterCustomBehavior("SentryGunAttackShoot", Doing<BehaviorSentryGunAttackShootRandomly>());
	// Its value is always 0, so it never wins.
	RegisterCustomDesire("SentryGunIdle", [](const Parameters& inParameters, BaseMemory&) {
		GetParameter<int>(VALUE, inParameters);
		return std::make_unique<DesireConstant>(0, std::string());
	});
	RegisterCustomBehavior("SentryGunIdle", Doing<BehaviorSentryGunIdle>());
}

void BrainManagerSpecific::RegisterTutorial()
{
	RegisterCustomDesire("IsInTutorial", Wanting<DesireIsInTutorial>());
	RegisterCustomDesire("IsSelectedGivenTutorialScene", [](const Parameters& inParameters, BaseMemory&) {
		return std::make_unique<DesireIsSelectedGivenTutorialScene>(GetParameter<int>(VALUE, inParameters),
		                                                            GetParameter<int>("ParameterScene", inParameters));
	});
	RegisterCustomDesire("MoveBetweenPointsInTutorial", Wanting<DesireMoveBetweenPointsInTutorial>());
	RegisterCustomDesire("MoveToTutorialPivot", Wanting<DesireMoveToTutorialPivot>());
	RegisterCustomDesire("MoveToCoverInTutorial", WantingCover<DesireMoveToCoverInTutorial>());
	RegisterCustomDesire("MoveToTargetInTutorial",
	                     Wanting<DesireMoveToTargetInTutorial>(VALUE, "ParameterDesireWhileMoving"));
	RegisterCustomDesire("GoBackInTutorial", Wanting<DesireGoBackInTutorial>(VALUE, VALUE + "WhileMoving"));

	RegisterCustomBehavior("LookAtEnemy", Doing<BehaviorLookAtEnemy>());
	RegisterCustomBehavior("MoveBetweenPointsInTutorial", Doing<BehaviorMoveBetweenPointsInTutorial>());
	RegisterCustomBehavior("MoveToTutorialPivot", Doing<BehaviorMoveToTutorialPivot>());
	RegisterCustomBehavior("ReturnToTutorialOrigin", Doing<BehaviorReturnToTutorialOrigin>());
	RegisterCustomBehavior("StopMovementInTutorial", Doing<BehaviorStopMovementInTutorial>());
	RegisterCustomBehavior("GoBackInTutorial", Doing<BehaviorGoBackInTutorial>());
	RegisterCustomBehavior("MoveToTargetInTutorial", Doing<BehaviorMoveToTargetInTutorial>());
}
