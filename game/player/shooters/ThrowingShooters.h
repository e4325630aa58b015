#pragma once

#include "game/defs/characters/ReactionDefs.h"
#include "game/player/shooters/FirearmShooters.h"

// Base of the throwables, which leave the hand in the middle of a throw. The throw is an animation of its own that
// begins when the weapon is drawn; its clip decides when the hand opens.
class ThrowableShooter : public OneShotShooter
{
public:
	using Progress = ReactionDefs::AnimatorStateProgress;

	void BeginFire(FireMode) override { m_ShotsFired = 0; }
	bool IsInHand() const;

	static void Describe(engine::TypeDescription& outType) { OneShotShooter::Describe(outType); }
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	float ComputeSpeed() const override { return 0.0f; }
	float ComputeMaximumDistance() const override { return 0.0f; }
	float ComputeDamageMultiplier() const override { return 0.0f; }

	engine::SceneObject* CreateBulletForPool(bool inHasNetEntity) override;

	// Called when the hand opens.
	virtual void Release() = 0;
	// The model in the hand.
	virtual engine::SceneObject* InHand() const = 0;

	// Depends on the item's level and rarity.
	float DamageOfItem() const;
	// The position of the hand as the player sees it, but never inside a wall.
	engine::Vector3 StartPoint() const;
	engine::Quaternion HandRotation() const;
	// Hides the model in the hand, uses up one item, and loads the next one from the reserve.
	void ConsumeOne();
	engine::SceneObject* SceneCamera() const;
	// Sets the owner, the weapon and its level.
	void Prepare(Bullet& outProjectile) const;

private:
	void HandleThrowState(Progress inProgress);
};

// Throws grenades. Only the server simulates them; clients display them through their network entities.
class GrenadeShooter final : public ThrowableShooter
{
public:
	// Called by the clip of the throw, once for each: plays the character's voice line.
	void DoSpeech();
	// The initial velocity of a grenade that is thrown in the direction inLook. Dead characters drop it.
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
	bool m_HasSpoken = false; // in this throw
};

// Throws knives. The client that throws a knife owns it.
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
