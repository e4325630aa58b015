#pragma once

#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponUpgradeTypes.h"
#include "game/hud/touch/Button.h"

namespace InputSystem::TouchControls
{

// Base of the touch buttons that are shown or hidden depending on the current weapon.
class WeaponButton : public Button
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	virtual void OnCurrentWeaponChanged(WeaponDefs::WeaponID inWeapon) = 0;
	static bool IsShootingEnabled();
	// Does nothing if the button is already in that state.
	void Show(bool inIsShown);
	bool IsShown() const { return m_IsEnabled; }

private:
	engine::Task StartUp();
	// Checks again when shooting is unlocked, because a round's first weapon is selected while it is locked.
	void CheckWeaponAgain(bool inIsShootingEnabled);

	bool m_IsEnabled = false;
};

// Fires the weapon. With automatic fire, the button is only shown for weapons with a special fire mode.
class FireButton final : public WeaponButton
{
public:
	void UpdateInternal() override;

	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void OnCurrentWeaponChanged(WeaponDefs::WeaponID inWeapon) override;

private:
	void AutoFireOnValueChanged(Settings::Controlls::ShootMode inMode);
	void ShootingEnabledOnValueChanged(bool inIsEnabled);
	void HandleEnable();

	bool m_WantEnable = false;
	bool m_WantAutoFire = false;
	bool m_HasSpecialWeapon = false;
};

class ReloadButton final : public WeaponButton
{
public:
	static bool ReloadEnabledForAmmo(AmmoBaseType inType);

	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }

protected:
	void OnCurrentWeaponChanged(WeaponDefs::WeaponID inWeapon) override;

private:
	bool m_WantEnableReload = true;
};

} // namespace InputSystem::TouchControls

// Jumping and switching weapons: these buttons only press the action that is set in their scene.
class JumpButton final : public InputSystem::TouchControls::Button
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
};

class WeaponRightButton final : public InputSystem::TouchControls::Button
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
};
