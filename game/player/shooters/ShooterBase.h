#pragma once

#include "engine/core/Template.h"
#include "game/core/maths/StiffnessSprings.h"
#include "game/weapons/bullets/Bullet.h"

#include <memory>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
class CharacterController;
template <class Record>
class RecordDescription;
} // namespace engine

class CameraAnimator;
class ControllerLook;
class HumanBrain;
class MuzzleFlash;
class PlayerData;
class PlayerGameData;
class SimpleObjectEmitter;
class WeaponAnimatorBase;
class WeaponItem;

template <class T>
class SceneObjectPool;

// Base of the components that fire or use first-person weapons. The animation controls them: its shoot state begins and
// ends the fire.
class ShooterComponent : public engine::Component
{
public:
	enum class FireMode
	{
		Standart = 0,
		Alternative1 = 1,
		Alternative2 = 2
	};

	// The current spread in degrees.
	float ActualImprecision() const { return m_ActualImprecision; }
	::PlayerData* PlayerData() const;
	::PlayerGameData* PlayerGameData() const;

	virtual void BeginFire(FireMode inMode) = 0;
	virtual void BeginFireDry() = 0; // with an empty magazine
	virtual void StopFire(FireMode inMode) = 0;
	virtual void StopFireAll() { StopFire(FireMode::Standart); }

	bool IsAiming() const;
	bool IsCrouching() const;
	virtual bool IsHoldingFire() const = 0;
	virtual void SetIsHoldingFire(bool inValue) = 0;

	virtual bool CanBeWeaponUsed() { return true; }
	virtual bool HasStamina() const = 0;
	virtual bool HasPower() const = 0;

	void HandleCreated() override;

protected:
	float m_ActualImprecision = 0.0f;

private:
	engine::Ref<::PlayerData> m_PlayerData;
	engine::Ref<::PlayerGameData> m_PlayerGameData;
};

// Weapon spread: how it grows and shrinks again, as multiples of the weapon's own spread.
struct Imprecision
{
	float m_BaseAngleDegrees = 3.0f; // for editors, otherwise unused
	float m_IncreasePerShot = 0.7f;
	float m_DecreasePerSecond = 3.0f;
	float m_IncreaseMax = 3.0f;
	float m_MoveImprecisionMultiplier = 1.0f;
	float m_AimMultiplier = 0.7f;
	float m_CrouchMultiplier = 0.8f;

	static void Describe(engine::RecordDescription<Imprecision>& outRecord);
};

// Recoil of the camera: a spring that swings back, and a kick that stays.
struct CameraSpringDefinition
{
	float m_Stiffness = 0.3f;
	float m_Damping = 0.9f;
	engine::Vector3 m_Velocity{-15.0f, 0.0f, 0.0f};
	engine::Vector3 m_VelocityRandomMin{0.0f, -5.0f, 0.0f};
	engine::Vector3 m_VelocityRandomMax{0.0f, 5.0f, 0.0f};
	float m_CameraKickYaw = 0.0f;
	engine::Vector2 m_RanomCameraKickYawMinMax;
	float m_CameraKickPitch = 0.5f;
	engine::Vector2 m_RanomCameraKickPitchMinMax;
	int m_FullKickAtXthShot = 10;

	static void Describe(engine::RecordDescription<CameraSpringDefinition>& outRecord);
};

// Recoil of the weapon in the hands.
struct WeaponSpringDefinition
{
	float m_Stiffness = 0.8f;
	float m_Damping = 0.9f;
	engine::Vector3 m_Velocity{0.0f, 0.0f, -0.7f};
	float m_CameraShootHandling = 1.0f;
	float m_WeaponShootHandling = 1.0f; // unused
	float m_SteadyAim = 0.8f;

	static void Describe(engine::RecordDescription<WeaponSpringDefinition>& outRecord);
};

// Moves a weapon, together with the hands, by its recoil.
class ShooterSpring final : public engine::Component
{
public:
	void SetupSpring(float inStiffness, float inDamping);
	void AddVelocity(const engine::Vector3& inVelocity) { m_KickWeaponSpring->AddVelocity(inVelocity); }

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandlePhysicsStep() override;
	void HandleUpdate() override;

private:
	std::unique_ptr<Springs::StiffnessAndDumping::AdvancedTransformSpring> m_KickWeaponSpring;
	engine::Ref<engine::SceneObject> m_HandsTransform;
};

// Fires pooled bullets. The player's own client spawns them at once for display and reports them. The server spawns the
// authoritative ones, one for each report, and deducts the ammo; its own copy of the weapon is only animated.
class ShooterBase : public ShooterComponent
{
public:
	engine::Event<> OnShootingStopped; // after a burst

	ShooterBase();
	~ShooterBase() override;

	void BeginFire(FireMode inMode) override;
	void StopFire(FireMode inMode) override;
	bool IsHoldingFire() const override { return m_IsHoldingFire; }
	void SetIsHoldingFire(bool inValue) override { m_IsHoldingFire = inValue; }
	bool HasStamina() const override { return true; }
	bool HasPower() const override { return true; }

	float GetImprecision() const; // in degrees

	// --- Volleys: inCount bullets for one round ---
	void CreateBulletsFromPlayerCamera(bool inUseAutoAim, int inCount);
	void CreateBulletsFromPositionAndDirection(const engine::Vector3& inPosition, const engine::Vector3& inDirection,
	                                           bool inUseAutoAim, int inCount);
	void CreateBulletsFromPositionAndRotation(const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
	                                          bool inUseAutoAim, int inCount);

	// Fires a bullet without any spread. Returns nullptr without a pool.
	Bullet* CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation);
	// Fires the authoritative bullet for a shot that the player's client has reported.
	void CreateBulletOnServer(const engine::Vector3& inPosition, const engine::Quaternion& inRotation);

	engine::AudioSource* MainAudioSource() const { return m_MainAudioSource.Get(); }
	const std::shared_ptr<::WeaponItem>& WeaponItem() const { return m_WeaponItem; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	void TakeStamina(float inCost);
	void TakePower(float inCost);

protected:
	// --- Bullet properties of each kind of weapon ---
	virtual float ComputeSpeed() const = 0;
	virtual float ComputeMaximumDistance() const = 0;
	virtual float ComputeDamageMultiplier() const = 0;
	virtual float ComputeForce() const = 0;
	virtual float ComputeSecondaryDamage() const = 0;
	virtual float ComputeSecondaryForce() const = 0;
	virtual bool IsValidShooter() const { return true; }
	virtual int GetStartingPoolSize() const = 0;

	// Applies the recoil of one shot.
	virtual void ApplyForcesToCameraAndWeapon();
	virtual void SetupBulletValues();
	virtual void CreatePool();
	virtual engine::SceneObject* CreateBulletForPool(bool inHasNetEntity);
	// Deviates at random by the spread inImprecision.
	virtual Bullet* CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
	                             float inImprecision);

	void TakeAmmo();
	void PlayShellDropSound();
	void PlayDryShotSound();
	void FireOnShootingStoppedEvent() { OnShootingStopped(); }

	HumanBrain* OwnerHumanBrain() const { return m_OwnerHumanBrain.Get(); }
	engine::SceneObject* OwnerShootTransform() const { return m_OwnerShootTransform.Get(); }

	int m_AmmoPerShot = 1;
	std::shared_ptr<engine::AudioClip> m_ShootSound;
	std::shared_ptr<engine::AudioClip> m_DryShotSound;
	engine::Ref<engine::AudioSource> m_MainAudioSource;
	engine::Ref<::MuzzleFlash> m_MuzzleFlash;
	engine::Ref<::SimpleObjectEmitter> m_ShellEmitter;
	std::shared_ptr<SceneObjectPool<Bullet>> m_BulletPool;
	std::shared_ptr<::WeaponItem> m_WeaponItem;

	bool m_IsFiring = false;
	int m_ShotsFired = 0; // bullets, since the fire began

	BulletProperties m_Projectile; // properties of every bullet

private:
	void SetupWeaponItem();
	void ApplyHeadshotPassive();
	void SetupSprings();
	void UpdateRelativeAmmo();

	engine::Task UpdateImprecision(int inId);
	float CrouchFactor() const;
	float AimFactor() const;
	void IncreaseActualImprecision();
	engine::Quaternion GetBulletDirection(bool inUseAutoAim, const engine::Vector3& inPosition,
	                                      const engine::Quaternion& inRotation) const;
	void CreateBullets(const engine::Vector3& inPosition, const engine::Quaternion& inRotation, float inImprecision,
	                   int inCount);

	Imprecision m_Imprecision;
	CameraSpringDefinition m_CameraSpringDefinition;
	WeaponSpringDefinition m_WeaponSpringDefinition;
	std::vector<std::shared_ptr<engine::AudioClip>> m_ShellDropSounds;
	engine::Template m_Bullet;
	engine::Ref<ShooterSpring> m_ShooterSpring;

	engine::Ref<engine::AudioSource> m_ShellAudioSource;
	engine::Ref<engine::SceneObject> m_OwnerShootTransform; // the camera
	engine::Ref<HumanBrain> m_OwnerHumanBrain;
	engine::Ref<WeaponAnimatorBase> m_WeaponAnimatorInternal;
	engine::Ref<::CameraAnimator> m_CameraAnimator;

	bool m_IsHoldingFire = false;
	float m_ActualProjectileImprecision = 0.0f; // from the latest shots
	float m_ActualMovementImprecision = 0.0f;
	float m_CrouchControlAimMultiplier = 1.0f;
	int m_ImprecisionTaskID = 0;
	int m_Pellets = 0; // on the server: pellets received of this volley
};

// A shooter with access to its weapon's animator by its actual class.
template <class T>
class ShooterBaseTemplate : public ShooterBase
{
public:
	void HandleCreated() override
	{
		m_WeaponAnimator = GetComponent<T>();
		ShooterBase::HandleCreated();
	}

protected:
	engine::Ref<T> m_WeaponAnimator;
};
