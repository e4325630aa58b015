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

// Returns a factory of desires whose only parameter is their strength.
template <class Desire>
CreateDesireDelegate DesireFactory()
{
	return [](const Parameters& inParameters, BaseMemory& inMemory) {
		return std::make_unique<Desire>(GetParameter<int>(VALUE, inParameters), inMemory);
	};
}

// With another value for while its behaviour is running.
template <class Desire>
CreateDesireDelegate DesireFactory(const std::string& inValue, const std::string& inWhileValue)
{
	return [inValue, inWhileValue](const Parameters& inParameters, BaseMemory& inMemory) {
		const int value = GetParameter<int>(inValue, inParameters);
		return std::make_unique<Desire>(value, GetParameter<int>(inWhileValue, inParameters), inMemory);
	};
}

template <class Desire>
CreateDesireDelegate CoverDesireFactory()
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
CreateDesireDelegate AbilityDesireFactory(AbilityType inAbility)
{
	return [inAbility](const Parameters& inParameters, BaseMemory& inMemory) {
		return std::make_unique<Desire>(inAbility, GetParameter<int>(VALUE, inParameters), inMemory);
	};
}

template <class Behavior>
CreateBehaviorDelegate BehaviorFactory()
{
	return [](const Parameters&, BaseMemory& inMemory) { return std::make_unique<Behavior>(inMemory); };
}

template <class Behavior>
CreateBehaviorDelegate CoverBehaviorFactory()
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
	RegisterCustomDesire("MoveToSafe", DesireFactory<DesireMoveToSafe>());
	RegisterCustomDesire("MoveToNearSafe", DesireFactory<DesireMoveToNearSafe>());
	RegisterCustomDesire("DrillSafe", DesireFactory<DesireDrillSafe>(VALUE, VALUE + "WhileDrilling"));
	RegisterCustomDesire("GuardSafe", DesireFactory<DesireGuardSafe>(VALUE, VALUE + "WhileGuarding"));
	RegisterCustomDesire("GoBack", DesireFactory<DesireGoBack>(VALUE, VALUE + "WhileMoving"));
	RegisterCustomDesire("MoveToTarget", DesireFactory<DesireMoveToTarget>(VALUE, "ParameterDesireWhileMoving"));
	RegisterCustomDesire("ShootOnWindows", DesireFactory<DesireShootOnWindows>(VALUE, VALUE + "WhileShooting"));
}

void BrainManagerSpecific::RegisterFightDesires()
{
	const std::string base = VALUE + "Base";
	RegisterCustomDesire("Battle", DesireFactory<DesireBattle>());
	RegisterCustomDesire("Death", DesireFactory<DesireDeath>());
	RegisterCustomDesire("Ragdoll", DesireFactory<DesireRagdoll>());
	RegisterCustomDesire("MoveToCover", CoverDesireFactory<DesireMoveToCover>());
	RegisterCustomDesire("MoveToCoverNearSafe", CoverDesireFactory<DesireMoveToCoverNearSafe>());
	RegisterCustomDesire("Reload", DesireFactory<DesireReload>(base, VALUE + "WhileReloading"));
	RegisterCustomDesire("ReloadInCover", DesireFactory<DesireReloadInCover>(base, VALUE + "WhileReloading"));
	RegisterCustomDesire("HitReaction", DesireFactory<DesireHitReaction>(base, VALUE + "WhileReaction"));
	RegisterCustomDesire("FlashReaction", DesireFactory<DesireFlashReaction>(base, VALUE + "WhileReacting"));
	RegisterCustomDesire("ThrowGrenade", DesireFactory<DesireThrowGrenade>(base, VALUE + "WhileThrowing"));
	RegisterCustomDesire("SoldierAttackShootInCover",
	                     DesireFactory<DesireSoldierAttackShootInCover>(base, VALUE + "WhileAttacking"));
	RegisterCustomDesire("SoldierAttackShoot", [base](const Parameters& inParameters, BaseMemory& inMemory) {
		GetParameterOptional("ParameterDesireShootAtLowHP", inParameters, false); // no effect
		return DesireFactory<DesireSoldierAttackShoot>(base, VALUE + "WhileAttacking")(inParameters, inMemory);
	});
}

void BrainManagerSpecific::RegisterGeneralBehaviors()
{
	RegisterCustomBehavior("Empty", [](const Parameters&, BaseMemory&) { return std::make_unique<BehaviorEmpty>(); });
	RegisterCustomBehavior("MoveToSafe", BehaviorFactory<BehaviorMoveToSafe>());
	RegisterCustomBehavior("MoveToNearSafe", BehaviorFactory<BehaviorMoveNearToSafe>());
	RegisterCustomBehavior("DrillSafe", BehaviorFactory<BehaviorDrillSafe>());
	RegisterCustomBehavior("GuardSafe", BehaviorFactory<BehaviorGuardSafe>());
	RegisterCustomBehavior("GoBack", BehaviorFactory<BehaviorGoBack>());
	RegisterCustomBehavior("MoveToTarget", BehaviorFactory<BehaviorMoveToTarget>());
	RegisterCustomBehavior("ShootOnWindows", BehaviorFactory<BehaviorShootOnWindows>());
}

void BrainManagerSpecific::RegisterFightBehaviors()
{
	RegisterCustomBehavior("Death", BehaviorFactory<BehaviorDeath>());
	RegisterCustomBehavior("MoveToCover", CoverBehaviorFactory<BehaviorMoveToCover>());
	RegisterCustomBehavior("MoveToCoverNearSafe", CoverBehaviorFactory<BehaviorMoveToCoverNearSafe>());
	RegisterCustomBehavior("Reload", BehaviorFactory<BehaviorReload>());
	RegisterCustomBehavior("HitReaction", BehaviorFactory<BehaviorHitReaction>());
	RegisterCustomBehavior("FlashReaction", BehaviorFactory<BehaviorFlashReaction>());
	RegisterCustomBehavior("ThrowGrenade", BehaviorFactory<BehaviorThrowGrenade>());
	RegisterCustomBehavior("SoldierAttackShootInCover", BehaviorFactory<BehaviorSoldierAttackShootInCover>());
	RegisterCustomBehavior("SoldierAttackShoot", [](const Parameters& inParameters, BaseMemory& inMemory) {
		const float delay = GetParameterOptional("ParameterDelayBeforeShoot", inParameters,
		                                         BehaviorSoldierAttackShoot::DEFAULT_DELAY_BEFORE_SHOOT);
		return std::make_unique<BehaviorSoldierAttackShoot>(inMemory, delay);
	});
}

void BrainManagerSpecific::RegisterAbilities()
{
	using enum AbilityType;
	RegisterCustomDesire("UseMedishotAbilityRandomly", AbilityDesireFactory<DesireUseMedishotAbility>(HealSelf));
	RegisterCustomDesire("UseAmmoDropAbility", AbilityDesireFactory<DesireUseAmmoDropAbility>(AmmoDrop));
	RegisterCustomDesire("UseBulldozerAbility", AbilityDesireFactory<DesireUseHeavyAbility>(Bulldozer));
	RegisterCustomDesire("UseGravebreakerAbility", AbilityDesireFactory<DesireUseHeavyAbility>(Gravebreaker));
	RegisterCustomDesire("UseECMJammerAbility", AbilityDesireFactory<DesireUseECMJammerAbility>(Jammer));
	RegisterCustomDesire("UseTripmineAbilityRandomly", AbilityDesireFactory(TripMine));
	RegisterCustomDesire("UseTripmineAbilityPassively", AbilityDesireFactory<DesireUseAbilityPassively>(TripMine));
	RegisterCustomDesire("UseTripmineAbilityActively", AbilityDesireFactory<DesireUseAbilityActively>(TripMine));
	RegisterCustomDesire("UseSentryGunAbilityRandomly", AbilityDesireFactory(SentryGun));
	RegisterCustomDesire("UseSentryGunAbilityPassively", AbilityDesireFactory<DesireUseAbilityPassively>(SentryGun));
	RegisterCustomDesire("UseSentryGunAbilityActively", AbilityDesireFactory<DesireUseAbilityActively>(SentryGun));
	for (const char* name :
	     {"UseAbilityBase", "UseSentryGunAbilityRandomly", "UseSentryGunAbilityActively", "UseTripmineAbilityRandomly"})
	{
		RegisterCustomBehavior(name, BehaviorFactory<BehaviorUseAbility>());
	}
	RegisterCustomBehavior("UseTripmineAbilityActively", BehaviorFactory<BehaviorGoToAbilityHint>());

	RegisterCustomDesire("AttackTripMine", DesireFactory<DesireAttackTripMine>());
	RegisterCustomBehavior("AttackTripMine", BehaviorFactory<BehaviorAttackTripMine>());
	RegisterCustomDesire("LeaveTripMine", DesireFactory<DesireLeaveTripMine>());
	RegisterCustomBehavior("LeaveTripMine", BehaviorFactory<BehaviorLeaveTripMine>());
	RegisterCustomDesire("SentryGunAttackShoot",
	                     DesireFactory<DesireSentryGunAttackShoot>(VALUE, VALUE + "WhileAttacking"));
	RegisterCustomBehavior("SentryGunAttackShoot", BehaviorFactory<BehaviorSentryGunAttackShootRandomly>());
	// The idle desire's value is always 0, whatever the data say, so it never wins.
	RegisterCustomDesire("SentryGunIdle", [](const Parameters& inParameters, BaseMemory&) {
		GetParameter<int>(VALUE, inParameters);
		return std::make_unique<DesireConstant>(0, std::string());
	});
	RegisterCustomBehavior("SentryGunIdle", BehaviorFactory<BehaviorSentryGunIdle>());
}

void BrainManagerSpecific::RegisterTutorial()
{
	RegisterCustomDesire("IsInTutorial", DesireFactory<DesireIsInTutorial>());
	RegisterCustomDesire("IsSelectedGivenTutorialScene", [](const Parameters& inParameters, BaseMemory&) {
		return std::make_unique<DesireIsSelectedGivenTutorialScene>(GetParameter<int>(VALUE, inParameters),
		                                                            GetParameter<int>("ParameterScene", inParameters));
	});
	RegisterCustomDesire("MoveBetweenPointsInTutorial", DesireFactory<DesireMoveBetweenPointsInTutorial>());
	RegisterCustomDesire("MoveToTutorialPivot", DesireFactory<DesireMoveToTutorialPivot>());
	RegisterCustomDesire("MoveToCoverInTutorial", CoverDesireFactory<DesireMoveToCoverInTutorial>());
	RegisterCustomDesire("MoveToTargetInTutorial",
	                     DesireFactory<DesireMoveToTargetInTutorial>(VALUE, "ParameterDesireWhileMoving"));
	RegisterCustomDesire("GoBackInTutorial", DesireFactory<DesireGoBackInTutorial>(VALUE, VALUE + "WhileMoving"));

	RegisterCustomBehavior("LookAtEnemy", BehaviorFactory<BehaviorLookAtEnemy>());
	RegisterCustomBehavior("MoveBetweenPointsInTutorial", BehaviorFactory<BehaviorMoveBetweenPointsInTutorial>());
	RegisterCustomBehavior("MoveToTutorialPivot", BehaviorFactory<BehaviorMoveToTutorialPivot>());
	RegisterCustomBehavior("ReturnToTutorialOrigin", BehaviorFactory<BehaviorReturnToTutorialOrigin>());
	RegisterCustomBehavior("StopMovementInTutorial", BehaviorFactory<BehaviorStopMovementInTutorial>());
	RegisterCustomBehavior("GoBackInTutorial", BehaviorFactory<BehaviorGoBackInTutorial>());
	RegisterCustomBehavior("MoveToTargetInTutorial", BehaviorFactory<BehaviorMoveToTargetInTutorial>());
}
