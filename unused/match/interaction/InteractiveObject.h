#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"
#include "game/input/actions/InputDefs.h"
#include "game/presentation/sectors/SectorComponent.h"

#include <memory>
#include <string>

namespace engine
{
class AudioClip;
}

// A pickup: used when the local player walks up to it, then disabled.
class InteractiveObject : public SectorComponent
{
public:
	// Returns whether it is used up.
	virtual bool OnUse();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	// Position of the player relative to the object.
	struct Reach
	{
		bool IsInRange = false;
		float SquaredDistance = 0.0f;

		// Seconds until the next distance check: the farther the player, the longer. 0 means the next frame.
		float NextCheck() const;
	};

	// Watches the player until another task replaces this one.
	virtual engine::Task GetHandlingRoutine(int inTaskId);
	void StartHandling();
	Reach Measure(const engine::Vector3& inPosition) const;
	engine::SceneObject* Player() const { return m_PlayerTransform.Get(); }
	bool IsCurrent(int inTaskId) const { return inTaskId == m_TaskID && m_PlayerTransform; }
	void PlaySound(const std::shared_ptr<engine::AudioClip>& inClip) const;

	std::shared_ptr<engine::AudioClip> m_UseSound;

private:
	engine::Task FollowPlayers();

	float m_Distance_X = 1.5f;
	float m_PlayerOffsetY = 0.5f;

	engine::Ref<engine::SceneObject> m_PlayerTransform;
	float m_Distance2 = 0.0f;
	float m_Distance2NoY = 0.0f;
	int m_TaskID = 0;
	engine::TaskHandle m_Search;
};

// Used by standing in front of it, with or without holding the use key.
class InteractiveUsableObject : public InteractiveObject
{
public:
	engine::Event<bool> OnPlayerInRangeChanged;

	bool OnUse() override;
	virtual bool GetIsEnabled() const { return true; }
	virtual bool GetIsVisible() const { return true; }

	static void Describe(engine::TypeDescription& outType);
	void HandleDisabled() override;

protected:
	engine::Task GetHandlingRoutine(int inTaskId) override;
	void ReleaseButton();

private:
	bool IsFaced() const;
	void SetInPlace(bool inIsInPlace);
	void SetHeld(bool inIsHeld);
	bool IsHolding() const { return m_BeingHeld || m_UseNotRequired; }
	void HandlePress(const InputSystem::InputDefs::ButtonStateInfo& inInfo);

	bool m_UseNotRequired = true; // standing there is enough
	std::string m_InteractionString;
	float m_RequiredHoldTime = 0.0f; // 0: one press
	std::shared_ptr<engine::AudioClip> m_SoundDisabled;

	float m_HoldTimer = 0.0f;
	bool m_BeingHeld = false;
	bool m_IsInValidRangeAndAngle = false;
	bool m_IsRegistered = false;
};
