#pragma once

#include "engine/core/Component.h"
#include "game/core/maths/Springs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/input/actions/InputDefs.h"
#include "game/player/viewmodel/WeaponAnimatorBase.h"

namespace engine
{
class CharacterController;
}

class BasicBrain;
class PlayerData;
class ShooterComponent;
class WeaponItem;

// On the root of a first-person weapon: starts the fire animation while the player wants to fire, and lets the shooter
// fire when the animation does. Adds weapon sway. On the server it also fires the shots that the player's client has
// reported.
class WeaponController final : public engine::Component
{
public:
	WeaponController();
	~WeaponController() override;

	WeaponDefs::WeaponID m_WeaponID{};

	::PlayerData* PlayerData() const { return m_PlayerData.Get(); }
	::PlayerGameData* PlayerGameData() const { return m_PlayerGameData.Get(); }
	// Returns nullptr for a weapon that the player doesn't own.
	const std::shared_ptr<::WeaponItem>& WeaponItem() const { return m_WeaponItem; }
	WeaponAnimatorBase* WeaponAnimator() const { return m_WeaponAnimator.Get(); }
	ShooterComponent* Shooter() const { return m_WeaponShooter.Get(); }

	// These are forwarded to the shooter.
	bool IsAiming() const;
	bool IsHoldingFire() const;
	void SetIsHoldingFire(bool inValue);
	bool CanBeWeaponUsed() const;
	float GetActualImprecision() const; // in degrees

	// Ends when the weapon has been put away; with inUnholsterAfter, it can then be drawn again.
	engine::Task HolsterWeapon(float inHolsterSpeed, bool inUnholsterAfter);
	// On the server: fires a shot that the player's client has reported.
	void CreateBullet(const engine::Vector3& inPosition, const engine::Vector3& inDirection);

	// --- Auto-fire for touch screens ---
	static float GetAutoFireHoldDuration() { return 0.2f; }
	float GetDistanceForCurrentWeapon() const;
	bool CanShoot() const;
	bool IsMyEnemy(const BasicBrain& inBrain) const;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override;

private:
	using ButtonStateInfo = InputSystem::InputDefs::ButtonStateInfo;

	void SetupWeaponItem();
	void ListenToInput();

	engine::Task HandleShooting(int inId);
	bool IsAutoFiring() const;
	bool MayAttack() const;
	bool HasResources() const;
	engine::Task UpdateWeaponTilt(int inId);
	engine::Task TurnWeapon(int inDirection);

	void OnFireButtonStateChanged(const ButtonStateInfo& inState);
	void OnTurnLeftButtonStateChange(const ButtonStateInfo& inState);
	void OnTurnRightButtonStateChange(const ButtonStateInfo& inState);
	void InputManagerOnLookUDLRChanged(const InputSystem::InputDefs::DoubleAxisInfo& inAxes);
	void WeaponAnimatorOnShootStateChanged(WeaponAnimatorBase::Progress inProgress,
	                                       WeaponAnimatorBase::ShootType inType);
	void WeaponItemOnAmmoCountChanged(int inCount);
	template <class ShootMode>
	void AutoFireOnValueChanged(ShootMode);

	engine::Ref<::PlayerData> m_PlayerData;
	engine::Ref<::PlayerGameData> m_PlayerGameData;
	std::shared_ptr<::WeaponItem> m_WeaponItem;
	engine::Ref<WeaponAnimatorBase> m_WeaponAnimator;
	engine::Ref<engine::CharacterController> m_CharacterController;
	engine::Ref<ShooterComponent> m_WeaponShooter;

	Springs::Lerp::FloatSpring m_TiltUDSpring{2.0f, 0.0f, 0.0f, -1.0f};
	Springs::Lerp::FloatSpring m_TiltLRSpring{2.0f, 0.0f, 0.0f, -1.0f};
	int m_TiltTaskID = 0;
	int m_ShootingTaskID = 0;
	bool m_IsAutoFireEnabled = false;
};
