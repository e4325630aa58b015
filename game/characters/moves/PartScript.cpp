/*
 * Drives scripted actions through animator parameters and reports their progress as events.
 * SetScriptAnimation selects an action, and the animator then passes through one or more states.
 * GetAnimatorCallbackConfiguration picks from these states the ones that mark the start and the
 * end, so a listener of OnScriptAnimationChanged sees one action instead of its separate states.
 * ScriptData decides which states are watched at all.
 */
#include "game/characters/moves/PartScript.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

#include <algorithm>

using EnemyDefs::ScriptEventType;
using ReactionDefs::AnimatorStateProgress;
namespace ParametersID = EnemyDefs::ParametersID;
namespace StatesID = EnemyDefs::StatesID;

void PartScript::ScriptData::Describe(engine::RecordDescription<ScriptData>& outRecord)
{
	outRecord.Field("m_CanEat", &ScriptData::m_CanEat);
	outRecord.Field("m_CanHang", &ScriptData::m_CanHang);
	outRecord.Field("m_CanTraverseObstacles", &ScriptData::m_CanTraverseObstacles);
}

void PartScript::SetFalling(bool inValue)
{
	SetParameter(ParametersID::ID_FALLING, inValue);
}

void PartScript::SetObstacle(int inValue)
{
	SetParameter(ParametersID::ID_OBSTACLE, inValue);
}

float PartScript::TraverseProgress() const
{
	// Limited to 0 to 1, so a parameter value of 1.2 is returned as 1. Without an animator the
	// progress is 0. JumpProgress has the same fallback but returns the parameter unlimited.
	return m_Animator ? std::clamp(m_Animator->GetFloat(ParametersID::ID_TRAVERSE_PROGRESS), 0.0f, 1.0f) : 0.0f;
}

void PartScript::SetJump(int inValue)
{
	SetParameter(ParametersID::ID_JUMP, inValue);
}

void PartScript::SetJumpDuration(float inValue)
{
	SetParameter(ParametersID::ID_JUMP_DURATION, inValue);
}

float PartScript::JumpProgress() const
{
	return m_Animator ? m_Animator->GetFloat(ParametersID::ID_JUMP_PROGRESS) : 0.0f;
}

void PartScript::SetScriptAnimation(ScriptEventType inType, float inValue)
{
	SetParameter(ParametersID::ID_POI, static_cast<int>(inType));
	// inValue matters only for the two hang actions; other types ignore it and leave the last
	// height in the animator.
	if (inType == ScriptEventType::HangLeft || inType == ScriptEventType::HangRight)
	{
		SetParameter(ParametersID::ID_POI_JUMP_HEIGHT, inValue);
	}
	else if (inType == ScriptEventType::Eat)
	{
		// A new random value for each request lets the eating animation vary.
		SetParameter(ParametersID::ID_RANDOM_EAT, engine::Random::Range(0.0f, 1.0f));
	}
}

void PartScript::OnPartEnabled()
{
	// Clears an action left over from earlier use, so the part starts without one.
	SetScriptAnimation(ScriptEventType::None, 0.0f);
}

void PartScript::AddScriptState(AnimatorCallbacks& outCallbacks, int inState, AnimatorStateProgress inPassed)
{
	// inPassed is captured by value because the callback runs long after this call has returned.
	outCallbacks.Add(inState, [this, inPassed](AnimatorStateProgress inProgress) {
		if (inProgress == inPassed)
		{
			OnScriptAnimationChanged(inProgress);
		}
	});
}

void PartScript::GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks)
{
	if (m_ScriptData.m_CanTraverseObstacles)
	{
		for (const int state : {StatesID::ID_OBSTACLE_1, StatesID::ID_OBSTACLE_2})
		{
			outCallbacks.Add(state, [this](AnimatorStateProgress inProgress) { OnObstacleStateChanged(inProgress); });
		}
	}
	if (m_ScriptData.m_CanEat == EatType::Standart)
	{
		// Eating spans several states: the start of the first gives Began and the end of the last
		// gives Ended. The end of the first state is dropped, as it would otherwise look like the
		// end of the action.
		AddScriptState(outCallbacks, StatesID::ID_POI_ACTION_BEGIN_EAT, AnimatorStateProgress::Began);
		AddScriptState(outCallbacks, StatesID::ID_POI_ACTION_END_EAT, AnimatorStateProgress::Ended);
	}
	else if (m_ScriptData.m_CanEat == EatType::DogEat)
	{
		// Here one state covers the whole action, so its progress is passed on unfiltered.
		outCallbacks.Add(StatesID::ID_POI_ACTION_KNEEL_EAT,
		                 [this](AnimatorStateProgress inProgress) { OnScriptAnimationChanged(inProgress); });
	}
	if (m_ScriptData.m_CanHang)
	{
		// There are two variants of the start and two of the end. All four are watched, since
		// either variant has to be reported.
		AddScriptState(outCallbacks, StatesID::ID_POI_ACTION_BEGIN_WALL_1, AnimatorStateProgress::Began);
		AddScriptState(outCallbacks, StatesID::ID_POI_ACTION_BEGIN_WALL_2, AnimatorStateProgress::Began);
		AddScriptState(outCallbacks, StatesID::ID_POI_ACTION_END_WALL_1, AnimatorStateProgress::Ended);
		AddScriptState(outCallbacks, StatesID::ID_POI_ACTION_END_WALL_2, AnimatorStateProgress::Ended);
	}
}
