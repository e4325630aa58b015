#pragma once

#include "game/ai/memory/Resource.h"

#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}

class BasicBrain;
class Drill;
class HumanBrain;
class HumanMemory;
class HumanResources;

// What many nodes do alike.
namespace AIUtils
{

// A short step ahead, in which the body comes to a stop.
void MoveToStop(const HumanMemory& inHumanMemory, const INode& inOwner, float inStepForwardScaleKoef);
engine::Vector3 GetNewMoveToStopPosition(const HumanMemory& inHumanMemory, float inStepForwardScaleKoef);

bool IsItMe(const HumanMemory& inHumanMemory, const HumanBrain& inBrain);
// Humans of that side of the match, or all the others.
std::vector<HumanBrain*> GetBrains(MultiplayerDefs::Side inSide, bool inTakeFriendlies);
// Somebody alive other than this character.
bool IsAnyOfBrainsNearSafe(const HumanMemory& inHumanMemory, float inThreshold, const Drill& inDrill,
                           bool inFriendlies);
bool IsAnyOfBrainsFromAllSidesNearSafe(const HumanMemory& inHumanMemory, const Drill& inDrill, float inThreshold);

// Now and so many whole seconds more, at least the minimum and less than the maximum.
void SetNextTimeStamp(Resource<double>& ioResource, const INode& inOwner, int inTimeMin, int inTimeMax,
                      float inAddition = 0.0f);
// Not set, or over; an old stamp is cleared.
bool HasTimeStampPassed(Resource<double>& ioResource, const INode& inOwner);
// Was hurt or nearly so just now, and looks for whoever did it.
bool IsUnderFire(const HumanResources& inResources);
// Somebody whom it could shoot.
bool HasJustSeenEnemy(const HumanResources& inResources, double inSeconds);
// Reloads in the open.
bool IsReloadingInOpen(const HumanResources& inResources);

std::vector<engine::Vector3> CircleAroundVector3(const engine::Vector3& inPosition, float inRadius, float inStep);
// Places on the ground all around, twice as many as the count at most.
std::vector<engine::Vector3> GetPositionsAroundOnNavmesh(const engine::Vector3& inPosition, float inRadius,
                                                         float inCircleAroundPointCount);
// None when the level has no ground within reach.
std::vector<engine::Vector3> SnapToNavmesh(const std::vector<engine::Vector3>& inPositions);
// The one farthest from the target from which the target can still be seen; zero when there is none.
engine::Vector3 GetFurthestNonObstructedPoint(const HumanMemory& inHumanMemory, const engine::Vector3& inTargetPosition,
                                              float inYOffset, const std::vector<engine::Vector3>& inPositions,
                                              float inForceRaycastDistanceThreshold);

// In a match of beginners bots do their work in short bursts only. True: the desire has to give up now.
struct RookieThrottle
{
	double WinTimestamp = -1.0;
	double LossTimestamp = -1.0;

	bool MustGiveUp(float inRookieProbability); // percent
};

// Its drill lies close to its enemy, in the same direction.
bool IsEnemyAtDrill(const HumanMemory& inHumanMemory, const Drill& inDrill);

// The side's bots see nothing at the moment.
bool CheckECMJammer(const HumanMemory& inHumanMemory);

} // namespace AIUtils

namespace AIMathUtils
{

// Not clamped.
float MapRange2Range(float inInput, float inInputStart, float inInputEnd, float inOutputStart, float inOutputEnd);
// On the ground, at height 0: none, one or two points of the line through the origin and the target.
std::vector<engine::Vector3> GetCircleLine2DIntersection(const engine::Vector3& inCenter,
                                                         const engine::Vector3& inOrigin,
                                                         const engine::Vector3& inTarget, float inRadius);
// The largest number there is without any points.
float GetSquaredDistanceFromClosestPoints(const engine::Vector3& inOrigin,
                                          const std::vector<engine::Vector3>& inPoints);

} // namespace AIMathUtils
