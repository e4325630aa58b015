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

// Shared helpers of behaviour nodes.
namespace AIUtils
{

// Sets a destination a short step ahead, where the body comes to a stop.
void MoveToStop(const HumanMemory& inHumanMemory, const INode& inOwner, float inStepForwardScaleKoef);
engine::Vector3 GetNewMoveToStopPosition(const HumanMemory& inHumanMemory, float inStepForwardScaleKoef);

bool IsItMe(const HumanMemory& inHumanMemory, const HumanBrain& inBrain);
// Returns the humans of that side, or those of all other sides.
std::vector<HumanBrain*> GetBrains(MultiplayerDefs::Side inSide, bool inTakeFriendlies);
// Whether a living character other than this one is near the drill: a teammate, or with inFriendlies == false an
// opponent.
bool IsAnyOfBrainsNearSafe(const HumanMemory& inHumanMemory, float inThreshold, const Drill& inDrill,
                           bool inFriendlies);
bool IsAnyOfBrainsFromAllSidesNearSafe(const HumanMemory& inHumanMemory, const Drill& inDrill, float inThreshold);

// Sets the timestamp to now plus a random number of whole seconds, from inTimeMin to below inTimeMax, plus inAddition.
void SetNextTimeStamp(Resource<double>& ioResource, const INode& inOwner, int inTimeMin, int inTimeMax,
                      float inAddition = 0.0f);
// Whether the time stamp isn't set or has passed. Clears it if it has passed.
bool HasTimeStampPassed(Resource<double>& ioResource, const INode& inOwner);
// Whether the character was hit or narrowly missed in the last seconds.
bool IsUnderFire(const HumanResources& inResources);
// Whether the character has seen an enemy whom it could shoot, at most inSeconds ago.
bool HasJustSeenEnemy(const HumanResources& inResources, double inSeconds);
bool IsReloadingInOpen(const HumanResources& inResources);

std::vector<engine::Vector3> CircleAroundVector3(const engine::Vector3& inPosition, float inRadius, float inStep);
// Returns points on a circle, snapped to the navigation mesh: at most twice inCircleAroundPointCount.
std::vector<engine::Vector3> GetPositionsAroundOnNavmesh(const engine::Vector3& inPosition, float inRadius,
                                                         float inCircleAroundPointCount);
// Leaves out positions without ground nearby.
std::vector<engine::Vector3> SnapToNavmesh(const std::vector<engine::Vector3>& inPositions);
// Returns the position farthest from the target with a line of sight to it, or zero. Positions within
// inForceRaycastDistanceThreshold of the character count without a line of sight.
engine::Vector3 GetFurthestNonObstructedPoint(const HumanMemory& inHumanMemory, const engine::Vector3& inTargetPosition,
                                              float inYOffset, const std::vector<engine::Vector3>& inPositions,
                                              float inForceRaycastDistanceThreshold);

// Handicap for bots in matches of beginners: they work only in short bursts. MustGiveUp returns true if the desire must
// give up now.
struct RookieThrottle
{
	double WinTimestamp = -1.0;
	double LossTimestamp = -1.0;

	bool MustGiveUp(float inRookieProbability); // percent
};

// Whether the character's enemy is close to the drill, with both in the same direction.
bool IsEnemyAtDrill(const HumanMemory& inHumanMemory, const Drill& inDrill);

// Whether the character's side is jammed.
bool CheckECMJammer(const HumanMemory& inHumanMemory);

} // namespace AIUtils

namespace AIMathUtils
{

// Maps linearly, without clamping.
float MapRange2Range(float inInput, float inInputStart, float inInputEnd, float inOutputStart, float inOutputEnd);
// Returns up to two intersections of a circle with the line through inOrigin and inTarget. Ignores heights; the results
// have height 0.
std::vector<engine::Vector3> GetCircleLine2DIntersection(const engine::Vector3& inCenter,
                                                         const engine::Vector3& inOrigin,
                                                         const engine::Vector3& inTarget, float inRadius);
// Returns the maximum float if there are no points.
float GetSquaredDistanceFromClosestPoints(const engine::Vector3& inOrigin,
                                          const std::vector<engine::Vector3>& inPoints);

} // namespace AIMathUtils
