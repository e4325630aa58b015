/*
 * Declares the two kinds of places a character can be sent to, and a component that holds a list
 * of starting places. Both kinds work through tasks that are started by Accept and cancelled
 * through the inherited m_TaskID. The animated place also listens to the character's animation
 * progress to know when to move on.
 */
#pragma once

#include "engine/core/Event.h"
#include "game/defs/characters/EnemyDefs.h"
#include "game/defs/characters/ReactionDefs.h"
#include "unused/ai/nodes/moving/POIItem.h"

#include <memory>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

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

	// Written by the listener above and polled by PlayAnimation each frame; Accept resets it to
	// Unknown.
	ReactionDefs::AnimatorStateProgress m_ScriptAnimationProgress = ReactionDefs::AnimatorStateProgress::Unknown;
	// Set by Accept and cleared by Stop. DoPOIAction takes a new ID before each step, so it needs
	// this flag to notice a Stop that came during the step before.
	bool m_WantToRun = false;
};

// Lists the points where characters start.
class POIGroup final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<POIItem>> m_StartingPOIs;
};
