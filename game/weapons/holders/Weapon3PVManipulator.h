#pragma once

#include "engine/core/Subscriptions.h"
#include "game/characters/moves/PartAttackShoot.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/weapons/holders/Weapon3PVManipulatorBase.h"

class GrenadeBullet;
class HumanAnimator;
class HumanStatus;
class PooledRigidbody;
struct HitInfo;

namespace Fetchwell::AssetLoading::AssetLoaders
{

// Holds the third-person weapons of a bot. Its animation decides when it shoots, reloads and throws. The weapon drops
// when its owner dies, and is back in their hands after the respawn.
class Weapon3PVManipulator : public Weapon3PVManipulatorBase
{
public:
	engine::Event<bool> OnCanShootChanged;
	engine::Event<bool> OnCanReloadChanged;
	engine::Event<bool> OnIsReloadingChanged;

	PooledRigidbody* PrimaryWeapon() const { return m_Primary.Weapon.Get(); }
	PooledRigidbody* CurrentWeapon() const { return m_CurrentWeapon.Get(); }

	// Whether the weapon overlaps a wall or another large obstacle there.
	static bool WeaponCollides(const PooledRigidbody& inWeapon, const engine::Vector3& inPosition);
	// Debug aid: draws lines from the target position to the owner's chest and along the axes, which stay for a while.
	void DebugRender() const;

	virtual void UseWeapon(WeaponDefs::WeaponID) {}
	// Return false if the weapon is held already or missing.
	virtual bool SwitchToPrimaryWeapon() = 0;
	virtual bool SwitchToSecondaryWeapon() = 0;

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

protected:
	// Either may be nullptr.
	struct Slot
	{
		engine::Ref<PooledRigidbody> Weapon;
		engine::Ref<ShooterComponent3PV> Shooter;
	};

	void SelectWeapon(const Slot& inSlot, WeaponDefs::WeaponID inWeaponID);
	// Returns false if the weapon is held already or missing.
	bool SwitchTo(const Slot& inSlot, WeaponDefs::WeaponID inWeaponID);
	// Prepares a weapon, which stays hidden until it is selected.
	void SetupWeapon(PooledRigidbody* inWeapon, Slot& outSlot);
	void SetAnimatorWeapon(WeaponDefs::WeaponID inWeaponID);

	Slot m_Primary;
	Slot m_Secondary;
	Slot m_Special;
	engine::Ref<PooledRigidbody> m_CurrentWeapon;
	engine::Ref<engine::SceneObject> m_LeftHand;
	engine::Ref<engine::SceneObject> m_CurrentGrenadeGO;
	engine::Ref<GrenadeBullet> m_CurrentGrenadeBullet;

private:
	void RegisterShooter();
	void HandleCanShootChanged(bool inValue);
	void HandleCanReloadChanged(bool inValue);
	void HandleIsReloadingChanged(bool inValue);
	engine::Task SetAmmoToFull(int inTaskID);

	void HandleShootingState(PartAttackShoot::ShootingState inState);
	void FireAtTarget();
	void HandleReloadState(ReactionDefs::AnimatorStateProgress inProgress);
	void HandleGrenadeState(ReactionDefs::GrenadeThrowStateProgress inProgress);
	void HandleThrowState(ReactionDefs::AnimatorStateProgress inProgress);
	void TakeGrenade();
	// Hides the grenade of an interrupted throw, which is still in the hand.
	void PutGrenadeAway();
	void ThrowGrenade();
	void HandleDeath(float inRemainingHP, DestructionDefs::DamageType inType, const HitInfo* inHit);
	void HandleReset();

	void LinkWeapon(engine::SceneObject& outWeapon);
	void UnlinkWeapon(engine::SceneObject& outWeapon);
	void ResetWeapon(PooledRigidbody* outWeapon);
	void TurnPhysics(PooledRigidbody& outWeapon, bool inIsOn);
	void TeleportToPlayerIfCollides(PooledRigidbody& outWeapon);

	engine::Vector3 m_GrenadeOffset{-0.11f, -0.04f, 0.0f};
	engine::Vector3 m_GrenadeRotation{90.0f, -20.0f, 0.0f};
	engine::Ref<engine::SceneObject> m_WeaponHolder; // the hand

	engine::Ref<HumanAnimator> m_Animator;
	engine::Ref<HumanStatus> m_HumanStatus;
	engine::Subscriptions m_ShooterSubscriptions;
	bool m_IsShooting = false; // according to the animator
	int m_SetToFullTaskID = 0;
	bool m_IsFirstLoad = true; // the animator knows its first weapon by itself
};

} // namespace Fetchwell::AssetLoading::AssetLoaders
