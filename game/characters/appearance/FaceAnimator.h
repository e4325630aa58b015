#pragma once

#include "engine/core/Component.h"
#include "game/characters/appearance/BlendState.h"
#include "game/characters/appearance/LipSyncData.h"

#include <algorithm>
#include <unordered_map>

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

// Poses of one part of a face, blended from one to the next.
template <class State, class Pose>
class FacePart
{
public:
	// Returns false if the state already has a pose.
	bool Add(State inState, const Pose& inPose) { return m_Poses.emplace(inState, &inPose).second; }
	const Pose* Find(State inState) const
	{
		const auto found = m_Poses.find(inState);
		return found != m_Poses.end() ? found->second : nullptr;
	}

	State Current() const { return m_Current; }
	const Pose* CurrentPose() const { return m_CurrentInfo; }
	// Sets the state without blending.
	void Start(State inState)
	{
		m_Current = inState;
		m_CurrentInfo = Find(inState);
	}
	// Returns false if the state is the current one or has no pose.
	bool Change(State inState)
	{
		const Pose* pose = Find(inState);
		if (inState == m_Current || pose == nullptr)
		{
			return false;
		}
		m_PrevInfo = m_CurrentInfo;
		m_Current = inState;
		m_CurrentInfo = pose;
		m_BlendTimer = 0.0f;
		return true;
	}
	// inCover temporarily replaces the current pose, for example to blink.
	void Blend(const FaceBones& outBones, float inSeconds, const Pose* inCover = nullptr)
	{
		m_BlendTimer += inSeconds;
		const Pose* from = inCover != nullptr ? m_CurrentInfo : m_PrevInfo;
		if (const Pose* to = inCover != nullptr ? inCover : m_CurrentInfo)
		{
			to->Blend(outBones, from, std::min(m_BlendTimer / BlendState::BlendSpeed, 1.0f));
		}
	}

private:
	std::unordered_map<State, const Pose*> m_Poses;
	State m_Current{};
	const Pose* m_CurrentInfo = nullptr;
	const Pose* m_PrevInfo = nullptr;
	float m_BlendTimer = 0.0f;
};

// Turns the eyes towards a target and moves the eyelids.
class EyeAnimator final : public engine::Component
{
public:
	enum class EyeState
	{
		Normal = 0,
		Close = 1,
		Sleepy = 2,
		FullOpen = 3,
		Temp = 99
	};
	struct EyeBlendData : BlendState
	{
		EyeState m_State = EyeState::Normal;

		static void Describe(engine::RecordDescription<EyeBlendData>& outRecord);
	};

	EyeState CurrentState() const { return m_Part.Current(); }
	void SetCurrentState(EyeState inState) { m_Part.Change(inState); }
	void SetIsBlinking(bool inIsBlinking) { m_IsBlinking = inIsBlinking; }
	void LookAt(const engine::Vector3& inPoint);

	void HandleCreated() override;
	void HandleLateUpdate() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void SetEyeTarget(engine::SceneObject* inTarget) { m_EyeTarget = inTarget; }

private:
	engine::Ref<engine::SceneObject> m_EyeTarget;
	engine::Ref<engine::SceneObject> m_LeftEyeTransform;
	engine::Ref<engine::SceneObject> m_RightEyeTransform;
	float m_EyeHorizontalLimit = 20.0f;
	float m_EyeVerticalLimit = 10.0f;
	engine::Vector3 m_EyeTargetOffset;
	FaceBones m_ControlledBones; // eyelids
	std::vector<EyeBlendData> m_EyeData;

	FacePart<EyeState, EyeBlendData> m_Part;
	bool m_IsBlinking = false;
};

class EyeBlinker final : public engine::Component
{
public:
	// Values of 0 or less are ignored.
	void SetBlinkTimes(float inMinimal, float inMaximal);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Blink();

	engine::Ref<EyeAnimator> m_Eye;
	float m_BlinkClosedTime = 0.2f;
	float m_BlinkMinTime = 2.0f;
	float m_BlinkMaxTime = 10.0f;
	engine::TaskHandle m_Run;
};

// Lip sync: moves the mouth to the phonemes of a voice line, with a pose (viseme) for each group of them. Between
// lines, it shows a rest pose.
class MouthAnimator final : public engine::Component
{
public:
	enum class MouthState
	{
		Close = 0,
		AI = 1,
		E = 2,
		O = 3,
		U = 4,
		BMP = 5,
		FV = 6,
		L = 7,
		WQ = 8,
		Other = 9,
		Smile = 100,
		Frown = 101
	};
	// Pose of the mouth for one or more states.
	struct MouthInfo : BlendState
	{
		std::vector<MouthState> m_States;

		static void Describe(engine::RecordDescription<MouthInfo>& outRecord);
	};

	MouthState CurrentState() const { return m_Part.Current(); }
	void SetCurrentState(MouthState inState) { m_Part.Change(inState); }
	void SetSpeechRestPosition(MouthState inState);
	void ToRestPosition() { SetCurrentState(m_SpeechRestPosition); }

	// Follows the clip that the source is playing, with the lip sync file at the path.
	void PlayLipSync(engine::AudioSource& inSource, const std::string& inPath);
	void StopLipSync();
	// Logs every state without a pose.
	void SanityCheck() const;

	void HandleCreated() override;
	void HandleLateUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	// Playback time in seconds. Beyond the end of the line if the source no longer plays it.
	float SpeechTime() const;

	FaceBones m_ControlledBones;
	std::vector<MouthInfo> m_MouthData;

	FacePart<MouthState, MouthInfo> m_Part;
	MouthState m_SpeechRestPosition = MouthState::Close;
	std::shared_ptr<LipSyncData> m_CurrentLipSync;
	engine::Ref<engine::AudioSource> m_SpeechSource;
	std::shared_ptr<engine::AudioClip> m_SpeechClip;
};

// Facial expressions. Each one also sets the eyes, the mouth and how often the character blinks.
class FaceAnimator final : public engine::Component
{
public:
	enum class FaceState
	{
		Normal = 0,
		Smiling = 1,
		Suspicious = 2,
		Angry = 3,
		Suprised = 4,
		Shocked = 5,
		Temp = 99
	};
	struct FaceStateInfo : BlendState
	{
		FaceState m_State = FaceState::Normal;
		EyeAnimator::EyeState m_Eyes = EyeAnimator::EyeState::Normal;
		MouthAnimator::MouthState m_Mouth = MouthAnimator::MouthState::Close;
		float m_MinimalBlinkTime = 0.0f;
		float m_MaximalBlinkTime = 0.0f;

		static void Describe(engine::RecordDescription<FaceStateInfo>& outRecord);
	};

	FaceState CurrentState() const { return m_Part.Current(); }
	void SetCurrentState(FaceState inState);
	void SanityCheck() const;

	void HandleCreated() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Only the latest call has an effect.
	void DelayedEmotionSet(FaceState inState, float inSeconds);

private:
	engine::Task SetAfter(FaceState inState, float inSeconds, int inTaskID);

	engine::Ref<EyeAnimator> m_Eyes;
	engine::Ref<MouthAnimator> m_Mouth;
	engine::Ref<EyeBlinker> m_Blinker;
	FaceBones m_ControlledBones;
	std::vector<FaceStateInfo> m_FaceData;

	FacePart<FaceState, FaceStateInfo> m_Part;
	int m_TaskId = 0;
};
