/*
 * Turns presses of the weapon buttons into calls of SelectWeapon, or into a throw by
 * DoExplosiveAction. ListenToButtons binds a handler to each action. The handlers for slots and
 * for stepping pass through CanSwitch, while the throw makes its own checks. The carried weapons,
 * the active one and the lock state are read here but not written; changing them is left to the
 * methods called.
 */
#include "engine/core/Log.h"
#include "game/characters/records/PlayerData.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/input/actions/InputManager.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"

using InputSystem::InputManager;
using Slot = WeaponDefs::WeaponSlot;
using Action = Settings::ActionControlType;

// The player's buttons for changing weapons.

void WeaponSelector::ListenToButtons()
{
	InputManager::ListenToButton(this, Action::WeaponParalyzer, &WeaponSelector::HandleParalyzerButton);
	InputManager::ListenToButton(this, Action::WeaponSecondary, &WeaponSelector::HandleSecondaryButton);
	InputManager::ListenToButton(this, Action::WeaponPrimary, &WeaponSelector::HandlePrimaryButton);
	InputManager::ListenToButton(this, Action::SwitchWeaponPrev, &WeaponSelector::HandlePrevButton);
	InputManager::ListenToButton(this, Action::SwitchWeaponNext, &WeaponSelector::HandleNextButton);
	InputManager::ListenToButton(this, Action::Explosion, &WeaponSelector::HandleExplosionButton);
	InputManager::ListenToButton(this, Action::Panic, &WeaponSelector::HandlePanicButton);
}

// A press counts in its Began phase alone, so holding a button down doesn't select again. Without
// an input manager, switching counts as enabled.
bool WeaponSelector::CanSwitch(const ButtonStateInfo& inState) const
{
	// Its buttons alone don't tell: unlocking all weapon buttons enables them as well.
	InputManager* input = InputManager::Instance();
	const bool isEnabled = input == nullptr || input->InputLocking()->m_SwitchWeaponEnabled.Value();
	return isEnabled && !IsLocked() && inState.m_Phase == engine::TouchPhase::Began && !IsDead();
}

// Tries a single weapon: if the one found for the slot is already in hand or fails the ammo check,
// the press has no effect, and the slot isn't searched further.
void WeaponSelector::SelectSlot(const ButtonStateInfo& inState, Slot inSlot)
{
	if (!CanSwitch(inState))
	{
		return;
	}
	const WeaponController* first = FindInSlot(inSlot, false);
	if (first != nullptr && m_ActiveWeapon != first && IsValidWeaponAndHasAmmo(first->WeaponItem().get()))
	{
		SelectWeapon(first->m_WeaponID, false);
	}
}

void WeaponSelector::StepThrough(const ButtonStateInfo& inState, int inStep)
{
	if (!CanSwitch(inState))
	{
		return;
	}
	const WeaponHolder* active = Find(m_ActiveWeapon.Get());
	if (active == nullptr)
	{
		engine::Log::Error("No active weapon");
		return;
	}
	const int count = static_cast<int>(m_Weapons.size());
	// Find returns a pointer into m_Weapons, so the distance from its first element is the index.
	const int start = static_cast<int>(active - m_Weapons.data());
	for (int i = 1; i < count; ++i)
	{
		// Adding count keeps the dividend from becoming negative, because % would then give a
		// negative index. With 3 weapons, start 0 and step -1, i = 1 gives (0 + 2) % 3 = 2, and i
		// = 2 gives 4 % 3 = 1. As i stays below count, the active weapon itself isn't reached.
		const WeaponHolder& next = m_Weapons[static_cast<std::size_t>((start + (count + inStep) * i) % count)];
		if (next.m_WeaponController && IsValidWeaponAndHasAmmo(next.m_WeaponController->WeaponItem().get()))
		{
			SelectWeapon(next.m_WeaponController->m_WeaponID, false);
			return;
		}
	}
}

void WeaponSelector::HandleParalyzerButton(const ButtonStateInfo& inState)
{
	SelectSlot(inState, Slot::Special);
}
void WeaponSelector::HandleSecondaryButton(const ButtonStateInfo& inState)
{
	SelectSlot(inState, Slot::Small);
}
void WeaponSelector::HandlePrimaryButton(const ButtonStateInfo& inState)
{
	SelectSlot(inState, Slot::Big);
}
void WeaponSelector::HandlePrevButton(const ButtonStateInfo& inState)
{
	StepThrough(inState, 1);
}
void WeaponSelector::HandleNextButton(const ButtonStateInfo& inState)
{
	StepThrough(inState, -1);
}

void WeaponSelector::HandleExplosionButton(const ButtonStateInfo& inState)
{
	// m_SwitchWeaponEnabled isn't checked here, so disabling it doesn't by itself stop a throw in
	// this method.
	if (IsLocked() || inState.m_Phase != engine::TouchPhase::Began || IsDead())
	{
		return;
	}
	WeaponController* thrown = FindInSlot(Slot::Explosive, false);
	const PlayerData* player = PlayerData::CurrentClient();
	if (thrown == nullptr || player == nullptr)
	{
		return;
	}
	const std::shared_ptr<WeaponItem> item = player->CharacterInventory()->GetWeapon(thrown->m_WeaponID, true);
	if (item != nullptr && item->AmmoCount() > 0 && thrown->CanBeWeaponUsed())
	{
		StartTask(DoExplosiveAction(*thrown));
	}
}

void WeaponSelector::HandlePanicButton(const ButtonStateInfo&)
{
	// Does nothing: the take-down for this button doesn't exist.
}
