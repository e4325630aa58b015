#pragma once

#include "engine/core/Subscriptions.h"
#include "engine/maths/Shapes.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/abilities/runtime/DeployedObjects.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/characters/PlayerAnimationDefs.h"
#include "game/defs/characters/ReactionDefs.h"

#include "engine/core/Template.h"

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

namespace MultiplayerDefs
{
enum class Side : int;
enum class Team : int;
} // namespace MultiplayerDefs

class DistanceInfo;
class PlayerStatus;
class ProjectileBase;
class WeaponAnimatorBase;
class WeaponController;
class WeaponSelector;
struct HitInfo;

// An ability with a button and a cooldown, paid with the character's power.
class AbilityUsableWithRecast : public AbilityBase
{
public:
	float PowerCost() const { return m_PowerCost; }
	float GetPowerCost() const override { return m_PowerCost; }
	float GetStaminaCost() const override { return 0.0f; }
	void SetupAbility(::AbilityType inType) override;
	bool CanBeAbilityUsed() const override;

protected:
	float GetRecastTime() const override { return m_RechargeTime; }
	bool IsActiveAbility() const override { return true; }
	void TakeResources() override;

private:
	float m_PowerCost = 1.0f;
};

// An ability that begins with a gesture of the free hand, with sounds, light and particles. A short preparation comes
// before the main part.
class AbilityUsableWithHandAnimation : public AbilityUsableWithRecast
{
public:
	using Gesture = PlayerAnimationDefs::FPVHandAnimation;

	bool CanBeAbilityUsed() const override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	static float GetStartDuration(Gesture inGesture, float inOffset);
	// Whether the character is in front of the player. Further to the side, it must also be near.
	static bool IsBrainValid(const engine::Vector3& inPosition, const engine::Vector3& inForward, DistanceInfo& inInfo);

protected:
	engine::Task StartAbilityTask(int inTaskID) override;
	virtual engine::Task GetPrepareAbilityTask(engine::Ref<engine::SceneObject> inHand, float inTimeToStart,
	                                           int inTaskID);
	// The player's death ends it.
	virtual engine::Task GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int inTaskID) = 0;
	// Undoes what a use has changed. Called after each use, whether it is complete or not.
	virtual void EndUse() {}
	// Returns the hand that shows the effects, or nullptr.
	virtual engine::SceneObject* FindHand() const;

	engine::Task ShowHandParticles(engine::Ref<engine::SceneObject> inHand, float inTime, int inTaskID);

	PlayerStatus* OwnStatus() const;
	::WeaponSelector* Selector() const { return m_WeaponSelector.Get(); }

private:
	void HandleDeath(float, DestructionDefs::DamageType, const HitInfo*) { m_MainTask.Stop(); }
	void PlayGesture();
	engine::Task EndGesture(engine::Ref<WeaponAnimatorBase> inAnimator);
	void PlaySound(const std::shared_ptr<engine::AudioClip>& inClip);
	engine::Task ShowLight(engine::Ref<engine::SceneObject> inHand, float inTime, int inTaskID);
	engine::SceneObject* PutIntoHand(const engine::Ref<engine::SceneObject>& inParticle, engine::SceneObject& inHand,
	                                 float inDepth) const;
	engine::Task HideAfter(engine::Ref<engine::SceneObject> inParticle, float inSeconds);

	void RegisterSelector();
	void HandleWeaponSelected(WeaponController* inController);
	void FollowAnimator(WeaponAnimatorBase* inAnimator);
	void HandleGestureProgress(ReactionDefs::AnimatorStateProgress inProgress);

	std::shared_ptr<engine::AudioClip> m_AbilityStart;
	std::shared_ptr<engine::AudioClip> m_AbilityExecute;
	float m_AbilityStartDurationOffset = 0.0f;          // unused
	engine::Template m_HandParticle1;                   // while preparing
	engine::Template m_HandParticle2;                   // when it takes effect
	engine::Color m_LightColor{1.0f, 0.0f, 0.0f, 1.0f}; // without alpha there is no light
	Gesture m_HandAnimation = Gesture::LeftHandCloseThenOpen;

	engine::Ref<engine::SceneObject> m_Particle1;
	engine::Ref<engine::SceneObject> m_Particle2;
	std::vector<engine::Ref<engine::SceneObject>> m_LeftHands;
	std::vector<engine::Ref<engine::SceneObject>> m_RightHands;
	engine::Ref<::WeaponSelector> m_WeaponSelector;
	engine::Ref<WeaponAnimatorBase> m_CurrentWeaponAnimator;
	engine::Ref<engine::AudioSource> m_AudioSource;
	engine::Subscriptions m_SelectorSubscription;
	engine::TaskHandle m_MainTask;
	bool m_IsAnimationRunning = false;
};

// An ability that throws or places an object. Only the server creates it; clients just play the gesture.
class AbilityProjectile : public AbilityUsableWithHandAnimation
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleDestroyed() override;

	// --- Not called yet ---
	// Activates a prepared object and attaches it to the network, for that team and side.
	static void ActivateProjectile(engine::SceneObject& outProjectile, MultiplayerDefs::Team inTeam,
	                               MultiplayerDefs::Side inSide);

protected:
	BasicBrain* GetTarget() const override { return nullptr; }
	float GetDuration() const override { return 0.0f; }
	float GetForceMultiplier() const override { return 0.0f; }
	engine::Task GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int inTaskID) override;

	virtual void SetupProjectile(ProjectileBase& outProjectile);
	virtual void SetupProjectilePositionAndRotation(engine::SceneObject& outProjectile,
	                                                const engine::SceneObject* inHand);
	void DoSpecialEffect(const engine::SceneObject* inHand);
	// Returns the hand's position in the scene, corrected for the field of view of the hands. Without a hand, returns
	// the camera's position.
	engine::Vector3 LaunchPosition(const engine::SceneObject* inHand) const;
	void ReportNoise() const;

	float m_Lifetime = 0.0f; // of the deployed object; 0: the template's own

private:
	engine::Template m_Projectile;
	DeployedObjects m_Deployed;
};

// Deploys an object that heals its side.
class AbilityHeal final : public AbilityProjectile
{
};
