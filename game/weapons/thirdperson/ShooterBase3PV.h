#pragma once

#include "engine/core/Subscriptions.h"
#include "engine/core/Template.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/weapons/thirdperson/ShooterComponent3PV.h"

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

class Bullet;
class MuzzleFlash;
class WeaponItemDescription;
template <class T>
class SceneObjectPool;

// Base of all third-person guns. The process with authority fires the bullets that hit, and sends them to the other
// peers. These only play muzzle flashes and sounds at the fire rate, and create each bullet with `CreateBullet` when
// its event arrives.
class ShooterBase3PV : public ShooterComponent3PV
{
public:
	static constexpr float AI_IMPRECISION_MULTIPLIER = 5.5f;
	static constexpr float AI_REDUCED_IMPRECISION_MULTIPLIER = 3.5f; // with shotguns

	// Raised at the end of a burst.
	engine::Event<> OnShootingStopped;

	WeaponDefs::WeaponID WeaponID() const { return m_WeaponID; }
	engine::AudioSource* MainAudioSource() const { return m_MainAudioSource.Get(); }
	// Whether its owner is an enemy of the local player.
	bool IsEnemy() const { return m_IsEnemy; }
	int WeaponLevel() const { return m_WeaponLevel; }
	// Replaces the level of the owner's item.
	void SetWeaponLevel(int inLevel);

	void BeginFire(engine::SceneObject& inTarget, FireMode inMode) override;
	void BeginFire(const Position& inTarget, FireMode inMode) override;
	void StopFire(FireMode inMode) override;
	Position* Target() override { return m_Target ? &*m_Target : nullptr; }
	void SetTarget(const std::optional<Position>& inTarget) override { m_Target = inTarget; }
	bool CanShoot() const override { return m_CanShoot; }
	bool CanReload() const override { return m_CanReload; }
	bool IsReloading() const override { return m_IsReloading; }
	bool IsMagazineLow() const override { return 2 * m_CurrentAmmoCount < m_AmmoCount; }
	void SetupShooter(BasicBrain& inBrain, engine::CharacterController* inBody) override;

	// Creates a bullet without spread, as for the server's bullet events. Returns nullptr without a pool.
	Bullet* CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation);
	virtual Bullet* CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
	                             float inImprecision);
	// In degrees. Increases with the owner's speed.
	float GetImprecision() const;
	// Lasts as long as the owner reloads, apart from the pitch: 11 % longer for enemies, 9 % shorter for friends.
	void PlayReloadSound();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	void SetPreferredWeaponDamageMultiplier();

protected:
	virtual float GetBulletRange() const { return 100.0f; }
	virtual int GetStartingPoolSize() const = 0;
	virtual void CreatePool();
	// Sets volume and pitch, which are different for friends and enemies.
	virtual void SetUpSounds();

	// Create a bullet in two steps, for subclasses that listen to its events. `PrepareBullet` returns nullptr without a
	// pool.
	Bullet* PrepareBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation);
	void LaunchBullet(Bullet& outBullet);

	void SetCanShoot(bool inValue);
	void SetCanReload(bool inValue);
	void SetIsReloading(bool inValue);
	void FillMagazine() { m_CurrentAmmoCount = m_AmmoCount; }
	// Returns the seconds between two shots according to the catalogue.
	float CatalogueInterval() const;
	void PlayOnce(const std::shared_ptr<engine::AudioClip>& inClip, float inPitch = 1.0f);

	// On the server, the position history is kept when the target changes, so that a bot's aim can lag behind.
	void TakeTarget(const Position& inTarget);
	// Fires one shot from every muzzle, with `inBulletCount` bullets each.
	void FireAllMuzzles(int inBulletCount);
	engine::Task CreateBullets(engine::Vector3 inPosition, engine::Quaternion inRotation, float inImprecision,
	                           int inCount);
	// Returns the direction from the muzzle to the target.
	engine::Quaternion GetRotation(const engine::SceneObject& inMuzzle) const;
	void CreateMuzzleFlash();
	void ReportShot();
	// Returns the time of the next shot of a gun that keeps firing. Counts from when the last shot was due, not from
	// its frame: otherwise each pause would be rounded up to whole frames.
	static double NextDue(double inLastDue, double inPause);

	// Louder and lower for enemies.
	float GetVolume() const;
	float GetPitch() const;

	WeaponDefs::WeaponID m_WeaponID{};
	bool m_UsesCatalogue = false; // for magazine size and fire rate, in place of the template's
	engine::Template m_Bullet;    // without one, the gun fires nothing
	std::shared_ptr<engine::AudioClip> m_ShootSound;
	std::shared_ptr<engine::AudioClip> m_ReloadSound;
	float m_Imprecision = 0.0f; // degrees; only used by the chainsaw
	float m_BulletSpeed = 100.0f;
	engine::Ref<engine::AudioSource> m_MainAudioSource;

	engine::Ref<BasicBrain> m_OwnerBrain;
	std::shared_ptr<SceneObjectPool<Bullet>> m_BulletPool;
	std::vector<engine::Ref<engine::SceneObject>> m_ShootFromTransform; // the muzzles
	int m_Pellets = 1;
	float m_DamageMax = 1.0f;
	float m_DamageMin = 0.0f;
	float m_FalloffMin = 10.0f;
	float m_FalloffMax = 60.0f;
	float m_BulletRange = 100.0f;
	bool m_ComputeDamage = true; // from level and catalogue

private:
	void ProcessCaseWhenOwnerIsAI(const BasicBrain& inBrain);
	void SetMyEnemy();
	void RegisterForLevelChange();
	void OwnerBrainOnLevelChanged(BasicBrain&, int);
	void ComputeLevel();
	void ComputeDamage();
	engine::Task StopReloadSoundOnDeath(float inSeconds);

	std::vector<engine::Ref<MuzzleFlash>> m_MuzzleFlash; // if empty, all in the children
	int m_AmmoCount = 30;                                // magazine size

	std::optional<Position> m_Target;
	std::shared_ptr<const WeaponItemDescription> m_Description;
	engine::Ref<engine::CharacterController> m_CharacterController;
	float m_ImprecisionMultiplier = 1.0f;
	float m_CriticalDamageMultiplier = 1.0f;
	float m_PreferredWeaponDamageMultiplier = 1.0f;
	int m_CurrentAmmoCount = 0;
	int m_WeaponLevel = 0;
	bool m_SetUpLevel = true; // take the level of the owner's item
	bool m_IsEnemy = false;
	bool m_CanShoot = true;
	bool m_CanReload = false;
	bool m_IsReloading = false;
	engine::Subscriptions m_LevelSubscription;
};
