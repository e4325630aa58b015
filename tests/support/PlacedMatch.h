#pragma once

#include "engine/maths/Vector.h"

#include <functional>
#include <string>

namespace engine
{
class SceneObject;
}

class Board;
class ScriptedClient;
struct ClassBuild;
enum class AbilityType : int;
struct AbilityCustomData;

// A match in the bank whose first round begins as soon as all players have joined.
namespace PlacedMatch
{

// Beside the bank, without obstacles.
inline constexpr engine::Vector3 ALLEY{35.0f, 0.0f, 62.0f};

// Runs the server until the players stand in the alley. With one second to choose, they get their first character. The
// bots stand still until the next round.
void RunUntilPlaced(Board& outBoard, int inPlayerCount, int inSecondsToChoose = 1);
// inChange edits all builds that the players can choose.
void RunUntilPlaced(Board& outBoard, int inPlayerCount, const std::function<void(ClassBuild&)>& inChange);
// Gives this ability to all players.
void RunUntilPlaced(Board& outBoard, int inPlayerCount, AbilityType inAbility, const AbilityCustomData& inFigures);

// Stops the bots' brains, so that the bots don't interfere. The brains start again with each round.
void StopBotBrains();

// Returns the character of a player on any peer, or nullptr if it doesn't exist yet.
engine::SceneObject* FindBody(const std::string& inName);

// On the server: returns a bot among Anna's enemies and makes it invulnerable.
engine::SceneObject& FindTarget();

// Joins as a player; Boris plays on the other side. inPortKey names another port if the connection goes through a
// relay, and inHash is the hash of another build.
ScriptedClient& Join(const Board& inBoard, const std::string& inName, const std::string& inPortKey = "port",
                     const std::string& inHash = {});

} // namespace PlacedMatch
