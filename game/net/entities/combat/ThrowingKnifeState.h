#pragma once

#include "engine/animation/BodyBone.h"
#include "game/net/entities/combat/ProjectileStateBase.h"

class ObjectStatus;
class Player_ThrowingKnifeDynamicHitEvent;
class Player_ThrowingKnifeStaticHitEvent;
class ThrowingKnifeBullet;
struct KnifeHitInfo;

// A thrown knife. The thrower's client owns it and reports its hits; the server checks whether they are plausible.
class ThrowingKnifeState final : public ProjectileStateBase
{
public:
	static constexpr float MaxDistanceDiff = 3.0f;

	void HandleStaticHitEvent(Player_ThrowingKnifeStaticHitEvent& inEvent);
	void HandleDynamicHitEvent(Player_ThrowingKnifeDynamicHitEvent& inEvent);

	void Attached() override;
	void Detached() override;

protected:
	void RegisterEvents() override;
	engine::TokenHandle GetProjectileStateToken() const override;
	void OnPositionChanged_NonOwner() override;
	void SetPosition() override;

private:
	ThrowingKnifeBullet& Knife() const;
	void HandleKnifeHit(const KnifeHitInfo& inHit);
	void CheckStart(const GrenadeProjectileStateToken& inToken);
	bool IsPlausibleThrow(const GrenadeProjectileStateToken& inToken) const;
	bool ConsumeKnife() const;
	void SetKnifeProperties();
	void Stick(const engine::Vector3& inPosition, int inMaterial);
	void ServerCheckHit(ObjectStatus& outStatus, const Player_ThrowingKnifeDynamicHitEvent& inEvent);
	void ServerDealDamage(ObjectStatus& outStatus);
	bool WasAtPosition(const ObjectStatus& inTarget, const engine::Vector3& inPlace) const;
	bool WasHeadAt(const ObjectStatus& inTarget, const engine::Vector3& inPlace) const;
	int OldestSeenFrame() const;
	bool IsCurveClear(const engine::Vector3& inEnd, float inDistance) const;
	bool PassesPosition(const engine::Vector3& inPlace) const;
	engine::Task WaitUntilStartIsVisible();

	engine::Ref<engine::SceneObject> m_OwnerRootTransform; // the thrower's body
	engine::Vector3 m_StartPosition;
	engine::Vector3 m_StartVelocity;
	double m_ThrownAt = 0.0; // server time when the throw arrived
	bool m_IsValidStartPosition = false;
	bool m_IsOriginVisible = false; // whether the thrower can see the start position
	bool m_MessageSent = false;
	bool m_HasDealtDamage = false;
	engine::Vector3 m_HitPosition; // as reported by the thrower
	engine::BodyBone m_HitBone{};
	engine::Ref<ObjectStatus> m_EarlyHit; // counts once the start position is visible
};
