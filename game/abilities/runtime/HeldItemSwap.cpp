#include "game/abilities/runtime/HeldItemSwap.h"

#include "game/defs/weapons/WeaponID.h"
#include "game/input/actions/InputManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/player/viewmodel/AssetLoader_Weapon.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"

using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon;
using WeaponDefs::WeaponID;

namespace
{

constexpr float WEAPON_RETRY_SECONDS = 1.0f;
constexpr float REPLICATION_SECONDS = 0.2f;

bool IsExplosive(WeaponID inWeapon)
{
	return WeaponDefs::GetWeaponClass(inWeapon) == WeaponDefs::WeaponClass::Explosive;
}

} // namespace

void HeldItemSwap::Begin(WeaponSelector* inSelector)
{
	m_WeaponSelector = inSelector;
	auto* loader = inSelector != nullptr ? inSelector->GetComponent<AssetLoader_Weapon>() : nullptr;
	if (loader != nullptr)
	{
		loader->LoadWeaponWithCallback(
		    m_Item, [](WeaponItem&) {}, 1);
	}
}

void HeldItemSwap::End()
{
	Block(false);
}

void HeldItemSwap::Block(bool inBlock)
{
	if (m_WeaponSelector)
	{
		m_WeaponSelector->ForceBlockInput(inBlock);
	}
	if (InputSystem::InputManager* input = InputSystem::InputManager::Instance())
	{
		input->BlockExplosives(inBlock, m_Owner);
		input->BlockSwitchWeapon(inBlock, m_Owner);
		input->BlockShooting(inBlock, m_Owner);
	}
}

engine::Task HeldItemSwap::WaitForThrow(engine::Ref<WeaponSelector> inSelector)
{
	const auto isThrowing = [&inSelector] { return inSelector && IsExplosive(inSelector->WantedWeapon()); };
	while (isThrowing())
	{
		while (isThrowing())
		{
			co_await engine::NextFrame();
		}
		// The weapon must stay selected until the server has received it. Otherwise the server would wait for the end
		// of the throw forever.
		co_await engine::Seconds(REPLICATION_SECONDS);
	}
}

WeaponID HeldItemSwap::WeaponToRemember(const WeaponSelector& inSelector)
{
	return IsExplosive(inSelector.WantedWeapon()) ? WeaponID::Error : inSelector.WantedWeapon();
}

engine::Task HeldItemSwap::SwitchToItem()
{
	co_await WaitForThrow(m_WeaponSelector);
	if (m_WeaponSelector)
	{
		m_ActualWeapon = WeaponToRemember(*m_WeaponSelector);
		Block(true);
		m_WeaponSelector->SelectWeapon(m_Item, false);
	}
}

engine::Task HeldItemSwap::SwitchToRegular(float inWaitAfter)
{
	if (m_WeaponSelector && !ShouldSelectWeapon(*m_WeaponSelector))
	{
		co_await engine::Seconds(WEAPON_RETRY_SECONDS);
	}
	if (m_WeaponSelector && ShouldSelectWeapon(*m_WeaponSelector))
	{
		SelectOriginalWeapon(*m_WeaponSelector, m_ActualWeapon);
		co_await engine::Seconds(inWaitAfter);
	}
}

void HeldItemSwap::SelectOriginalWeapon(WeaponSelector& outSelector, WeaponID inWeapon)
{
	if (outSelector.IsCarryingBag())
	{
		// The bag was picked up during the use, and leaves one hand free.
		outSelector.SelectWeaponByCategory(WeaponDefs::WeaponSlot::Small, false);
	}
	else if (inWeapon != WeaponID::Error)
	{
		outSelector.SelectWeapon(inWeapon, false);
	}
	else
	{
		outSelector.SelectWeaponByCategory(WeaponDefs::WeaponSlot::Big, false);
	}
}

bool HeldItemSwap::ShouldSelectWeapon(const WeaponSelector& inSelector)
{
	const WeaponController* current = inSelector.GetCurrentWeaponController();
	const bool isPosing = current != nullptr && WeaponDefs::GetWeaponTypeCategory(current->m_WeaponID) ==
	                                                WeaponDefs::WeaponTypeCategory::HandAnimation;
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return !isPosing && mode != nullptr && (mode->SecondsLeft() > 0 || mode->IsExtraTime()) &&
	       !mode->IsShowingResults();
}
