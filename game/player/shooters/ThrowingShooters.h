#pragma once

#include "game/defs/characters/ReactionDefs.h"
#include "game/player/shooters/FirearmShooters.h"

// What leaves the hand in the middle of a throw. The throw is an animation of its own and begins when the weapon is
// drawn; its clip says when the hand opens.
class ThrowableShooter : public OneShotShooter
{
public:
	using Progress = ReactionDefs::AnimatorStateProgress;

	void BeginFire(FireMode) override { m_ShotsFired = 0; }

	static void Describe(engine::TypeDescription& outType) { OneShotShooter::Describe(outType); }
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	float ComputeSpeed() const override { return 0.0f; }
	float ComputeMaximumDistance() const override { return 0.0f; }
	float ComputeDamageMultiplier() const override { return 0.0f; }

	engine::SceneObject* CreateBulletForPool(bool inHasNetEntity) override;

	// The hand opens.
	virtual void Release() = 0;
	// The model in the hand.
	virtual engine::SceneObject* InHand() const = 0;

	// By the item's level and its own name.
	float DamageOfItem() const;
	// Out of the hand, from where the player sees it; never inside a wall.
	engine::Vector3 StartPoint() const;
	engine::Quaternion HandRotation() const;
	// One less, and the next one into the hand.
	void TakeOne();
	engine::SceneObject* SceneCamera() const;
	// All but where it starts.
	void Prepare(Bullet& outProjectile) const;

private:
	void HandleThrowState(Progress inProgress);
};

// Throws grenades. Only the server's exists; the others see it through its entity.
class GrenadeShooter final : public ThrowableShooter
{
public:
	// For the clip of the throw: once for each.
	void DoSpeech();
	// Of a grenade that somebody throws who looks there; the dead let it fall.
	static engine::Vector3 VelocityOfThrow(const engine::Vector3& inLook, bool inIsAlive);

	static void Describe(engine::TypeDescription& outType);

protected:
	float ComputeSecondaryDamage() const override { return DamageOfItem(); }
	int GetStartingPoolSize() const override { return 2; }
	void CreatePool() override;
	void Release() override;
	engine::SceneObject* InHand() const override { return m_GrenadeTransform.Get(); }

private:
	void Launch();

	engine::Ref<engine::SceneObject> m_GrenadeTransform;
	bool m_HasSpoken = false; // of this throw
};

// Throws knives. They belong to the client that throws them.
class ThrowingKnifeShooter final : public ThrowableShooter
{
public:
	void DoSpeech();

	static void Describe(engine::TypeDescription& outType);

protected:
	float ComputeSpeed() const override { return 60.0f; }
	float ComputeMaximumDistance() const override { return 100.0f; }
	float ComputeSecondaryDamage() const override { return DamageOfItem(); }
	int GetStartingPoolSize() const override { return 4; }
	void CreatePool() override;
	void Release() override;
	engine::SceneObject* InHand() const override { return m_ThrowingKnifeTransform.Get(); }

private:
	void Launch();

	engine::Ref<engine::SceneObject> m_ThrowingKnifeTransform;
};

// Fixes mines to what is in front of the player.
class TripMineShooter final : public ThrowableShooter
{
public:
	// Whether there is something to fix it to.
	bool CanBeWeaponUsed() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	float ComputeSecondaryDamage() const override;
	int GetStartingPoolSize() const override { return 2; }
	void Release() override;
	engine::SceneObject* InHand() const override { return m_TripMineTransform.Get(); }

private:
	bool FindSurface();
	engine::Quaternion MineRotation(const engine::Vector3& inNormal) const;

	engine::Ref<engine::SceneObject> m_TripMineTransform;
	// The last good place, and the way that its surface looks; zero for none.
	engine::Vector3 m_LastPosition;
	engine::Vector3 m_LastDirection;
};
