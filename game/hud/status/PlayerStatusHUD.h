#pragma once

#include "engine/core/Subscriptions.h"
#include "engine/tween/Tween.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/hud/status/HUDBase.h"
#include "game/settings/controls/ActionControlType.h"

#include <array>
#include <memory>

namespace engine
{
class Image;
class Label;
class UiRect;
} // namespace engine

class PlayerStatus;
class ScreenEffect;
class WeaponController;
class WeaponItem;
class WeaponSelector;
struct HitInfo;

// Status of the local player: health, shield and ammo, the direction of hits, and whether the buttons for reloading and
// switching the weapon can be used.
class PlayerStatusHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override;

private:
	using DamageType = DestructionDefs::DamageType;
	// The directional marker shares the slot of the upper edge: each ends the other's fading.
	enum MarkerSlot
	{
		TOP,
		BOTTOM,
		RIGHT,
		LEFT,
		MARKER_SLOTS
	};

	// --- Health and hits ---
	void OnDamageReceived(float inDamage, float inRemainingSP, float inRemainingHP, DamageType inType,
	                      const HitInfo* inHit, bool inIsTransferred);
	void OnReset() { ShowLowHealth(false); }
	void ShowHealth(float inHealth);
	void ShowShield(float inShield);
	void ShowLowHealth(bool inIsLow);
	engine::Task CryIfStillAlive();
	void ShowHit(DamageType inType, const HitInfo* inHit);
	void Flash(const engine::Ref<engine::Image>& inMarker, MarkerSlot inSlot);
	engine::Task FadeMarker(engine::Ref<engine::Image> inMarker, MarkerSlot inSlot, int inCount);
	void ShakeAvatar(float inDamage, float inRemainingHP, float inRemainingSP);
	void BlinkHealth();

	// --- Weapon ---
	engine::Task WaitForWeapon(int inTaskID);
	void WeaponSelectorOnWeaponSelected(WeaponController* inController);
	void OnAmmoCountInWeaponChanged(int);
	void OnTotalAmmoCountChanged(int);
	void OnWeaponReloadingStarted(WeaponItem& inWeapon);
	void BigWeaponOnAmmoCountChanged(int) { UpdateSwitchButton(); }
	void FollowBigWeapon(std::shared_ptr<WeaponItem> inWeapon);
	void UpdateAmmoColor();
	void UpdateSwitchButton();
	engine::Task ShowNoAmmo();
	// Looks the button up if necessary, because the touch controls are created and removed independently.
	void SetUsable(engine::Ref<engine::Image>& ioButton, Settings::ActionControlType inAction, bool inIsUsable);

	// --- Loaded from data ---
	engine::Ref<engine::Image> HitTop;
	engine::Ref<engine::Image> HitRight;
	engine::Ref<engine::Image> HitBottom;
	engine::Ref<engine::Image> HitLeft;
	engine::Ref<engine::SceneObject> m_Hit; // damage direction indicator, points to the attacker
	engine::Ref<engine::Image> m_HitImage;
	engine::Ref<engine::UiRect> m_Avatar;
	engine::Ref<engine::Image> PlayerHealth; // a bar that fills
	engine::Ref<engine::Label> PlayerHealthText;
	engine::Ref<engine::Image> PlayerHealthCircle;
	engine::Ref<engine::Image> PlayerArmorCircle;
	engine::Ref<engine::Image> PlayerArmor;
	engine::Ref<engine::Label> PlayerArmorText;
	engine::Ref<engine::Label> PlayerAmmoText;
	engine::Ref<engine::Label> PlayerAmmoLeftText;
	engine::Ref<engine::SceneObject> m_NoAmmo;
	engine::Ref<engine::Image> m_ReloadButton;
	engine::Ref<engine::Image> m_SwitchButton;
	engine::Ref<ScreenEffect> m_LowHealthParticles;

	// --- Current state ---
	std::array<int, MARKER_SLOTS> m_TaskCount{};
	engine::Ref<PlayerStatus> m_PlayerState;
	engine::Subscriptions m_PlayerSubscriptions;
	engine::Ref<WeaponSelector> m_WeaponSelector;
	engine::Subscriptions m_SelectorSubscriptions;
	std::shared_ptr<WeaponItem> m_CurrentWeapon;
	engine::Subscriptions m_WeaponSubscriptions;
	std::shared_ptr<WeaponItem> m_BigWeapon; // last one held, except for heavy units' weapons
	engine::Subscriptions m_BigWeaponSubscriptions;
	bool m_IsDead = false;
	int m_TaskID = 0;
	engine::Tween m_ShakeTween;
	engine::Tween m_BlinkTween;
	engine::Vector2 m_AvatarPosition;
	float m_RemainingHp = 0.0f;
	float m_RemainingSp = 0.0f;
};
