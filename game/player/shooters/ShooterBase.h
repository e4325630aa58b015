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

// Makes a first-person weapon do what it is for. The animation says when: its shoot state begins and ends the fire.
class ShooterComponent : public engine::Component
{
public:
	enum class FireMode
	{
		Standart = 0,
		Alternative1 = 1,
		Alternative2 = 2
	};

	// Degrees by which a shot may miss, as it is now.
	float ActualImprecision() const { return m_ActualImprecision; }
	::PlayerData* PlayerData() const;
	::PlayerGameData* PlayerGameData() const;

	virtual void BeginFire(FireMode inMode) = 0;
	virtual void BeginFireDry() = 0; // without a round
	virtual void StopFire(FireMode inMode) = 0;
	virtual void StopFireAll() { StopFire(FireMode::Standart); }

	virtual bool IsAiming() const = 0;
	virtual void SetIsAiming(bool inValue) = 0;
	virtual bool IsCrouching() const = 0;
	virtual void SetIsCrouching(bool inValue) = 0;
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

// How the spread of a weapon grows and shrinks again, in steps of its own spread.
struct Imprecision
{
	float m_BaseAngleDegrees = 3.0f; // for editors: nobody reads it
	float m_IncreasePerShot = 0.7f;
	float m_DecreasePerSecond = 3.0f;
	float m_IncreaseMax = 3.0f;
	float m_MoveImprecisionMultiplier = 1.0f;
	float m_AimMultiplier = 0.7f;
	float m_CrouchMultiplier = 0.8f;

	static void Describe(engine::RecordDescription<Imprecision>& outRecord);
};

// What a shot does to the view: a swing that dies down, and a turn that stays.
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

// What a shot does to the weapon in the hands.
struct WeaponSpringDefinition
{
	float m_Stiffness = 0.8f;
	float m_Damping = 0.9f;
	engine::Vector3 m_Velocity{0.0f, 0.0f, -0.7f};
	float m_CameraShootHandling = 1.0f;
	float m_WeaponShootHandling = 1.0f; // nobody reads it
	float m_SteadyAim = 0.8f;

	static void Describe(engine::RecordDescription<WeaponSpringDefinition>& outRecord);
};

// Takes the recoil of a weapon, and the hands with it.
class ShooterSpring final : public engine::Component
{
public:
	void SetupSpring(float inStiffness, float inDamping);
	void AddVelocity(const engine::Vector3& inVelocity) { m_KickWeaponSpring->AddVelocity(inVelocity); }

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandlePhysicsStep() override;

private:
	std::unique_ptr<Springs::StiffnessAndDumping::AdvancedTransformSpring> m_KickWeaponSpring;
	engine::Ref<engine::SceneObject> m_HandsTransform;
};

// Fires bullets. The player's own client makes them at once and tells everybody else; the server makes those that
// count, one for each that it is told of, and takes the rounds for them. Its own copy of the weapon only goes through
// the motions.
class ShooterBase : public ShooterComponent
{
public:
	engine::Event<> OnShootingStopped; // after a burst

	ShooterBase();
	~ShooterBase() override;

	void BeginFire(FireMode inMode) override;
	void StopFire(FireMode inMode) override;
	bool IsAiming() const override { return m_IsAiming; }
	void SetIsAiming(bool inValue) override { m_IsAiming = inValue; }
	bool IsCrouching() const override { return m_IsCrouching; }
	void SetIsCrouching(bool inValue) override { m_IsCrouching = inValue; }
	bool IsHoldingFire() const override { return m_IsHoldingFire; }
	void SetIsHoldingFire(bool inValue) override { m_IsHoldingFire = inValue; }
	bool HasStamina() const override { return true; }
	bool HasPower() const override { return true; }

	float GetImprecision() const; // degrees

	// --- Volleys: so many bullets for one round ---
	void CreateBulletsFromPlayerCamera(bool inUseAutoAim, int inCount);
	void CreateBulletsFromPositionAndDirection(const engine::Vector3& inPosition, const engine::Vector3& inDirection,
	                                           bool inUseAutoAim, int inCount);
	void CreateBulletsFromPositionAndRotation(const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
	                                          bool inUseAutoAim, int inCount);

	// Flies exactly there. None without a pool.
	Bullet* CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation);
	// The authoritative one for a shot that the player's client has fired.
	void CreateBulletOnServer(const engine::Vector3& inPosition, const engine::Quaternion& inRotation);

	void TakeStamina(float inCost);
	void TakePower(float inCost);

	engine::AudioSource* MainAudioSource() const { return m_MainAudioSource.Get(); }
	const std::shared_ptr<::WeaponItem>& WeaponItem() const { return m_WeaponItem; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

protected:
	// --- What each kind of weapon gives its bullets ---
	virtual float ComputeSpeed() const = 0;
	virtual float ComputeMaximumDistance() const = 0;
	virtual float ComputeDamageMultiplier() const = 0;
	virtual float ComputeForce() const = 0;
	virtual float ComputeSecondaryDamage() const = 0;
	virtual float ComputeSecondaryForce() const = 0;
	virtual bool IsValidShooter() const { return true; }
	virtual int GetStartingPoolSize() const = 0;

	// The recoil of one shot.
	virtual void ApplyForcesToCameraAndWeapon();
	virtual void SetupBulletValues();
	virtual void CreatePool();
	virtual engine::SceneObject* CreateBulletForPool(bool inHasNetEntity);
	// With its share of the spread.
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

	BulletProperties m_Projectile; // what every bullet is given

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

	bool m_IsAiming = false;
	bool m_IsCrouching = false;
	bool m_IsHoldingFire = false;
	float m_ActualProjectileImprecision = 0.0f; // by the shots
	float m_ActualMovementImprecision = 0.0f;
	float m_CrouchControlAimMultiplier = 1.0f;
	int m_ImprecisionTaskID = 0;
	int m_Pellets = 0; // on the server: those that have come of the present volley
};

// A shooter that knows its weapon's animator by its kind.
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
