/*
 * Takes a pose of the player's hands and of other living, visible characters in each checked
 * frame, and keeps it by animator so that the next frame can be measured against it. Check decides
 * whether a frame counts at all and hands it to the two methods that take the poses. Their
 * measurements go to Expect, which notes what exceeds a limit, and ExpectNoFaults turns the notes
 * into test failures. Poses are compared only if they are exactly one frame apart, so a body that
 * was hidden for a while starts afresh.
 */
#include "tests/game/match/MotionRules.h"

#include "engine/animation/Animator.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "tests/game/match/CharacterRules.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <utility>

using engine::SceneObject;
using engine::Vector3;

namespace
{

// A client that joins a running round first receives where everybody was.
constexpr int FRAMES_TO_JOIN = 30;

// --- Largest changes from one frame to the next, at 30 frames a second ---

using Limit = MotionRules::Limit;
constexpr Limit VIEW{"field of view jumps", 5.0};     // degrees; aiming changes it by 3
constexpr Limit HANDS{"hands jump", 0.4};             // metres; throws and changes of guns move them by 0.15 to 0.32
constexpr Limit BONES{"body jumps", 1.0};             // metres; a sudden look upwards lifts the hands by 0.8
constexpr Limit PLACE{"is seen somewhere else", 2.0}; // metres; after lost packets, runners catch up by 1.5

// Runners are in the air between two steps.
constexpr int FRAMES_BETWEEN_STEPS = 9;
constexpr double MAX_SLIDING = 0.003; // share of the time in which characters run

float GroundLength(const Vector3& inWay)
{
	return std::hypot(inWay.X, inWay.Z);
}

// Positions are relative to the origin, so walking or turning as a whole is no change. A bone that
// the body lacks still gets an entry, which keeps the indices of two poses in step.
std::vector<Vector3> GetBones(const engine::Animator& inAnimator, const SceneObject& inOrigin)
{
	std::vector<Vector3> bones;
	for (int bone = 0; bone <= static_cast<int>(engine::BodyBone::RightHand); ++bone)
	{
		const SceneObject* object = inAnimator.Bone(static_cast<engine::BodyBone>(bone));
		bones.push_back(object != nullptr ? inOrigin.InverseTransformPoint(object->Position()) : Vector3::Zero());
	}
	return bones;
}

// In a camera's coordinates.
bool IsInView(const Vector3& inPlace)
{
	// At 2 m ahead, this accepts up to 1.2 m above or below and 2 m to either side, or about 31
	// and 45 degrees.
	return inPlace.Z > 0.0f && std::abs(inPlace.Y) < 0.6f * inPlace.Z && std::abs(inPlace.X) < inPlace.Z;
}

} // namespace

void MotionRules::Check()
{
	++m_Frame;
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode == nullptr || !mode->IsRound() || PlayerGameData::CurrentClient() == nullptr)
	{
		// Moves on with each frame outside a round. If frame 100 is the last of these, checks
		// begin with frame 130.
		m_FirstFrame = m_Frame + FRAMES_TO_JOIN;
	}
	if (m_Frame < m_FirstFrame)
	{
		return;
	}
	CheckOwnView();
	for (const HumanStatus* status : engine::FindComponents<HumanStatus>())
	{
		if (dynamic_cast<const PlayerStatus*>(status) == nullptr && !status->IsDeath())
		{
			CheckCharacter(*status);
		}
	}
}

void MotionRules::CheckOwnView()
{
	const engine::Camera* camera = PlayerGameData::CurrentClient()->SceneCamera();
	if (camera == nullptr || PlayerGameData::IsCurrentClientDead())
	{
		// Zero marks that there is nothing to compare with, so the first view after a respawn is
		// no jump.
		m_FieldOfView = 0.0f;
		return;
	}
	const float last = std::exchange(m_FieldOfView, camera->FieldOfView());
	Expect("The player's", VIEW, last > 0.0f ? std::abs(m_FieldOfView - last) : 0.0f);
	for (const engine::Animator* hands : camera->Holder().Root().GetComponentsInChildren<engine::Animator>())
	{
		Pose pose;
		pose.Frame = m_Frame;
		pose.Bones = GetBones(*hands, camera->Holder());
		Pose& lastPose = m_Poses[hands->InstanceId()];
		Expect("The player's", HANDS, Compare(pose, lastPose, true));
		lastPose = pose;
	}
}

void MotionRules::CheckCharacter(const HumanStatus& inStatus)
{
	const SceneObject* body = FindVisibleBody(inStatus.Holder());
	const engine::Animator* animator = body != nullptr ? body->GetComponent<engine::Animator>() : nullptr;
	constexpr float SKY = 100.0f; // where bodies are hidden
	// No pose is stored here, so the fall of a ragdoll or the way back from the hiding place is
	// never measured.
	if (animator == nullptr || body->GetComponent<RagdollController>()->RagdollActive() || body->Position().Y > SKY)
	{
		return;
	}
	Pose& last = m_Poses[animator->InstanceId()];
	Pose pose{.Frame = m_Frame,
	          .Bones = GetBones(*animator, *body),
	          .Hips = animator->Bone(engine::BodyBone::Hips)->Position(),
	          .LeftFoot = animator->Bone(engine::BodyBone::LeftFoot)->Position(),
	          .RightFoot = animator->Bone(engine::BodyBone::RightFoot)->Position()};
	if (last.Frame == m_Frame - 1)
	{
		constexpr float RUNNING = 0.08f; // metres a frame
		const Vector3 way = pose.Hips - last.Hips;
		const float slowerFoot =
		    std::min(GroundLength(pose.LeftFoot - last.LeftFoot), GroundLength(pose.RightFoot - last.RightFoot));
		const bool isRunning = GroundLength(way) > RUNNING && std::abs(way.Y) < 0.03f && !animator->GetBool("Jump");
		// In a normal step, one foot stays on the ground while the hips move on. If the hips move
		// 0.15 m and even the slower foot more than 0.1125 m, neither foot is planted.
		const bool isSliding = isRunning && slowerFoot > 0.75f * GroundLength(way);
		pose.FramesWithoutStep = isSliding ? last.FramesWithoutStep + 1 : 0;
		m_RunningFrames += isRunning;
		// Only frames beyond the allowed 9 in a row count: 12 frames without a step add 3.
		m_SlidingFrames += pose.FramesWithoutStep > FRAMES_BETWEEN_STEPS;
		const std::string& name = inStatus.Holder().Name();
		Expect(name, PLACE, way.Length());
		Expect(name, BONES, Compare(pose, last, false));
	}
	last = pose;
}

float MotionRules::Compare(const Pose& inPose, const Pose& inLast, bool inIsInView) const
{
	float farthest = 0.0f;
	for (std::size_t i = 0; i < inPose.Bones.size() && inLast.Frame == m_Frame - 1; ++i)
	{
		// A bone that enters or leaves the view counts too, since one of its two places was
		// visible.
		if (!inIsInView || IsInView(inPose.Bones[i]) || IsInView(inLast.Bones[i]))
		{
			farthest = std::max(farthest, engine::Distance(inPose.Bones[i], inLast.Bones[i]));
		}
	}
	return farthest;
}

void MotionRules::Expect(const std::string& inWho, const Limit& inLimit, double inChange)
{
	if (inChange > inLimit.Max)
	{
		// try_emplace keeps the first entry for each character and fault, so a fault that lasts
		// for many frames is reported once, with the moment it began.
		m_Faults.try_emplace(inWho + " " + inLimit.Fault,
		                     std::to_string(inChange) + " after " + std::to_string(engine::Time::Now()) + " s");
	}
}

void MotionRules::ExpectNoFaults() const
{
	EXPECT_THAT(m_Faults, testing::IsEmpty());
	// With 10000 running frames, fewer than 30 may slide. The comparison is strict, so a match in
	// which nobody has run fails as well.
	EXPECT_LT(m_SlidingFrames, MAX_SLIDING * m_RunningFrames) << "feet slide over the ground";
}
