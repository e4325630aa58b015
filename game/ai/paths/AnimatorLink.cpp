#include "game/ai/paths/AnimatorLink.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/ai/controllers/HumanController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/paths/AIAgentPath.h"
#include "game/ai/paths/TransitionDetector.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/core/scene/Physics.h"

#include <algorithm>
#include <cmath>

namespace
{

const engine::Registration<BarAnimationLink> BAR_ANIMATION_LINK("BarAnimationLink");
const engine::Registration<FallLink> FALL_LINK("FallLink");

constexpr float MAX_CROSSING_COST = 50000.0f;
constexpr double SECONDS_BEFORE_FALLING = 0.5;
constexpr double SECONDS_AFTER_LANDING = 0.6;

using engine::Vector3;

std::vector<const BarAnimationLink*> g_Bars; // enabled ones

} // namespace

void AnimatorLink::Describe(engine::TypeDescription& outType)
{
	NavigationLink::Describe(outType);
	outType.Field("m_StartTransitionDetector", &AnimatorLink::m_StartTransitionDetector);
	outType.Field("m_EndTransitionDetector", &AnimatorLink::m_EndTransitionDetector);
}

void AnimatorLink::SetDetectors(TransitionDetector* inStart, TransitionDetector* inEnd)
{
	m_StartTransitionDetector = inStart;
	m_EndTransitionDetector = inEnd;
}

void AnimatorLink::Apply(bool inForceNewCheck)
{
	Holder().SetLayerRecursively(Physics::TriggersensorAll);
	NavigationLink::Apply(inForceNewCheck);
}

void AnimatorLink::RegisterAgentInTransitionDetectors(AIAgentPath& inAgent)
{
	for (const engine::Ref<TransitionDetector>& detector : {m_StartTransitionDetector, m_EndTransitionDetector})
	{
		if (detector)
		{
			detector->RegisterForTransition(inAgent);
		}
	}
}

void AnimatorLink::UnregisterAgentInTransitionDetectors(AIAgentPath& inAgent)
{
	for (const engine::Ref<TransitionDetector>& detector : {m_StartTransitionDetector, m_EndTransitionDetector})
	{
		if (detector)
		{
			detector->UnregisterForTransition(inAgent);
		}
	}
}

std::shared_ptr<TraversingInfoClient> AnimatorLink::Traverse(engine::SceneObject& inStartTransform,
                                                             AIAgentPath& inAgent,
                                                             TraversingInfo::FinishedCallback inFinishedCallback)
{
	// Otherwise the detector at the far end would send the body back at once.
	UnregisterAgentInTransitionDetectors(inAgent);
	const bool isCrossing = std::any_of(m_TraversingInfos.begin(), m_TraversingInfos.end(),
	                                    [&](const InfoHandle& inInfo) { return inInfo->m_AIAgentPath == &inAgent; });
	engine::SceneObject* const root = inAgent.Holder().Parent();
	HumanController* const controller = root != nullptr ? root->GetComponent<HumanController>() : nullptr;
	if (isCrossing || controller == nullptr || controller->MemorySpecific() == nullptr)
	{
		return nullptr;
	}
	const InfoHandle info = CreateTraversingInfo();
	info->m_BrainRootTransform = root;
	info->m_AIAgentPath = inAgent;
	info->m_TraverseFinishedCallback = std::move(inFinishedCallback);
	info->m_TraversingInfoClient = std::make_shared<TraversingInfoClient>();
	info->m_CharacterController = root->GetComponent<engine::CharacterController>();
	info->m_HumanAnimator = root->GetComponent<HumanAnimator>();
	info->m_HumanController = controller;
	info->m_HumanBrain = controller->MemorySpecific()->HumanBrain;
	info->m_StartPosition = inStartTransform.Position();
	info->m_Direction = inStartTransform.Forward();
	if (m_EndTransitionDetector)
	{
		info->m_TraversingOppositeDirection = &inStartTransform != &m_StartTransitionDetector->Holder();
		info->m_EndPosition =
		    (info->m_TraversingOppositeDirection ? m_StartTransitionDetector : m_EndTransitionDetector)
		        ->Holder()
		        .Position();
	}
	m_TraversingInfos.push_back(info);
	StartTask(RunTraverse(info));
	return info->m_TraversingInfoClient;
}

engine::Task AnimatorLink::RunTraverse(InfoHandle inInfo)
{
	co_await engine::NextFrame();
	if (inInfo->m_AIAgentPath)
	{
		inInfo->m_AIAgentPath->SetTraversingInfo(inInfo->m_TraversingInfoClient);
		co_await Traverse(inInfo);
	}
	std::erase(m_TraversingInfos, inInfo);
	if (inInfo->m_AIAgentPath)
	{
		inInfo->m_AIAgentPath->SetTraversingInfo(nullptr);
		inInfo->m_TraverseFinishedCallback(*inInfo->m_AIAgentPath, inInfo->m_WantToRun);
	}
}

void AnimatorLink::StopTraverse(AIAgentPath& inAgent)
{
	for (const InfoHandle& info : m_TraversingInfos)
	{
		if (info->m_AIAgentPath == &inAgent)
		{
			info->m_WantToRun = false;
		}
	}
	std::erase_if(m_TraversingInfos, [](const InfoHandle& inInfo) { return !inInfo->m_WantToRun; });
}

bool AnimatorLink::HasToEnd(const TraversingInfo& inInfo)
{
	return !inInfo.m_WantToRun || !inInfo.m_TraversingInfoClient->m_WantToRun || !inInfo.m_HumanBrain ||
	       !inInfo.m_HumanBrain->IsActive() || !inInfo.m_BrainRootTransform || !inInfo.m_HumanAnimator ||
	       inInfo.m_HumanAnimator->PartMovement()->Pose() != EnemyDefs::ActualHumanPosition::Standing;
}

bool AnimatorLink::CanStartTraverse(const TraversingInfo& inInfo, const Vector3& inStartDirection,
                                    float inAngleTolerance)
{
	return inInfo.m_CharacterController->IsGrounded() &&
	       engine::Dot(inStartDirection, inInfo.m_BrainRootTransform->Forward()) >= std::cos(inAngleTolerance);
}

void AnimationLink::Describe(engine::TypeDescription& outType)
{
	AnimatorLink::Describe(outType);
	outType.Field("m_TransitionCostMultiplier", &AnimationLink::m_TransitionCostMultiplier);
	outType.Field("m_TransitionCostIncreaseDuration", &AnimationLink::m_TransitionCostIncreaseDuration);
	outType.Field("m_TransitionBlockDuration", &AnimationLink::m_TransitionBlockDuration);
}

// The first agent to query an idle link pays no extra cost until the link is idle again.
float AnimationLink::GetConnectionCostMultiplier(int inOwnerID)
{
	const double now = engine::Time::Now();
	const auto left = static_cast<float>((m_TransitionCostDecayTimeStamp - now) / m_TransitionCostIncreaseDuration);
	const float busy = engine::Clamp01(left * left * left * left * left);
	float result = 1.0f;
	if (busy <= 0.0f)
	{
		m_LastTransitionerID = inOwnerID;
	}
	else if (inOwnerID != m_LastTransitionerID)
	{
		result = m_ActualTransitionCostMultiplier = engine::Lerp(1.0f, m_ActualTransitionCostMultiplier, busy);
	}
	m_ActualTransitionCostMultiplier =
	    std::clamp(m_ActualTransitionCostMultiplier * m_TransitionCostMultiplier, 0.0f, MAX_CROSSING_COST);
	m_TransitionCostDecayTimeStamp = now + m_TransitionCostIncreaseDuration;
	return result;
}

bool AnimationLink::IsReadyForStartTraversing() const
{
	return engine::Time::Now() > m_NextTransitionTimeStamp;
}

engine::Task AnimationLink::Traverse(InfoHandle inInfo)
{
	HandleSetup(*inInfo);
	BarAnimationState state = BarAnimationState::PreparingBar;
	while (!HasToEnd(*inInfo) && !HandleTraversing(*inInfo, state))
	{
		co_await engine::NextFrame();
	}
	if (inInfo->m_BrainRootTransform && inInfo->m_HumanBrain)
	{
		Release(*inInfo);
	}
}

bool AnimationLink::HandleTraversing(TraversingInfo& ioInfo, BarAnimationState& ioState)
{
	switch (ioState)
	{
	case BarAnimationState::PreparingBar:
		if (HandlePreparing(ioInfo) && IsReadyForStartTraversing())
		{
			ioState = BarAnimationState::StartBar;
			ioInfo.m_AIAgentPath->ForceValidatePathPoint(1.0f);
			m_NextTransitionTimeStamp = engine::Time::Now() + m_TransitionBlockDuration;
		}
		break;
	case BarAnimationState::StartBar:
		ioState = HandleStartBar(ioInfo) ? BarAnimationState::BarAnimation : ioState;
		break;
	case BarAnimationState::BarAnimation:
		ioState = HandleBar(ioInfo) ? BarAnimationState::BackOnGround : ioState;
		break;
	case BarAnimationState::BackOnGround:
		return true;
	}
	if (ioInfo.m_WantRestart)
	{
		ioInfo.m_WantRestart = false;
		ioState = BarAnimationState::PreparingBar;
	}
	return false;
}

namespace
{

struct BarAnimationInfo final : TraversingInfo
{
	bool m_IsAnimationFinished = false;

	void HandleObstacleState(ReactionDefs::AnimatorStateProgress inProgress)
	{
		m_IsAnimationFinished = inProgress == ReactionDefs::AnimatorStateProgress::Ended;
	}
};

} // namespace

void BarAnimationLink::Describe(engine::TypeDescription& outType)
{
	AnimationLink::Describe(outType);
	outType.Field("m_BarID", &BarAnimationLink::m_BarID);
	outType.Field("m_AngleTolerance", &BarAnimationLink::m_AngleTolerance);
}

void BarAnimationLink::HandleEnabled()
{
	AnimationLink::HandleEnabled();
	g_Bars.push_back(this);
}

void BarAnimationLink::HandleDisabled()
{
	std::erase(g_Bars, this);
	AnimationLink::HandleDisabled();
}

const BarAnimationLink* BarAnimationLink::FindAt(const Vector3& inPosition)
{
	constexpr float HALF_OF_BAR = 0.23f; // half the fraction of the path above the bar
	constexpr float HALF_WIDTH = 0.8f;   // metres
	for (const BarAnimationLink* bar : g_Bars)
	{
		const Vector3 way = bar->EndPoint() - bar->StartPoint();
		const Vector3 passed = inPosition - bar->StartPoint();
		const float share = engine::Dot(passed, way) / way.SquaredLength();
		if (std::abs(share - 0.5f) < HALF_OF_BAR && (passed - way * share).Length() < HALF_WIDTH)
		{
			return bar;
		}
	}
	return nullptr;
}

int BarAnimationLink::GetVaultObstacleAt(const Vector3& inPosition)
{
	constexpr int VAULTING_OFFSET = 2; // added to the bar's ID
	const BarAnimationLink* bar = FindAt(inPosition);
	return bar != nullptr ? bar->m_BarID + VAULTING_OFFSET : 0;
}

float BarAnimationLink::GetRemainingVaultDistance(const Vector3& inPosition, const Vector3& inMove)
{
	const BarAnimationLink* bar = FindAt(inPosition);
	if (bar == nullptr)
	{
		return 0.0f;
	}
	const bool isForward = engine::Dot(inMove, bar->EndPoint() - bar->StartPoint()) > 0.0f;
	return engine::Distance(inPosition, isForward ? bar->EndPoint() : bar->StartPoint());
}

AnimatorLink::InfoHandle BarAnimationLink::CreateTraversingInfo()
{
	return std::make_shared<BarAnimationInfo>();
}

bool BarAnimationLink::HandlePreparing(TraversingInfo& ioInfo)
{
	// The body turns on the spot.
	ioInfo.m_TraversingInfoClient->m_CanMove = false;
	auto& script = ioInfo.m_HumanBrain->HumanMemory().Script;
	script.ScriptOverride = true;
	script.IsBarAnimationRunning = true;
	script.BarEndPosition = ioInfo.m_EndPosition;
	script.LookDirection = ioInfo.m_Direction;
	return CanStartTraverse(ioInfo, ioInfo.m_Direction, m_AngleTolerance);
}

bool BarAnimationLink::HandleStartBar(TraversingInfo& ioInfo)
{
	auto& info = static_cast<BarAnimationInfo&>(ioInfo);
	info.m_StartPosition = info.m_BrainRootTransform->Position();
	PartScript& animation = *info.m_HumanAnimator->PartScript();
	animation.OnObstacleStateChanged.Add(&info, &BarAnimationInfo::HandleObstacleState);
	animation.SetObstacle(m_BarID);
	info.m_CharacterController->SetEnabled(false);
	info.m_HumanBrain->HumanMemory().Script.LookDirection = {};
	return true;
}

bool BarAnimationLink::HandleBar(TraversingInfo& ioInfo)
{
	if (static_cast<BarAnimationInfo&>(ioInfo).m_IsAnimationFinished)
	{
		Release(ioInfo);
		return true;
	}
	ioInfo.m_BrainRootTransform->SetPosition(engine::Lerp(ioInfo.m_StartPosition, ioInfo.m_EndPosition,
	                                                      ioInfo.m_HumanAnimator->PartScript()->TraverseProgress()));
	return false;
}

void BarAnimationLink::Release(TraversingInfo& ioInfo)
{
	if (ioInfo.m_HumanAnimator)
	{
		PartScript& animation = *ioInfo.m_HumanAnimator->PartScript();
		animation.OnObstacleStateChanged.Remove(&static_cast<BarAnimationInfo&>(ioInfo),
		                                        &BarAnimationInfo::HandleObstacleState);
		animation.SetObstacle(0);
	}
	ioInfo.m_CharacterController->SetEnabled(true);
	auto& script = ioInfo.m_HumanBrain->HumanMemory().Script;
	script.ScriptOverride = false;
	script.IsBarAnimationRunning = false;
	script.LookDirection = {};
	ioInfo.m_TraversingInfoClient->m_CanMove = false;
}

bool FallLink::IsFallingAt(const Vector3& inPosition)
{
	// Replicated positions may be slightly below the ground.
	constexpr Vector3 ABOVE_FEET{0.0f, 0.5f, 0.0f};
	constexpr float MAX_FALL = 50.0f;
	const auto ground =
	    engine::PhysicsWorld::Raycast({inPosition + ABOVE_FEET, -Vector3::Up()}, MAX_FALL, Physics::StaticObjects);
	return ground && ground->Distance > 1.0f + ABOVE_FEET.Y;
}

engine::Task FallLink::Traverse(InfoHandle inInfo)
{
	TraversingInfo& info = *inInfo;
	TraversingInfoClient& client = *info.m_TraversingInfoClient;
	// Walks over the edge.
	while (!HasToEnd(info) && info.m_CharacterController->IsGrounded())
	{
		client.m_CanMove = true;
		client.m_Velocity = m_Forward * info.m_AIAgentPath->MaxSpeed();
		client.m_Direction = m_Forward;
		co_await engine::NextFrame();
	}
	const double fall = engine::Time::Now() + SECONDS_BEFORE_FALLING;
	while (!HasToEnd(info) && engine::Time::Now() <= fall)
	{
		co_await engine::NextFrame();
	}
	if (!HasToEnd(info))
	{
		info.m_HumanAnimator->PartScript()->SetFalling(true);
		co_await engine::NextFrame();
	}
	while (!HasToEnd(info) && IsFallingAt(info.m_BrainRootTransform->Position()))
	{
		co_await engine::NextFrame();
	}
	client.m_CanMove = false;
	if (info.m_HumanAnimator)
	{
		info.m_HumanAnimator->PartScript()->SetFalling(false);
	}
	const double landed = engine::Time::Now() + SECONDS_AFTER_LANDING;
	while (!HasToEnd(info) && engine::Time::Now() <= landed)
	{
		co_await engine::NextFrame();
	}
	// A running body lands beyond the end of the link, and its path would lead back there.
	if (info.m_AIAgentPath)
	{
		info.m_AIAgentPath->SearchAgain();
	}
}
