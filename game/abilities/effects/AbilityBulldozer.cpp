#include "game/abilities/effects/AbilityBulldozer.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "game/abilities/effects/HeavyArmorBuff.h"
#include "game/abilities/runtime/HeldItemSwap.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/characters/HandsDefs.h"
#include "game/defs/items/CharacterInventory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/input/actions/InputManager.h"
#include "game/player/viewmodel/AssetLoader_Weapon.h"
#include "game/player/viewmodel/WeaponAnimatorBase.h"
#include "game/player/viewmodel/WeaponSelector.h"

using engine::SceneObject;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon;
using PlayerDefs::PlayerCharacter;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<AbilityBulldozer> ABILITY_BULLDOZER_REGISTRATION("AbilityBulldozer");
const engine::Registration<AbilityGravebreaker> ABILITY_GRAVEBREAKER_REGISTRATION("AbilityGravebreaker");

constexpr AbilityBulldozer::Unit BULLDOZER{PlayerCharacter::Bulldozer, WeaponID::Bulldozer, AbilityType::Bulldozer};
constexpr AbilityBulldozer::Unit GRAVEBREAKER{PlayerCharacter::Gravebreaker, WeaponID::Gravebreaker,
                                              AbilityType::Gravebreaker};
// Duration of each step when the hands are switched.
constexpr float STEP_SECONDS = 0.5f;
constexpr float HANDS_RETRY_SECONDS = 1.0f;

} // namespace

AbilityBulldozer::AbilityBulldozer() : AbilityBulldozer(BULLDOZER)
{
}

AbilityBulldozer::AbilityBulldozer(const Unit& inUnit) : m_Unit(inUnit)
{
}

AbilityBulldozer::~AbilityBulldozer() = default;

AbilityGravebreaker::AbilityGravebreaker() : AbilityBulldozer(GRAVEBREAKER)
{
}

void AbilityBulldozer::SetupAbilityValues(const AbilityCustomData& inData)
{
	AbilityUsableWithHandAnimation::SetupAbilityValues(inData);
	HeavyArmorBuff::UpdateMaximumShield(m_Amount);
}

void AbilityBulldozer::HandleEnabled()
{
	AbilityUsableWithHandAnimation::HandleEnabled();
	auto* loader = Selector() != nullptr ? Selector()->GetComponent<AssetLoader_Weapon>() : nullptr;
	if (loader == nullptr)
	{
		return;
	}
	loader->LoadWeaponWithCallback(
	    m_Unit.Weapon, [](WeaponItem&) {}, ItemLevel());
	const engine::Ref<AbilityBulldozer> self = this;
	loader->LoadHandsWithCallback(
	    HandsDefs::FPV_HANDS_NAME_PREFIX +
	        HandsDefs::GetHandsForCharacter(m_Unit.Character, HandsDefs::HandsType::BareHands),
	    [self](SceneObject* inHands) {
		    if (self)
		    {
			    self->HandleHandsLoaded(inHands);
		    }
	    });
}

void AbilityBulldozer::HandleHandsLoaded(SceneObject* inHands)
{
	m_BulldozerHands = inHands;
	if (inHands == nullptr || inHands->Parent() == nullptr)
	{
		return;
	}
	auto* hands = inHands->GetComponentInChildren<engine::Animator>(true);
	for (WeaponAnimatorBase* weapon : inHands->Parent()->GetComponentsInChildren<WeaponAnimatorBase>(true))
	{
		weapon->SetHandsAnimator(hands, WeaponAnimatorBase::HandAnimatorType::Ability);
	}
}

void AbilityBulldozer::Block(bool inBlock)
{
	if (Selector() != nullptr)
	{
		Selector()->ForceBlockInput(inBlock);
	}
	if (InputSystem::InputManager* input = InputSystem::InputManager::Instance())
	{
		input->BlockExplosives(inBlock, *this);
		input->BlockSwitchWeapon(inBlock, *this);
		input->BlockJump(inBlock, *this);
	}
}

SceneObject* AbilityBulldozer::FindHand() const
{
	return Selector() != nullptr ? &Selector()->Holder() : nullptr;
}

void AbilityBulldozer::EndUse()
{
	m_HeavyArmor = nullptr;
	Block(false);
}

engine::Task AbilityBulldozer::GetPrepareAbilityTask(engine::Ref<SceneObject>, float, int)
{
	if (Selector() != nullptr)
	{
		Selector()->ForceBlockInput(true);
	}
	co_await engine::NextFrame();
	// The heavy unit's weapon always starts with full ammo.
	if (const std::shared_ptr<WeaponItem> gun = PlayerData()->CharacterInventory()->GetWeapon(m_Unit.Weapon, false))
	{
		gun->RefillAmmo();
	}
}

engine::Task AbilityBulldozer::GetMainAbilityTask(engine::Ref<SceneObject>, int inTaskID)
{
	co_await HeldItemSwap::WaitForThrow(Selector());
	co_await SwitchToBulldozer();
	co_await WaitForAbilityDuration();
	co_await SwitchToRegular(inTaskID);
}

engine::Task AbilityBulldozer::SwitchToBulldozer()
{
	const engine::Ref<WeaponSelector> selector = Selector();
	if (!selector)
	{
		co_return;
	}
	m_ActualWeapon = HeldItemSwap::WeaponToRemember(*selector);
	Block(true);
	selector->HolsterWeapon();
	co_await engine::Seconds(STEP_SECONDS);
	if (selector)
	{
		selector->SwitchHands(m_BulldozerHands.Get());
		selector->SelectWeapon(m_Unit.Weapon, false);
	}
}

engine::Task AbilityBulldozer::WaitForAbilityDuration()
{
	m_HeavyArmor = std::make_unique<HeavyArmorBuff>(OwnStatus(), PlayerGameData(), m_Amount);
	// `AbilityProgressHandler` measures the duration and changes this state.
	while (m_NetworkState == NetworkState::Ready || m_NetworkState == NetworkState::Using)
	{
		co_await engine::NextFrame();
	}
	m_HeavyArmor = nullptr;
}

engine::Task AbilityBulldozer::SwitchToRegular(int inTaskID)
{
	StartTask(ShowHandParticles(FindHand(), 0.0f, inTaskID));
	const engine::Ref<WeaponSelector> selector = Selector();
	if (selector && !HeldItemSwap::ShouldSelectWeapon(*selector))
	{
		co_await engine::Seconds(HANDS_RETRY_SECONDS);
	}
	if (selector && HeldItemSwap::ShouldSelectWeapon(*selector))
	{
		selector->HolsterWeapon();
		co_await engine::Seconds(STEP_SECONDS);
		selector->SwitchHands(nullptr);
		co_await engine::Seconds(STEP_SECONDS);
		const bool hadWeapon = m_ActualWeapon != WeaponID::Hands;
		HeldItemSwap::SelectOriginalWeapon(*selector, hadWeapon ? m_ActualWeapon : WeaponID::Error);
		co_await engine::Seconds(STEP_SECONDS);
	}
}
