#pragma once

#include "engine/core/Component.h"

class AIController;
class BasicBrain;
class ObjectStatus;

// Melee attacks of a computer-controlled character. The damage grows with its level.
class AttackActionsBase final : public engine::Component
{
public:
	// Returns the object that was hit, or nullptr. The height is counted from the root.
	engine::SceneObject* TryRegularHitDamageMultiplier(BasicBrain& inBrain, engine::SceneObject& inRoot,
	                                                   float inDamageMultiplier, bool inApplyForce,
	                                                   float inHeightOffset) const;
	static engine::SceneObject* TryRegularHitDamage(BasicBrain& inBrain, engine::SceneObject& inRoot, float inDamage,
	                                                float inForce, float inHeightOffset);

	void HandleStarted() override;
	void HandleEnabled() override;

private:
	void HandleLevelChanged(BasicBrain&, int inLevel);
	BasicBrain* GetBrain() const;

	float m_BaseDamage = 0.0f;
};

// Kills a character that has fallen through the level.
class FallThroughDetector final : public engine::Component
{
public:
	void KillSelf();
	// Unused. These bring the character back instead of killing it: to a player, or to a spawn point of team 1.
	void TeleportOnPlayer();
	void TeleportToRecover();

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override { ++m_TaskID; }

private:
	engine::Task Watch(int inTaskID);
	bool HasFallen() const;
	void HandleRevival();

	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Ref<engine::SceneObject> m_Hips; // may be null
	int m_TaskID = 0;
	float m_OriginalY = 0.0f;
};

// Marker for level designers. Disables itself in the game.
class AIScanBlocker final : public engine::Component
{
public:
	void HandleStarted() override
	{
		Holder().SetActive(false);
		SetEnabled(false);
	}
};
