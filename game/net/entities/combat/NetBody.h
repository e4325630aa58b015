#pragma once

#include "engine/maths/Vector.h"

namespace engine
{
class HitboxBody;
class SceneObject;
} // namespace engine

namespace MultiplayerDefs
{
enum class Team : int;
}

namespace TeamAIDefs
{
enum class Side : int;
}

class ObjectStatus;
class PlayerGameData;
struct PlayerToken;

// What the body of a player, a soldier or a deployed thing gets from its token.
namespace NetStateUtils
{

// The side of the things that a team deploys.
TeamAIDefs::Side GetAISide(MultiplayerDefs::Team inTeam);
// Of the object alone: what is below keeps its own.
void SetLayer(engine::SceneObject& outObject, const PlayerToken& inToken);
// A full shield, when there is a status. Gives back what the armour does to the speed.
float SetSPByArmor(const PlayerToken& inToken, ObjectStatus* outStatus);
// What armour and character together do to the running speed.
float RunSpeedModifier(const PlayerToken& inToken, float inSpeedFactor);
// On the server: the body can be hit by shots of the past, and all its parts pass their damage on to the player.
engine::HitboxBody* UpdateNetHitBoxes(const engine::SceneObject& inBody);
// Heavy units are as large as others see them.
void FitHitboxes(engine::HitboxBody& outHitboxes, int inWeaponID);
// Whether a body of that radius would bump into something on the way.
bool DoCapsuleCast(const engine::Vector3& inStart, const engine::Vector3& inDirection, float inDistance,
                   float inRadius);
// Whether a body of that size can stand there.
bool HasRoom(const engine::Vector3& inPlace, float inHeight, float inRadius);
// Whether the player could shoot or throw from there: nobody does through a wall.
bool IsShotOriginVisible(const PlayerGameData& inPlayer, const engine::Vector3& inPosition);
// The server's body follows a few steps behind its player: so long it may take until it looks round the same corner.
inline constexpr double MAX_BODY_DELAY = 0.25;

} // namespace NetStateUtils
