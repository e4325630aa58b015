/*
 * Runs what a character does at a place: wait there, or play a scripted animation with random
 * sounds. Accept starts a task that goes through its steps and ends in SelectNextAvailablePOI,
 * which hands the character on. A new m_TaskID is taken for each step, so raising the number ends
 * whichever step is waiting on the old one. The animation itself is played elsewhere: the task
 * writes a request to the character's Script memory and waits for the progress reported through
 * HumanResources.
 */
#include "unused/ai/nodes/moving/POIItems.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/nodes/HumanNodes.h"

#include <algorithm>

using engine::Vector3;
using ReactionDefs::AnimatorStateProgress;

namespace
{

const engine::Registration<POIItemMove> POI_ITEM_MOVE_REGISTRATION("POIItemMove");
const engine::Registration<POIItemPlayAnimation> POI_ITEM_PLAY_ANIMATION_REGISTRATION("POIItemPlayAnimation");
const engine::Registration<POIGroup> POI_GROUP_REGISTRATION("POIGroup");

} // namespace

void POIItemMove::Describe(engine::TypeDescription& outType)
{
	POIItem::Describe(outType);
	outType.Field("m_StayDuration", &POIItemMove::m_StayDuration);
}

Vector3 POIItemMove::Direction() const
{
	// A place without a stay is only passed through, so it asks for no particular direction.
	return m_StayDuration > 0.0f ? POIItem::Direction() : Vector3::Zero();
}

void POIItemMove::Accept(HumanBrain&)
{
	StartTask(DoPOIAction());
}

engine::Task POIItemMove::DoPOIAction()
{
	const int taskID = ++m_TaskID;
	co_await engine::Seconds(m_StayDuration);
	// Stop, Unlock or a new Accept during the stay has raised m_TaskID, and then this task must
	// not send the character anywhere.
	if (taskID == m_TaskID)
	{
		co_await SelectNextAvailablePOI(++m_TaskID);
	}
}

void POIItemPlayAnimation::Describe(engine::TypeDescription& outType)
{
	POIItem::Describe(outType);
	outType.Field("m_AnimatorScriptAnimation", &POIItemPlayAnimation::m_AnimatorScriptAnimation);
	outType.Field("m_AnimatorScriptParameter", &POIItemPlayAnimation::m_AnimatorScriptParameter);
	outType.Field("m_AudioSource", &POIItemPlayAnimation::m_AudioSource);
	outType.Field("m_AudioClips", &POIItemPlayAnimation::m_AudioClips);
}

void POIItemPlayAnimation::Accept(HumanBrain& inBrain)
{
	// Clears an Ended left from the previous visit, which would make PlayAnimation finish at once.
	m_ScriptAnimationProgress = AnimatorStateProgress::Unknown;
	m_WantToRun = true;
	StartTask(DoPOIAction(inBrain));
}

void POIItemPlayAnimation::Stop(HumanBrain& inBrain)
{
	m_WantToRun = false;
	++m_TaskID;
	inBrain.HumanMemory().Script.ScriptAnimation.SetValue(EnemyDefs::ScriptEventType::None);
}

engine::Task POIItemPlayAnimation::DoPOIAction(engine::Ref<HumanBrain> inBrain)
{
	co_await WaitForPosition(inBrain->HumanMemory().RootTransform, ++m_TaskID);
	if (m_WantToRun && inBrain)
	{
		co_await TranslateAndRotateToPOI(inBrain, ++m_TaskID);
	}
	if (m_WantToRun && inBrain)
	{
		// The sounds run beside the animation under the same ID, so raising it for
		// SelectNextAvailablePOI below ends their loop too.
		const int taskID = ++m_TaskID;
		if (m_AudioSource && !m_AudioClips.empty())
		{
			StartTask(PlayAudioClips(taskID));
		}
		co_await PlayAnimation(inBrain, taskID);
	}
	if (m_WantToRun && inBrain)
	{
		co_await SelectNextAvailablePOI(++m_TaskID);
	}
}

engine::Task POIItemPlayAnimation::WaitForPosition(engine::Ref<engine::SceneObject> inBody, int inTaskID)
{
	constexpr float ARRIVED2 = 0.1f; // squared metres
	// 0.1 squared metres is about 0.32 m. There is no time limit: short of arrival, only a new ID
	// or a lost body ends the wait.
	while (inTaskID == m_TaskID && inBody && (inBody->Position() - Position()).SquaredLength() >= ARRIVED2)
	{
		co_await engine::NextFrame();
	}
}

engine::Task POIItemPlayAnimation::TranslateAndRotateToPOI(engine::Ref<HumanBrain> inBrain, int inTaskID)
{
	constexpr double LONGEST = 1.5; // seconds
	constexpr float ARRIVED = 0.05f;
	constexpr float FASTEST = 0.5f; // metres a second
	const Vector3 goal = Holder().Position();
	// Closes the last gap at a slow walk. After 1.5 seconds, which cover at most 0.75 m, the
	// action goes on from wherever the character stands.
	const double end = engine::Time::Now() + LONGEST;
	while (inTaskID == m_TaskID && engine::Time::Now() < end && inBrain && inBrain->Memory().CharacterController)
	{
		const Vector3 way = goal - RootPositionOf(inBrain->Memory());
		if (way.Length() < ARRIVED)
		{
			break;
		}
		inBrain->Memory().CharacterController->SimpleMove(way.Normalized() * std::min(FASTEST, 10.0f * way.Length()));
		co_await engine::NextFrame();
	}
}

engine::Task POIItemPlayAnimation::PlayAnimation(engine::Ref<HumanBrain> inBrain, int inTaskID)
{
	auto& script = inBrain->HumanMemory().Script;
	// The parameter goes first, so that it is in place when the animation request appears.
	script.ScriptAnimationParameter = m_AnimatorScriptParameter;
	script.ScriptAnimation.SetValue(m_AnimatorScriptAnimation);
	const std::shared_ptr<HumanResources> resources = inBrain->HumanMemory().HumanResources;
	// Without an animation or its progress there is nothing to wait for, and DoPOIAction can go
	// straight on to the next place.
	if (m_AnimatorScriptAnimation == EnemyDefs::ScriptEventType::None || resources == nullptr)
	{
		co_return;
	}
	resources->ScriptAnimationProgress.OnValueChanged.Add(this,
	                                                      &POIItemPlayAnimation::ScriptAnimationProgressOnValueChanged);
	co_await engine::NextFrame();
	OnAnimationSet(*this);
	while (inTaskID == m_TaskID && inBrain && m_ScriptAnimationProgress != AnimatorStateProgress::Ended)
	{
		co_await engine::NextFrame();
	}
	if (inBrain)
	{
		resources->ScriptAnimationProgress.OnValueChanged.Remove(
		    this, &POIItemPlayAnimation::ScriptAnimationProgressOnValueChanged);
	}
}

engine::Task POIItemPlayAnimation::PlayAudioClips(int inTaskID)
{
	constexpr float PAUSE = 1.2f; // times the clip's length
	while (inTaskID == m_TaskID && m_AudioSource)
	{
		const int index = engine::Random::Range(0, static_cast<int>(m_AudioClips.size()));
		const std::shared_ptr<engine::AudioClip>& clip = m_AudioClips[static_cast<std::size_t>(index)];
		m_AudioSource->PlayOneShot(clip);
		// A clip of 5 seconds is followed by the next one after 6, which leaves 1 second of
		// silence.
		co_await engine::Seconds(PAUSE * clip->Length());
	}
}

void POIGroup::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_StartingPOIs", &POIGroup::m_StartingPOIs);
}
