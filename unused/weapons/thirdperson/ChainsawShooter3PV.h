/*
 * Declares a shooter that replaces single shots with a cutting loop made of tasks. BeginFire
 * starts the loop and StopFire ends it by changing m_TaskID, which the tasks compare with the
 * number they were given. The class also follows its owner's status, so that the motor falls
 * silent after the owner's death.
 */
#pragma once

#include "game/core/scene/TimedObject.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/fx/impacts/ImpactMaterial.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"
#include "unused/core/maths/Axis.h"

class ObjectStatus;
struct HitInfo;

// Third-person chainsaw. Cuts with bullets of very short range, and has separate sounds for idling, cutting and
// hitting.
class ChainsawShooter3PV final : public ShooterBase3PV
{
public:
	using ShooterBase3PV::BeginFire;
	// Cuts in the direction of the blade and ignores the target.
	void BeginFire(const Position& inTarget, FireMode inMode) override;
	void StopFire(FireMode inMode) override;
	void SetupShooter(BasicBrain& inBrain, engine::CharacterController* inBody) override;
	using ShooterBase3PV::CreateBullet;
	// Adds a hit listener to the bullet before launching it. Returns null if no bullet could be
	// prepared.
	Bullet* CreateBullet(const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
	                     float inImprecision) override;
	// The chainsaw isn't reloaded, so these three calls are accepted and ignored.
	void BeginReload() override {}
	void BulletLoaded() override {}
	void StopReload() override {}

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	float GetBulletRange() const override { return 1.5f; }
	int GetStartingPoolSize() const override { return 5; }

private:
	using Source = engine::Ref<engine::AudioSource>;

	engine::Task StartSound(int inTaskID);
	engine::Task FireWhileHeld(int inTaskID);
	void Fire();

	void HandleBulletHit(Bullet& inBullet, const DestructionDefs::RaycastHit* inHit, bool inIsHandled);
	engine::Task WatchHits(int inTaskID);

	void RegisterDestructionEvent();
	void UnregisterDestructionEvent();
	void StatusOnDestruction(float, DestructionDefs::DamageType, const HitInfo*);
	engine::Task StopAfterDeath();

	std::shared_ptr<engine::AudioClip> m_IdleLoopSound;
	std::shared_ptr<engine::AudioClip> m_StartingSound;
	std::shared_ptr<engine::AudioClip> m_StoppingSound;
	std::shared_ptr<engine::AudioClip> m_DefaultMaterialSound;
	std::shared_ptr<engine::AudioClip> m_FleshMaterialSound;
	float m_BaseFireRate = 1.0f; // seconds between cuts
	Math::Axis m_ChainsawAxis = Math::Axis::Z_Positive;

	Source m_AudioSourceIdleLoop;
	Source m_AudioSourceShootingLoop;
	Source m_AudioSourceHitLoop;
	// Number of the current activity. Change it to end the running loops.
	int m_TaskID = 0;
	double m_NextFireTimeStamp = 0.0; // game time
	// Empty while there is no subscription to a destruction event.
	engine::Ref<ObjectStatus> m_WatchedStatus;
	SoundParticleTable::Material m_LastHitMaterial = SoundParticleTable::Material::Default;
	// Starts far enough back that nothing counts as a recent hit at game time 0: -1.0 is below 0 -
	// 0.3.
	double m_LastHitTimeStamp = -1.0;
	// Restarted by Fire and checked at the next press, so it outlasts the release of the trigger.
	TimeManipulation::TimedObjectNotCompensate m_NextAlloweFireTime;
};
