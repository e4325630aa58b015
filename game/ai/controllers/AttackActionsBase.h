#pragma once

#include "engine/core/Component.h"

class AIController;
class BasicBrain;
class ObjectStatus;

// Strikes at what stands right before a computer-controlled body, as hard as its level allows.
class AttackActionsBase final : public engine::Component
{
public:
	// What was hit, or none. The height is counted from the root.
	engine::SceneObject* TryRegularHitDamageMultiplier(BasicBrain& inBrain, engine::SceneObject& inRoot,
	                                                   float inDamageMultiplier, bool inApplyForce,
	                                                   float inHeightOffset) const;
	static engine::SceneObject* TryRegularHitDamage(BasicBrain& inBrain, engine::SceneObject& inRoot, float inDamage,
	                                                float inForce, float inHeightOffset);

	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void HandleLevelChanged(BasicBrain&, int inLevel);
	BasicBrain* GetBrain() const;

	float m_BaseDamage = 0.0f;
};

// Kills a body that has fallen through the level.
class FallThroughDetector final : public engine::Component
{
public:
	void KillSelf();
	// For levels that would rather have it back: to the player at this machine, or to where his team comes in.
	void TeleportOnPlayer();
	void TeleportToRecover();

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	engine::Task Watch(int inTaskID);
	bool HasFallen() const;
	void HandleRevival();

	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Ref<engine::SceneObject> m_Hips; // may be missing
	int m_TaskID = 0;
	float m_OriginalY = 0.0f;
};

// Marks a place in a level for its makers, and is gone when it is played.
class AIScanBlocker final : public engine::Component
{
public:
	void HandleStarted() override
	{
		Holder().SetActive(false);
		SetEnabled(false);
	}
};
