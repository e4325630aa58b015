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

// Set-up and checks for the bodies of players, bots and deployables.
namespace NetStateUtils
{

TeamAIDefs::Side GetAISide(MultiplayerDefs::Team inTeam);
// Sets the layer of the object itself, not of its children.
void SetLayer(engine::SceneObject& outObject, const PlayerToken& inToken);
// Returns the speed factor of the armour. Also fills the shield, unless outStatus is nullptr.
float SetSPByArmor(const PlayerToken& inToken, ObjectStatus* outStatus);
// The running speed factor of armour and character together.
float RunSpeedModifier(const PlayerToken& inToken, float inSpeedFactor);
// On the server: registers the hitboxes for lag compensation, and transfers damage from a player's body parts to the
// player. Returns nullptr if the body has no hitboxes.
engine::HitboxBody* UpdateNetHitBoxes(const engine::SceneObject& inBody);
// Scales the hitboxes to the larger models of heavy units.
void FitHitboxes(engine::HitboxBody& outHitboxes, int inWeaponID);
// Whether a body of that radius would hit an obstacle on the way.
bool DoCapsuleCast(const engine::Vector3& inStart, const engine::Vector3& inDirection, float inDistance,
                   float inRadius);
// Whether a body of that size can stand there.
bool HasRoom(const engine::Vector3& inPlace, float inHeight, float inRadius);
// Whether no wall stands between the player's eyes and this origin of a shot or throw.
bool IsShotOriginVisible(const PlayerGameData& inPlayer, const engine::Vector3& inPosition);
// Seconds by which the server's body may trail its player, who sees around a corner earlier.
inline constexpr double MAX_BODY_DELAY = 0.25;

} // namespace NetStateUtils
