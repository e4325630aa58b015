#include "game/characters/appearance/FaceAnimator.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/core/scene/NetworkingUtilities.h"

#include <cmath>
#include <limits>
#include <numbers>

using engine::Vector3;
using LipState = LipSyncData::LipState;
using EyeState = EyeAnimator::EyeState;
using FaceState = FaceAnimator::FaceState;
using MouthState = MouthAnimator::MouthState;

template <>
struct engine::EnumRange<FaceAnimator::FaceState>
{
	static constexpr int MIN = 0;
	static constexpr int MAX = 99;
};

namespace
{

const engine::Registration<EyeAnimator> EYE_ANIMATOR_REGISTRATION("EyeAnimator");
const engine::Registration<EyeBlinker> EYE_BLINKER_REGISTRATION("EyeBlinker");
const engine::Registration<MouthAnimator> MOUTH_ANIMATOR_REGISTRATION("MouthAnimator");
const engine::Registration<FaceAnimator> FACE_ANIMATOR_REGISTRATION("FaceAnimator");

constexpr MouthState ALL_MOUTH_STATES[] = {
    MouthState::Close, MouthState::AI, MouthState::E,  MouthState::O,     MouthState::U,     MouthState::BMP,
    MouthState::FV,    MouthState::L,  MouthState::WQ, MouthState::Other, MouthState::Smile, MouthState::Frown,
};
constexpr FaceState ALL_FACE_STATES[] = {FaceState::Normal, FaceState::Smiling,  FaceState::Suspicious,
                                         FaceState::Angry,  FaceState::Suprised, FaceState::Shocked};

MouthState MouthOf(LipState inLip)
{
	switch (inLip)
	{
	case LipState::Rest:
		return MouthState::Close;
	case LipState::IY:
	case LipState::IH:
		return MouthState::E;
	case LipState::EH:
	case LipState::AE:
	case LipState::ER:
		return MouthState::AI;
	case LipState::AA:
	case LipState::AO:
	case LipState::OY:
		return MouthState::O;
	case LipState::AH:
	case LipState::AY:
	case LipState::EY:
	case LipState::y:
		return MouthState::U;
	case LipState::UW:
	case LipState::UH:
	case LipState::AW:
	case LipState::OW:
	case LipState::w:
		return MouthState::WQ;
	case LipState::b:
	case LipState::m:
	case LipState::p:
		return MouthState::BMP;
	case LipState::f:
	case LipState::v:
		return MouthState::FV;
	case LipState::l:
		return MouthState::L;
	default:
		return MouthState::Other;
	}
}

float Degrees(float inRadians)
{
	return inRadians * 180.0f / std::numbers::pi_v<float>;
}

void SwitchOffOnServers(engine::Component& outComponent)
{
	if (NetworkingUtilities::IsServer())
	{
		outComponent.SetEnabled(false);
	}
}

} // namespace

// --- Eyes ---

void EyeAnimator::EyeBlendData::Describe(engine::RecordDescription<EyeBlendData>& outRecord)
{
	DescribeBase(outRecord);
	outRecord.Field("m_State", &EyeBlendData::m_State);
}

void EyeAnimator::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_EyeTarget", &EyeAnimator::m_EyeTarget);
	outType.Field("m_LeftEyeTransform", &EyeAnimator::m_LeftEyeTransform);
	outType.Field("m_RightEyeTransform", &EyeAnimator::m_RightEyeTransform);
	outType.Field("m_EyeHorizontalLimit", &EyeAnimator::m_EyeHorizontalLimit);
	outType.Field("m_EyeVerticalLimit", &EyeAnimator::m_EyeVerticalLimit);
	outType.Field("m_EyeTargetOffset", &EyeAnimator::m_EyeTargetOffset);
	outType.Field("m_ControlledBones", &EyeAnimator::m_ControlledBones);
	outType.Field("m_EyeData", &EyeAnimator::m_EyeData);
}

void EyeAnimator::HandleCreated()
{
	SwitchOffOnServers(*this);
	for (const EyeBlendData& data : m_EyeData)
	{
		if (data.m_State != EyeState::Temp)
		{
			m_Part.Add(data.m_State, data);
		}
	}
	m_Part.Start(EyeState::Normal);
}

void EyeAnimator::LookAt(const Vector3& inPoint)
{
	for (engine::SceneObject* eye : {m_LeftEyeTransform.Get(), m_RightEyeTransform.Get()})
	{
		if (eye == nullptr)
		{
			continue;
		}
		const Vector3 way = eye->Parent()->InverseTransformPoint(inPoint) - eye->LocalPosition();
		const float pitch = -Degrees(std::atan2(way.Y, way.Z));
		const float yaw = Degrees(std::atan2(way.X, std::hypot(way.Y, way.Z)));
		eye->SetLocalEuler({std::clamp(pitch, -m_EyeVerticalLimit, m_EyeVerticalLimit),
		                    std::clamp(yaw, -m_EyeHorizontalLimit, m_EyeHorizontalLimit), 0.0f});
	}
}

void EyeAnimator::HandleLateUpdate()
{
	if (m_EyeTarget)
	{
		LookAt(m_EyeTarget->Position() + m_EyeTargetOffset);
	}
	m_Part.Blend(m_ControlledBones, engine::Time::Delta(), m_IsBlinking ? m_Part.Find(EyeState::Close) : nullptr);
}

void EyeBlinker::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Eye", &EyeBlinker::m_Eye);
	outType.Field("m_BlinkClosedTime", &EyeBlinker::m_BlinkClosedTime);
	outType.Field("m_BlinkMinTime", &EyeBlinker::m_BlinkMinTime);
	outType.Field("m_BlinkMaxTime", &EyeBlinker::m_BlinkMaxTime);
}

void EyeBlinker::SetBlinkTimes(float inMinimal, float inMaximal)
{
	m_BlinkMinTime = inMinimal > 0.0f ? inMinimal : m_BlinkMinTime;
	m_BlinkMaxTime = inMaximal > 0.0f ? inMaximal : m_BlinkMaxTime;
}

void EyeBlinker::HandleCreated()
{
	SwitchOffOnServers(*this);
}

void EyeBlinker::HandleEnabled()
{
	m_Run = StartTask(Blink());
}

void EyeBlinker::HandleDisabled()
{
	m_Run.Stop();
	if (m_Eye)
	{
		m_Eye->SetIsBlinking(false);
	}
}

engine::Task EyeBlinker::Blink()
{
	while (m_Eye)
	{
		co_await engine::Seconds(engine::Random::Range(m_BlinkMinTime, m_BlinkMaxTime));
		if (m_Eye)
		{
			m_Eye->SetIsBlinking(true);
		}
		co_await engine::Seconds(m_BlinkClosedTime);
		if (m_Eye)
		{
			m_Eye->SetIsBlinking(false);
		}
	}
}

// --- Mouth ---

void MouthAnimator::MouthInfo::Describe(engine::RecordDescription<MouthInfo>& outRecord)
{
	DescribeBase(outRecord);
	outRecord.Field("m_States", &MouthInfo::m_States);
}

void MouthAnimator::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ControlledBones", &MouthAnimator::m_ControlledBones);
	outType.Field("m_MouthData", &MouthAnimator::m_MouthData);
}

void MouthAnimator::HandleCreated()
{
	SwitchOffOnServers(*this);
	for (const MouthInfo& info : m_MouthData)
	{
		if (info.m_States.empty())
		{
			engine::Log::Warning("No states set for " + info.m_Description + " on character " + Holder().Name());
		}
		for (const MouthState state : info.m_States)
		{
			if (!m_Part.Add(state, info))
			{
				engine::Log::Warning("Duplicated state " + std::string(engine::EnumName(state)) + " in " +
				                     info.m_Description + ", already defined in " + m_Part.Find(state)->m_Description);
			}
		}
	}
	m_Part.Start(MouthState::Close);
}

void MouthAnimator::SetSpeechRestPosition(MouthState inState)
{
	if (CurrentState() == m_SpeechRestPosition)
	{
		SetCurrentState(inState);
	}
	m_SpeechRestPosition = inState;
}

void MouthAnimator::PlayLipSync(engine::AudioSource& inSource, const std::string& inPath)
{
	const std::shared_ptr<LipSyncData> track = LipSyncData::FromResource(inPath);
	if (track == nullptr)
	{
		engine::Log::Warning("lip sync loading failed!");
		return;
	}
	m_SpeechSource = inSource;
	m_SpeechClip = inSource.Clip();
	m_CurrentLipSync = track;
}

void MouthAnimator::StopLipSync()
{
	m_CurrentLipSync = nullptr;
	ToRestPosition();
}

float MouthAnimator::SpeechTime() const
{
	const bool isSpeaking = m_SpeechSource && m_SpeechSource->IsPlaying() && m_SpeechSource->Clip() == m_SpeechClip;
	return isSpeaking ? m_SpeechSource->PlaybackTime() : std::numeric_limits<float>::max();
}

void MouthAnimator::HandleLateUpdate()
{
	if (m_CurrentLipSync != nullptr)
	{
		const float time = SpeechTime();
		if (time > m_CurrentLipSync->Length())
		{
			StopLipSync();
			m_SpeechSource = nullptr;
			m_SpeechClip = nullptr;
		}
		else
		{
			const MouthState state = MouthOf(m_CurrentLipSync->EvalTime(time));
			SetCurrentState(state == MouthState::Close ? m_SpeechRestPosition : state);
		}
	}
	m_Part.Blend(m_ControlledBones, engine::Time::Delta());
}

void MouthAnimator::SanityCheck() const
{
	for (const MouthState state : ALL_MOUTH_STATES)
	{
		if (m_Part.Find(state) == nullptr)
		{
			engine::Log::Warning("Missing mouthstate " + std::string(engine::EnumName(state)) + " in " +
			                     Holder().Name());
		}
	}
}

// --- Face ---

void FaceAnimator::FaceStateInfo::Describe(engine::RecordDescription<FaceStateInfo>& outRecord)
{
	DescribeBase(outRecord);
	outRecord.Field("m_State", &FaceStateInfo::m_State);
	outRecord.Field("m_Eyes", &FaceStateInfo::m_Eyes);
	outRecord.Field("m_Mouth", &FaceStateInfo::m_Mouth);
	outRecord.Field("m_MinimalBlinkTime", &FaceStateInfo::m_MinimalBlinkTime);
	outRecord.Field("m_MaximalBlinkTime", &FaceStateInfo::m_MaximalBlinkTime);
}

void FaceAnimator::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Eyes", &FaceAnimator::m_Eyes);
	outType.Field("m_Mouth", &FaceAnimator::m_Mouth);
	outType.Field("m_Blinker", &FaceAnimator::m_Blinker);
	outType.Field("m_ControlledBones", &FaceAnimator::m_ControlledBones);
	outType.Field("m_FaceData", &FaceAnimator::m_FaceData);
}

void FaceAnimator::HandleCreated()
{
	SwitchOffOnServers(*this);
	for (const FaceStateInfo& info : m_FaceData)
	{
		if (info.m_State != FaceState::Temp)
		{
			m_Part.Add(info.m_State, info);
		}
	}
	// Any other state than `Normal`, so that setting it applies everything.
	m_Part.Start(FaceState::Temp);
	SetCurrentState(FaceState::Normal);
}

void FaceAnimator::SetCurrentState(FaceState inState)
{
	if (!m_Part.Change(inState))
	{
		return;
	}
	const FaceStateInfo& info = *m_Part.CurrentPose();
	if (m_Blinker)
	{
		m_Blinker->SetBlinkTimes(info.m_MinimalBlinkTime, info.m_MaximalBlinkTime);
	}
	if (m_Eyes)
	{
		m_Eyes->SetCurrentState(info.m_Eyes);
	}
	if (m_Mouth)
	{
		m_Mouth->SetSpeechRestPosition(info.m_Mouth);
	}
}

void FaceAnimator::DelayedEmotionSet(FaceState inState, float inSeconds)
{
	StartTask(SetAfter(inState, inSeconds, ++m_TaskId));
}

engine::Task FaceAnimator::SetAfter(FaceState inState, float inSeconds, int inTaskID)
{
	co_await engine::Seconds(inSeconds);
	if (inTaskID == m_TaskId)
	{
		SetCurrentState(inState);
	}
}

void FaceAnimator::HandleUpdate()
{
	if (!m_ControlledBones.empty())
	{
		m_Part.Blend(m_ControlledBones, engine::Time::Delta());
	}
}

void FaceAnimator::SanityCheck() const
{
	for (const FaceState state : ALL_FACE_STATES)
	{
		if (m_Part.Find(state) == nullptr)
		{
			engine::Log::Warning("Missing facestate " + std::string(engine::EnumName(state)) + " in " +
			                     Holder().Name());
		}
	}
}
