#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/defs/characters/EnemyDefs.h"
#include "game/defs/characters/ReactionDefs.h"

#include <memory>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

class HumanBrain;

// Point of interest: a place in a level where idle or scripted characters do something, and the places that may follow
// it. One character at a time can lock it. Its tasks run here, not in the brain, and end when it is unlocked or
// stopped.
class POIItem : public engine::Component
{
public:
	const engine::Vector3& Position() const { return m_Position; }
	// Zero: any direction.
	virtual engine::Vector3 Direction() const { return m_Direction; }

	// These throw if it is locked already, or not by that character.
	void Lock(HumanBrain* inBrain);
	void Unlock(const HumanBrain* inBrain);
	bool IsLocked() const { return m_LockedByHumanBrain.Get() != nullptr; }
	bool IsLockedBy(const HumanBrain* inBrain) const
	{
		return inBrain != nullptr && m_LockedByHumanBrain.Get() == inBrain;
	}

	// Start and end the action at this place.
	virtual void Accept(HumanBrain& inBrain) = 0;
	virtual void Stop(HumanBrain& inBrain) = 0;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDisabled() override { ++m_TaskID; }

protected:
	// Sends the character to the next free place, if there is one.
	engine::Task SelectNextAvailablePOI(int inTaskID);

	int m_TaskID = 0;

private:
	void RandomizePOIs();
	void SendBrainToPOI(POIItem& outNext, HumanBrain& inBrain);

	std::vector<engine::Ref<POIItem>> m_NextPOIItems;
	bool m_RemoveFromScript = false; // leaving it ends the script's control
	engine::Vector3 m_Position;
	engine::Vector3 m_Direction;
	engine::Ref<HumanBrain> m_LockedByHumanBrain;
};

// A place to pass by, or to wait at.
class POIItemMove final : public POIItem
{
public:
	engine::Vector3 Direction() const override;
	void Accept(HumanBrain& inBrain) override;
	void Stop(HumanBrain&) override { ++m_TaskID; }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task DoPOIAction();

	float m_StayDuration = 0.0f; // seconds
};

// A place to play an animation with sounds.
class POIItemPlayAnimation final : public POIItem
{
public:
	// Raised once the character was asked to play the animation.
	engine::Event<POIItemPlayAnimation&> OnAnimationSet;

	void Accept(HumanBrain& inBrain) override;
	void Stop(HumanBrain& inBrain) override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task DoPOIAction(engine::Ref<HumanBrain> inBrain);
	engine::Task WaitForPosition(engine::Ref<engine::SceneObject> inBody, int inTaskID);
	engine::Task TranslateAndRotateToPOI(engine::Ref<HumanBrain> inBrain, int inTaskID);
	engine::Task PlayAnimation(engine::Ref<HumanBrain> inBrain, int inTaskID);
	engine::Task PlayAudioClips(int inTaskID);
	void ScriptAnimationProgressOnValueChanged(ReactionDefs::AnimatorStateProgress inProgress)
	{
		m_ScriptAnimationProgress = inProgress;
	}

	EnemyDefs::ScriptEventType m_AnimatorScriptAnimation = EnemyDefs::ScriptEventType::Eat;
	float m_AnimatorScriptParameter = 0.0f;
	engine::Ref<engine::AudioSource> m_AudioSource;
	std::vector<std::shared_ptr<engine::AudioClip>> m_AudioClips;

	ReactionDefs::AnimatorStateProgress m_ScriptAnimationProgress = ReactionDefs::AnimatorStateProgress::Unknown;
	bool m_WantToRun = false;
};

// Lists the points where characters start. Unused.
class POIGroup final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<POIItem>> m_StartingPOIs;
};
