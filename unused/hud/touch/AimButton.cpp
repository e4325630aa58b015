/*
 * Adapts the aim button to the weapon in hand: each weapon change picks the sprite and decides
 * whether the button is shown.
 */
#include "unused/hud/touch/AimButton.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"

using WeaponDefs::WeaponID;

namespace InputSystem::TouchControls
{

namespace
{

const engine::Registration<AimButton> AIM_BUTTON_REGISTRATION("AimButton");

} // namespace

void AimButton::Describe(engine::TypeDescription& outType)
{
	Button::Describe(outType);
	outType.Field("m_SecondaryButtonSprite", &AimButton::m_SecondaryButtonSprite);
}

void AimButton::HandleCreated()
{
	Button::HandleCreated();
	// Looked up after the base class has run; without a button or image the sprite steps are
	// skipped.
	m_Image = m_Button ? m_Button->GetComponent<engine::Image>() : nullptr;
	m_OriginalSprite = m_Image ? m_Image->Sprite() : nullptr;
}

void AimButton::OnCurrentWeaponChanged(WeaponID inWeapon)
{
	const bool hasSecondaryFire = WeaponDefs::HasWeaponSecondaryFire(inWeapon);
	if (m_Image)
	{
		m_Image->SetSprite(hasSecondaryFire ? m_SecondaryButtonSprite : m_OriginalSprite);
	}
	// A disabled shooting state hides the button whatever the weapon can do.
	Show(IsShootingEnabled() && (hasSecondaryFire || WeaponDefs::CanWeaponAim(inWeapon)));
}

} // namespace InputSystem::TouchControls
