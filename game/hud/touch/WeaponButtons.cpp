/*
 * Shows or hides the fire and reload buttons by the current weapon. StartUp waits for the local
 * player, subscribes to weapon changes and reports the current weapon once; OnCurrentWeaponChanged
 * then decides in each subclass and passes the result to Show. The fire button also depends on the
 * shoot mode and is reset when shooting gets locked.
 */
#include "game/hud/touch/WeaponButtons.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/UiRect.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/items/CharacterInventory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/input/actions/InputManager.h"
#include "game/settings/options/GameSettings.h"

using Settings::Controlls;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<JumpButton> JUMP_BUTTON_REGISTRATION("JumpButton");
const engine::Registration<WeaponRightButton> WEAPON_RIGHT_BUTTON_REGISTRATION("WeaponRightButton");

} // namespace

namespace InputSystem::TouchControls
{

namespace
{

const engine::Registration<FireButton> FIRE_BUTTON_REGISTRATION("FireButton");
const engine::Registration<ReloadButton> RELOAD_BUTTON_REGISTRATION("ReloadButton");

} // namespace

// --- Depending on the weapon ---

void WeaponButton::HandleEnabled()
{
	// Runs as a task, because the player may not exist yet when the button is enabled.
	StartTask(StartUp());
}

engine::Task WeaponButton::StartUp()
{
	while (PlayerGameData::CurrentClient() == nullptr)
	{
		co_await engine::NextFrame();
	}
	PlayerGameData& player = *PlayerGameData::CurrentClient();
	Listen(player.OnCurrentWeaponChanged, &WeaponButton::OnCurrentWeaponChanged);
	if (InputManager* input = InputManager::Instance())
	{
		Listen(input->InputLocking()->m_ShootingEnabled.OnValueChanged, &WeaponButton::CheckWeaponAgain);
	}
	// The event tells only of later changes, so the weapon already in hand is passed on here.
	OnCurrentWeaponChanged(player.CurrentWeapon());
}

void WeaponButton::CheckWeaponAgain(bool inIsShootingEnabled)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (inIsShootingEnabled && player != nullptr)
	{
		OnCurrentWeaponChanged(player->CurrentWeapon());
	}
}

void WeaponButton::HandleDisabled()
{
	// Set directly, so that the next Show(true) counts as a change and enables the button again.
	m_IsEnabled = false;
	Button::HandleDisabled();
}

bool WeaponButton::IsShootingEnabled()
{
	InputManager* input = InputManager::Instance();
	return input != nullptr && input->InputLocking() != nullptr && input->InputLocking()->m_ShootingEnabled.Value();
}

void WeaponButton::Show(bool inIsShown)
{
	// The calls name Button explicitly, because the virtual HandleEnabled would start StartUp
	// again.
	if (std::exchange(m_IsEnabled, inIsShown) != inIsShown)
	{
		inIsShown ? Button::HandleEnabled() : Button::HandleDisabled();
	}
}

// --- Firing ---

void FireButton::HandleCreated()
{
	// A second fire button that is switched off in the settings is hidden and skips the rest of
	// the setup.
	if (m_ActionControlType == Settings::ActionControlType::Fire2 && !Controlls::m_Fire2Button.Value())
	{
		if (m_Button)
		{
			m_Button->Holder().SetActive(false);
		}
		return;
	}
	Button::HandleCreated();
	if (InputManager* input = InputManager::Instance())
	{
		input->RegisterForShootingEnabledEvents({this, &FireButton::ShootingEnabledOnValueChanged});
	}
	else
	{
		engine::Log::Warning("No InputManager Instance!");
	}
}

void FireButton::HandleEnabled()
{
	m_WantEnable = true;
	// Counts as a normal weapon until StartUp reports the real one, so with automatic fire the
	// button stays hidden at first.
	m_HasSpecialWeapon = false;
	Listen(Controlls::m_ShootMode.OnValueChanged, &FireButton::AutoFireOnValueChanged);
	AutoFireOnValueChanged(Controlls::m_ShootMode.Value());
	WeaponButton::HandleEnabled();
}

void FireButton::HandleDisabled()
{
	m_WantEnable = false;
	WeaponButton::HandleDisabled();
}

void FireButton::AutoFireOnValueChanged(Controlls::ShootMode)
{
	m_WantAutoFire = Settings::GameSettings::AutoFire();
	HandleEnable();
}

void FireButton::OnCurrentWeaponChanged(WeaponID inWeapon)
{
	m_HasSpecialWeapon = WeaponDefs::WeaponHasSpecialFire(inWeapon);
	HandleEnable();
}

void FireButton::HandleEnable()
{
	Show(m_WantEnable && (!m_WantAutoFire || m_HasSpecialWeapon));
}

void FireButton::UpdateInternal()
{
	// Matches the condition in HandleEnable, so a button hidden by automatic fire skips the base
	// update as well.
	if (!m_WantAutoFire || m_HasSpecialWeapon)
	{
		Button::UpdateInternal();
	}
}

void FireButton::ShootingEnabledOnValueChanged(bool inIsEnabled)
{
	if (!inIsEnabled)
	{
		ResetButton();
	}
}

// --- Reloading ---

bool ReloadButton::ReloadEnabledForAmmo(AmmoBaseType inType)
{
	return inType != AmmoBaseType::None && inType != AmmoBaseType::Paralyser;
}

// Without a local player, the last decision stands, which is true at first.
void ReloadButton::OnCurrentWeaponChanged(WeaponID inWeapon)
{
	if (inWeapon == WeaponID::Error)
	{
		m_WantEnableReload = false;
	}
	else if (const PlayerData* player = PlayerData::CurrentClient())
	{
		const std::shared_ptr<WeaponItem> item = player->CharacterInventory()->GetWeapon(inWeapon, true);
		// A weapon missing from the inventory counts as one that can be reloaded.
		m_WantEnableReload = item == nullptr || ReloadEnabledForAmmo(item->AmmoType);
	}
	// Once shown, it stays visible while shooting is locked.
	Show(m_WantEnableReload && (IsShown() || IsShootingEnabled()));
}

} // namespace InputSystem::TouchControls
