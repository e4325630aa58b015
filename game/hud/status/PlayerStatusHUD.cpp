#include "game/hud/status/PlayerStatusHUD.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/effects/HeavyArmorBuff.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/TimedObject.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/hud/status/AmmunitionTexts.h"
#include "game/hud/status/ScreenEffect.h"
#include "game/hud/status/TouchButtonLook.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"

#include <algorithm>
#include <cmath>

using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<PlayerStatusHUD> PLAYER_STATUS_REGISTRATION("PlayerStatusHUD");

constexpr const char* LOW_HEALTH = "LowHealth";

// Fractions of the maximum health.
constexpr float RED_HEALTH = 0.25f;
constexpr float YELLOW_HEALTH = 0.375f;
constexpr float WARNING_HEALTH = 0.125f;

constexpr float HIT_MARKER_SECONDS = 2.0f;
constexpr double SHAKE_SECONDS = 1.0;
constexpr float SHAKE_SPEED = 50.0f;
constexpr double BLINK_SECONDS = 0.05;
constexpr int BLINKS = 10;
constexpr float NO_AMMO_SECONDS = 3.0f;
// By then, most players who reach low health in a fight are dead, and their death cry would cut off the line.
constexpr double SECONDS_TO_CRY = 0.3;

void ShowBar(float inValue, float inMaximum, engine::Image& outBar, engine::Label& outText)
{
	const float shown = std::ceil(std::max(inValue, 0.0f));
	outBar.SetFillAmount(inMaximum > 0.0f ? shown / inMaximum : 0.0f);
	outText.SetText(std::to_string(static_cast<int>(shown)));
}

} // namespace

void PlayerStatusHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("HitTop", &PlayerStatusHUD::HitTop);
	outType.Field("HitRight", &PlayerStatusHUD::HitRight);
	outType.Field("HitBottom", &PlayerStatusHUD::HitBottom);
	outType.Field("HitLeft", &PlayerStatusHUD::HitLeft);
	outType.Field("m_Hit", &PlayerStatusHUD::m_Hit);
	outType.Field("m_HitImage", &PlayerStatusHUD::m_HitImage);
	outType.Field("m_Avatar", &PlayerStatusHUD::m_Avatar);
	outType.Field("PlayerHealth", &PlayerStatusHUD::PlayerHealth);
	outType.Field("PlayerHealthText", &PlayerStatusHUD::PlayerHealthText);
	outType.Field("PlayerHealthCircle", &PlayerStatusHUD::PlayerHealthCircle);
	outType.Field("PlayerArmorCircle", &PlayerStatusHUD::PlayerArmorCircle);
	outType.Field("PlayerArmor", &PlayerStatusHUD::PlayerArmor);
	outType.Field("PlayerArmorText", &PlayerStatusHUD::PlayerArmorText);
	outType.Field("PlayerAmmoText", &PlayerStatusHUD::PlayerAmmoText);
	outType.Field("PlayerAmmoLeftText", &PlayerStatusHUD::PlayerAmmoLeftText);
	outType.Field("m_NoAmmo", &PlayerStatusHUD::m_NoAmmo);
	outType.Field("m_ReloadButton", &PlayerStatusHUD::m_ReloadButton);
	outType.Field("m_SwitchButton", &PlayerStatusHUD::m_SwitchButton);
	outType.Field("m_LowHealthParticles", &PlayerStatusHUD::m_LowHealthParticles);
}

void PlayerStatusHUD::HandleCreated()
{
	m_AvatarPosition = m_Avatar->AnchoredPosition();
}

void PlayerStatusHUD::HandleEnabled()
{
	FollowBigWeapon(nullptr);
	HUDBase::HandleEnabled();
	m_NoAmmo->SetActive(false);
	for (const engine::Ref<engine::Image>* marker : {&HitTop, &HitRight, &HitBottom, &HitLeft, &m_HitImage})
	{
		(*marker)->SetAlpha(0.0f);
	}
	ShowLowHealth(false);
	m_Avatar->SetAnchoredPosition(m_AvatarPosition);
	PlayerHealthCircle->SetFillAmount(1.0f);
	PlayerArmorCircle->SetFillAmount(1.0f);
}

void PlayerStatusHUD::HandleDisabled()
{
	HUDBase::HandleDisabled();
	m_PlayerSubscriptions.End();
	m_SelectorSubscriptions.End();
	m_WeaponSubscriptions.End();
	FollowBigWeapon(nullptr);
	PlayerAmmoText->SetText(AmmunitionTexts::Magazine(0, AmmunitionTexts::Color(m_CurrentWeapon.get())));
	PlayerAmmoLeftText->SetText(AmmunitionTexts::ThreeDigits(0));
	PlayerHealthCircle->SetFillAmount(1.0f);
	PlayerArmorCircle->SetFillAmount(1.0f);
	ShowLowHealth(false);
}

void PlayerStatusHUD::InitCurrentClientPlayerGameData()
{
	m_PlayerState = PlayerGameData::CurrentClient()->PlayerState();
	m_PlayerSubscriptions.End();
	m_PlayerSubscriptions.Add(m_PlayerState->OnDamageReceived, this, &PlayerStatusHUD::OnDamageReceived);
	m_PlayerSubscriptions.Add(m_PlayerState->OnReset, this, &PlayerStatusHUD::OnReset);
	StartTask(WaitForWeapon(++m_TaskID));
	ShowHealth(m_PlayerState->ActualHP());
	ShowShield(m_PlayerState->ActualSP());
}

// --- Health and hits ---

void PlayerStatusHUD::ShowHealth(float inHealth)
{
	m_BlinkTween.Stop(); // would end with the old colour
	const float maximum = m_PlayerState->MaximumHP();
	ShowBar(inHealth, maximum, *PlayerHealth, *PlayerHealthText);
	const engine::Color color = inHealth <= RED_HEALTH * maximum      ? RED
	                            : inHealth <= YELLOW_HEALTH * maximum ? ColorDefs::HUDYellow
	                                                                  : ColorDefs::HUDGreen;
	PlayerHealthText->SetColor(color);
	PlayerHealth->SetColor(color);
}

void PlayerStatusHUD::ShowShield(float inShield)
{
	// Relative to the player's own maximum. Compared with a heavy unit's, even new armour would look almost used up.
	const float own = m_PlayerState->MaximumSP();
	const float maximum = own > 0.0f ? own : static_cast<float>(HeavyArmorBuff::MaximumSP());
	ShowBar(inShield, maximum, *PlayerArmor, *PlayerArmorText);
}

void PlayerStatusHUD::ShowLowHealth(bool inIsLow)
{
	if (inIsLow)
	{
		engine::UiManager::Show(LOW_HEALTH);
		m_LowHealthParticles->Play();
	}
	else
	{
		engine::UiManager::Hide(LOW_HEALTH);
		m_LowHealthParticles->Stop();
	}
}

void PlayerStatusHUD::OnDamageReceived(float inDamage, float inRemainingSP, float inRemainingHP, DamageType inType,
                                       const HitInfo* inHit, bool)
{
	m_IsDead = m_IsDead && inRemainingHP <= 0.0f;
	const bool isLow = inRemainingHP > 0.0f && inRemainingHP < WARNING_HEALTH * m_PlayerState->MaximumHP();
	ShowLowHealth(isLow);
	if (isLow && inRemainingSP <= 0.0f)
	{
		StartTask(CryIfStillAlive());
	}
	if (!m_IsDead)
	{
		ShowHealth(inRemainingHP);
		ShowShield(inRemainingSP);
		ShowHit(inType, inHit);
		ShakeAvatar(inDamage, inRemainingHP, inRemainingSP);
	}
	if (inRemainingHP <= 0.0f)
	{
		++m_TaskCount[TOP]; // would point in a wrong direction once the death cam turns the view
		m_NoAmmo->SetActive(false);
	}
	if (inRemainingHP <= 0.0f && inHit != nullptr)
	{
		m_IsDead = true;
		SetUsable(m_SwitchButton, Settings::ActionControlType::SwitchWeaponNext, true);
	}
}

engine::Task PlayerStatusHUD::CryIfStillAlive()
{
	co_await engine::Seconds(SECONDS_TO_CRY);
	if (m_PlayerState && !m_PlayerState->IsDeath())
	{
		Say(ChatterType::AlmostDead);
	}
}

void PlayerStatusHUD::ShowHit(DamageType inType, const HitInfo* inHit)
{
	if (inHit == nullptr)
	{
		return;
	}
	if (inHit->m_Source)
	{
		const engine::Quaternion fromAttacker = engine::Quaternion::LookRotation(-inHit->m_Direction);
		const float yaw = (m_PlayerState->Holder().Rotation().Inverse() * fromAttacker).Euler().Y;
		m_Hit->SetLocalEuler({0.0f, 0.0f, -yaw});
		Flash(m_HitImage, TOP);
	}
	else if (inType != DamageType::PoisonGas && inType != DamageType::Radiation)
	{
		Flash(HitTop, TOP);
		Flash(HitBottom, BOTTOM);
		Flash(HitRight, RIGHT);
		Flash(HitLeft, LEFT);
	}
}

void PlayerStatusHUD::Flash(const engine::Ref<engine::Image>& inMarker, MarkerSlot inSlot)
{
	StartTask(FadeMarker(inMarker, inSlot, ++m_TaskCount[inSlot]));
}

engine::Task PlayerStatusHUD::FadeMarker(engine::Ref<engine::Image> inMarker, MarkerSlot inSlot, int inCount)
{
	const TimeManipulation::TimedObjectNotCompensate timer(HIT_MARKER_SECONDS);
	while (timer.Normalized01() < 1.0f && inCount == m_TaskCount[inSlot])
	{
		inMarker->SetAlpha(1.0f - timer.Normalized01());
		co_await engine::NextFrame();
	}
	// If the marker has flashed again, the newer task sets its alpha later in this frame.
	inMarker->SetAlpha(0.0f);
}

void PlayerStatusHUD::ShakeAvatar(float inDamage, float inRemainingHP, float inRemainingSP)
{
	const bool isChanged = inRemainingHP != m_RemainingHp || inRemainingSP != m_RemainingSp;
	m_RemainingHp = inRemainingHP;
	m_RemainingSp = inRemainingSP;
	// Healing is reported as negative damage, and gradual regeneration as damage below 1.
	if (!isChanged || inDamage < 0.0f || (inDamage > 0.0f && inDamage < 1.0f))
	{
		return;
	}
	m_ShakeTween.Rewind();
	m_Avatar->SetAnchoredPosition(m_AvatarPosition);
	m_ShakeTween = engine::Tween::Shake(m_Avatar->Holder(), SHAKE_SECONDS, SHAKE_SPEED);
	BlinkHealth();
}

void PlayerStatusHUD::BlinkHealth()
{
	m_BlinkTween =
	    engine::Tween::Colors(PlayerHealthText->Color(), WHITE, BLINK_SECONDS, [this](const engine::Color& inColor) {
		    PlayerHealthText->SetColor(inColor);
		    PlayerHealth->SetColor(inColor);
	    });
	m_BlinkTween.SetTarget(*this).SetLoops(BLINKS, engine::TweenLoop::PingPong);
}

// --- Weapon ---

engine::Task PlayerStatusHUD::WaitForWeapon(int inTaskID)
{
	m_SelectorSubscriptions.End();
	// The weapon selector may be created later than the player, and the player may be gone before that.
	const auto findSelector = [] {
		const PlayerGameData* player = PlayerGameData::CurrentClient();
		return player != nullptr ? player->WeaponSelector() : nullptr;
	};
	m_WeaponSelector = findSelector();
	co_await engine::NextFrame();
	while (inTaskID == m_TaskID && (!m_WeaponSelector || m_WeaponSelector->GetCurrentWeaponController() == nullptr))
	{
		m_WeaponSelector = findSelector();
		co_await engine::NextFrame();
	}
	if (inTaskID == m_TaskID)
	{
		WeaponSelectorOnWeaponSelected(m_WeaponSelector->GetCurrentWeaponController());
		m_SelectorSubscriptions.Add(m_WeaponSelector->OnWeaponSelected, this,
		                            &PlayerStatusHUD::WeaponSelectorOnWeaponSelected);
	}
}

void PlayerStatusHUD::WeaponSelectorOnWeaponSelected(WeaponController* inController)
{
	if (inController == nullptr)
	{
		return;
	}
	m_WeaponSubscriptions.End();
	m_CurrentWeapon = inController->WeaponItem();
	if (m_CurrentWeapon == nullptr)
	{
		engine::Log::Error("Null current weapon, weapon " + std::string(engine::EnumName(inController->m_WeaponID)) +
		                   " not in inventory!!!!");
		return;
	}
	UpdateSwitchButton();
	if (m_CurrentWeapon->Category == WeaponDefs::WeaponSlot::Big &&
	    !WeaponDefs::IsHeavyUnitsWeapon(m_CurrentWeapon->WeaponID))
	{
		FollowBigWeapon(m_CurrentWeapon);
	}
	if (WeaponDefs::GetWeaponTypeCategory(m_CurrentWeapon->WeaponID) == WeaponDefs::WeaponTypeCategory::Ability)
	{
		return;
	}
	WeaponItem& weapon = *m_CurrentWeapon;
	m_WeaponSubscriptions.Add(weapon.OnAmmoCountInWeaponChanged, this, &PlayerStatusHUD::OnAmmoCountInWeaponChanged);
	m_WeaponSubscriptions.Add(weapon.OnTotalAmmoCountChanged, this, &PlayerStatusHUD::OnTotalAmmoCountChanged);
	m_WeaponSubscriptions.Add(weapon.OnWeaponReloadingStarted, this, &PlayerStatusHUD::OnWeaponReloadingStarted);
	OnAmmoCountInWeaponChanged(0);
	OnTotalAmmoCountChanged(0);
}

void PlayerStatusHUD::FollowBigWeapon(std::shared_ptr<WeaponItem> inWeapon)
{
	m_BigWeaponSubscriptions.End();
	m_BigWeapon = std::move(inWeapon);
	if (m_BigWeapon != nullptr)
	{
		m_BigWeaponSubscriptions.Add(m_BigWeapon->OnAmmoCountInWeaponChanged, this,
		                             &PlayerStatusHUD::BigWeaponOnAmmoCountChanged);
	}
}

void PlayerStatusHUD::OnAmmoCountInWeaponChanged(int)
{
	UpdateAmmoColor();
	const WeaponItem& weapon = *m_CurrentWeapon;
	SetUsable(m_ReloadButton, Settings::ActionControlType::Reload,
	          weapon.AmmoCount() != weapon.MagazineCapacity && weapon.TotalAmmoCount() != 0);
	const bool isDead = m_PlayerState && m_PlayerState->IsDeath();
	if (weapon.RoundsLeft() < 1 && !AmmunitionTexts::IsSpecial(weapon) && !isDead)
	{
		Say(ChatterType::NoAmmo);
		StartTask(ShowNoAmmo());
	}
}

void PlayerStatusHUD::OnTotalAmmoCountChanged(int)
{
	if (!AmmunitionTexts::IsSpecial(*m_CurrentWeapon))
	{
		PlayerAmmoLeftText->SetText(AmmunitionTexts::Reserve(*m_CurrentWeapon));
		UpdateAmmoColor();
	}
}

void PlayerStatusHUD::UpdateAmmoColor()
{
	if (!AmmunitionTexts::IsSpecial(*m_CurrentWeapon))
	{
		engine::Color color = AmmunitionTexts::Color(m_CurrentWeapon.get());
		PlayerAmmoText->SetText(AmmunitionTexts::Magazine(m_CurrentWeapon->AmmoCount(), color));
		color.A = 0.5f;
		PlayerAmmoLeftText->SetColor(color);
	}
}

void PlayerStatusHUD::OnWeaponReloadingStarted(WeaponItem& inWeapon)
{
	// These two load shell by shell, so the player can press the button again.
	if (inWeapon.WeaponID != WeaponID::SPAS12 && inWeapon.WeaponID != WeaponID::Bulldozer)
	{
		SetUsable(m_ReloadButton, Settings::ActionControlType::Reload, false);
	}
}

void PlayerStatusHUD::UpdateSwitchButton()
{
	const bool isUsable = m_CurrentWeapon != nullptr && m_CurrentWeapon->WeaponID != WeaponID::Mask &&
	                      m_CurrentWeapon->Category != WeaponDefs::WeaponSlot::Explosive &&
	                      (m_BigWeapon == nullptr || m_BigWeapon->RoundsLeft() != 0);
	SetUsable(m_SwitchButton, Settings::ActionControlType::SwitchWeaponNext, isUsable);
}

engine::Task PlayerStatusHUD::ShowNoAmmo()
{
	m_NoAmmo->SetActive(true);
	co_await engine::Seconds(NO_AMMO_SECONDS);
	m_NoAmmo->SetActive(false);
}

void PlayerStatusHUD::SetUsable(engine::Ref<engine::Image>& ioButton, Settings::ActionControlType inAction,
                                bool inIsUsable)
{
	if (!ioButton)
	{
		ioButton = TouchButtonLook::Find(inAction);
	}
	if (ioButton)
	{
		TouchButtonLook::SetUsable(*ioButton, inIsUsable);
	}
}
