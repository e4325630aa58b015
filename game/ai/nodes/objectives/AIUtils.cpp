#include "game/ai/nodes/objectives/AIUtils.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/RepeatableRandomNumberGenerator.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/defs/match/GameMode.h"
#include "game/match/heist/Drill.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace
{

using engine::Vector3;

constexpr double KEEP_IN_ROOKIE_TIME = 10.0;
constexpr double SUPPRESS_ROOKIE_TIME = 30.0;
constexpr Vector3 SNAP_REACH{1.0f, 2.0f, 1.0f};
constexpr float ENEMY_AT_DRILL2 = 3.0f; // squared metres

} // namespace

Vector3 AIUtils::GetNewMoveToStopPosition(const HumanMemory& inHumanMemory, float inStepForwardScaleKoef)
{
	if (inHumanMemory.Script.IsBarAnimationRunning)
	{
		return inHumanMemory.Script.BarEndPosition; // otherwise the character might climb back
	}
	const Vector3 me = RootPositionOf(inHumanMemory);
	if (inHumanMemory.HumanResources != nullptr)
	{
		// Keeps a destination that is close already. Otherwise repeated calls while the body stops would make it step
		// to and fro.
		const Vector3 goal = inHumanMemory.HumanResources->MovePosition.GetValue();
		if (!(goal == Vector3::Zero()) && engine::Distance(goal, me) <= inStepForwardScaleKoef)
		{
			return goal;
		}
	}
	const Vector3 velocity =
	    inHumanMemory.CharacterController ? inHumanMemory.CharacterController->Velocity() : Vector3::Zero();
	return me + velocity.Normalized() * inStepForwardScaleKoef;
}

void AIUtils::MoveToStop(const HumanMemory& inHumanMemory, const INode& inOwner, float inStepForwardScaleKoef)
{
	if (inHumanMemory.HumanResources != nullptr)
	{
		inHumanMemory.HumanResources->MovePosition.TryToSetResourceTo(
		    GetNewMoveToStopPosition(inHumanMemory, inStepForwardScaleKoef), &inOwner);
	}
}

bool AIUtils::IsItMe(const HumanMemory& inHumanMemory, const HumanBrain& inBrain)
{
	return inBrain.GetID().ID == inHumanMemory.AI_ID.ID;
}

std::vector<HumanBrain*> AIUtils::GetBrains(MultiplayerDefs::Side inSide, bool inTakeFriendlies)
{
	std::vector<HumanBrain*> brains;
	if (const BrainManager* manager = BrainManager_Component::Instance())
	{
		for (BasicBrain* brain : manager->GetBrainList())
		{
			auto* const human = dynamic_cast<HumanBrain*>(brain);
			if (human != nullptr && (human->Side == inSide) == inTakeFriendlies)
			{
				brains.push_back(human);
			}
		}
	}
	return brains;
}

bool AIUtils::IsAnyOfBrainsNearSafe(const HumanMemory& inHumanMemory, float inThreshold, const Drill& inDrill,
                                    bool inFriendlies)
{
	if (!inHumanMemory.HumanBrain)
	{
		return false;
	}
	const Vector3 drill = inDrill.Holder().Position();
	const std::vector<HumanBrain*> brains = GetBrains(inHumanMemory.HumanBrain->Side, inFriendlies);
	return std::any_of(brains.begin(), brains.end(), [&](const HumanBrain* inBrain) {
		return inBrain->IsAlive() && inBrain->Type != GameDefs::EnemyType::TripMine &&
		       inBrain->Type != GameDefs::EnemyType::Drone && !IsItMe(inHumanMemory, *inBrain) &&
		       inBrain->HumanMemory().RootTransform &&
		       engine::Distance(RootPositionOf(inBrain->HumanMemory()), drill) < inThreshold;
	});
}

bool AIUtils::IsAnyOfBrainsFromAllSidesNearSafe(const HumanMemory& inHumanMemory, const Drill& inDrill,
                                                float inThreshold)
{
	return IsAnyOfBrainsNearSafe(inHumanMemory, inThreshold, inDrill, true) ||
	       IsAnyOfBrainsNearSafe(inHumanMemory, inThreshold, inDrill, false);
}

void AIUtils::SetNextTimeStamp(Resource<double>& ioResource, const INode& inOwner, int inTimeMin, int inTimeMax,
                               float inAddition)
{
	const int seconds = RepeatableRandomNumberGenerator::RandomRange(inTimeMin, inTimeMax);
	ioResource.TryToSetResourceTo(engine::Time::Now() + seconds + inAddition, &inOwner);
}

bool AIUtils::HasTimeStampPassed(Resource<double>& ioResource, const INode& inOwner)
{
	constexpr double NOT_SET = -1.0;
	if (ioResource.GetValue() != NOT_SET && engine::Time::Now() < ioResource.GetValue())
	{
		return false;
	}
	ioResource.TryToSetResourceTo(NOT_SET, &inOwner);
	return true;
}

bool AIUtils::IsUnderFire(const HumanResources& inResources)
{
	constexpr double UNDER_FIRE_SECONDS = 3.0; // seconds
	const double last = std::max(inResources.HurtTimeStamp.GetValue(), inResources.ShotPassedTimeStamp.GetValue());
	return last >= 0.0 && engine::Time::Now() - last < UNDER_FIRE_SECONDS;
}

bool AIUtils::HasJustSeenEnemy(const HumanResources& inResources, double inSeconds)
{
	const double seen = inResources.EnemySeenTimeStamp.GetValue();
	return seen >= 0.0 && engine::Time::Now() - seen < inSeconds;
}

bool AIUtils::IsReloadingInOpen(const HumanResources& inResources)
{
	return inResources.IsReloading.GetValue() && !inResources.IsInCover.GetValue();
}

std::vector<Vector3> AIUtils::CircleAroundVector3(const Vector3& inPosition, float inRadius, float inStep)
{
	std::vector<Vector3> points;
	for (float angle = 0.0f; angle < 2.0f * std::numbers::pi_v<float> - 0.0001f; angle += inStep)
	{
		points.push_back(inPosition + Vector3{std::cos(angle), 0.0f, std::sin(angle)} * inRadius);
	}
	return points;
}

std::vector<Vector3> AIUtils::SnapToNavmesh(const std::vector<Vector3>& inPositions)
{
	std::vector<Vector3> points;
	const engine::NavigationMesh* const mesh = engine::Navigation::Mesh();
	for (std::size_t i = 0; mesh != nullptr && i < inPositions.size(); ++i)
	{
		if (const auto point = mesh->FindNearest(inPositions[i], SNAP_REACH))
		{
			points.push_back(point->Position);
		}
	}
	return points;
}

std::vector<Vector3> AIUtils::GetPositionsAroundOnNavmesh(const Vector3& inPosition, float inRadius,
                                                          float inCircleAroundPointCount)
{
	return SnapToNavmesh(
	    CircleAroundVector3(inPosition, inRadius, std::numbers::pi_v<float> / inCircleAroundPointCount));
}

Vector3 AIUtils::GetFurthestNonObstructedPoint(const HumanMemory& inHumanMemory, const Vector3& inTargetPosition,
                                               float inYOffset, const std::vector<Vector3>& inPositions,
                                               float inForceRaycastDistanceThreshold)
{
	float longest = std::numeric_limits<float>::lowest();
	Vector3 result;
	const Vector3 me = RootPositionOf(inHumanMemory);
	for (const Vector3& position : inPositions)
	{
		const Vector3 eye = position + Vector3::Up() * inYOffset;
		const float distance = engine::Distance(inTargetPosition, eye);
		if (distance > longest && (engine::Distance(me, position) <= inForceRaycastDistanceThreshold ||
		                           HasLineOfSight(eye, inTargetPosition, SIGHT_LAYERS, 0.005f)))
		{
			longest = distance;
			result = position;
		}
	}
	return result;
}

bool AIUtils::RookieThrottle::MustGiveUp(float inRookieProbability)
{
	if (!GameDefs::GameMode::IsRookieGame())
	{
		return false;
	}
	const double now = engine::Time::Now();
	if (LossTimestamp >= 0.0 && now - LossTimestamp >= SUPPRESS_ROOKIE_TIME)
	{
		LossTimestamp = -1.0;
	}
	if (WinTimestamp < 0.0)
	{
		const bool mayBegin = LossTimestamp < 0.0 && engine::Random::Range(0.0f, 100.0f) <= inRookieProbability;
		WinTimestamp = mayBegin ? now : WinTimestamp;
		return !mayBegin;
	}
	if (now - WinTimestamp > KEEP_IN_ROOKIE_TIME)
	{
		WinTimestamp = -1.0;
		LossTimestamp = now;
		return true;
	}
	return false;
}

bool AIUtils::IsEnemyAtDrill(const HumanMemory& inHumanMemory, const Drill& inDrill)
{
	const BasicBrain* const enemy = inHumanMemory.Targets.RecommendedTarget.Get();
	if (enemy == nullptr || !enemy->Memory().RootTransform)
	{
		return false;
	}
	const Vector3 me = RootPositionOf(inHumanMemory);
	const Vector3 drill = inDrill.Holder().Position();
	const Vector3 place = RootPositionOf(enemy->Memory());
	return (place - drill).SquaredLength() <= ENEMY_AT_DRILL2 &&
	       engine::Dot((place - me).Normalized(), (drill - me).Normalized()) > 0.0f;
}

bool AIUtils::CheckECMJammer(const HumanMemory& inHumanMemory)
{
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	if (mode == nullptr || !inHumanMemory.HumanBrain)
	{
		return false;
	}
	const MultiplayerDefs::Side side = inHumanMemory.HumanBrain->Side;
	return (side == MultiplayerDefs::Side::SideRed && mode->IsRedJammed()) ||
	       (side == MultiplayerDefs::Side::SideBlue && mode->IsBlueJammed());
}

float AIMathUtils::MapRange2Range(float inInput, float inInputStart, float inInputEnd, float inOutputStart,
                                  float inOutputEnd)
{
	return (inInput - inInputStart) * (inOutputEnd - inOutputStart) / (inInputEnd - inInputStart) + inOutputStart;
}

std::vector<Vector3> AIMathUtils::GetCircleLine2DIntersection(const Vector3& inCenter, const Vector3& inOrigin,
                                                              const Vector3& inTarget, float inRadius)
{
	std::vector<Vector3> points;
	const Vector3 zero = Vector3::Zero();
	if (inCenter == zero || inOrigin == zero || inTarget == zero || inRadius == 0.0f)
	{
		return points;
	}
	const Vector3 way = (inTarget - inOrigin) / engine::Distance(inTarget, inOrigin);
	const Vector3 toCenter = inCenter - inOrigin;
	const float along = toCenter.X * way.X + toCenter.Z * way.Z;
	const auto pointAt = [&](float inDistance) {
		return Vector3{inOrigin.X + way.X * inDistance, 0.0f, inOrigin.Z + way.Z * inDistance};
	};
	const float aside = engine::Distance(pointAt(along), {inCenter.X, 0.0f, inCenter.Z});
	if (inRadius > aside)
	{
		const float half = std::sqrt(inRadius * inRadius - aside * aside);
		points = {pointAt(along - half), pointAt(along + half)};
	}
	else if (inRadius == aside)
	{
		points = {pointAt(along)};
	}
	return points;
}

float AIMathUtils::GetSquaredDistanceFromClosestPoints(const Vector3& inOrigin, const std::vector<Vector3>& inPoints)
{
	float shortest = std::numeric_limits<float>::max();
	for (const Vector3& point : inPoints)
	{
		shortest = std::min(shortest, (point - inOrigin).SquaredLength());
	}
	return shortest;
}
