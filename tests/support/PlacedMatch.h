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

// A match in the bank that begins its first round as soon as everybody is there.
namespace PlacedMatch
{

// Beside the bank, where nothing stands in the way.
inline constexpr engine::Vector3 ALLEY{35.0f, 0.0f, 62.0f};

// The server's part, until so many players stand in the alley. Within a second nobody chooses: they get their first
// character. The bots keep still until the next round.
void RunUntilPlaced(Board& outBoard, int inPlayerCount, int inSecondsToChoose = 1);
// The same after a change to everything that the players may choose from.
void RunUntilPlaced(Board& outBoard, int inPlayerCount, const std::function<void(ClassBuild&)>& inChange);
// The same with that ability for every player.
void RunUntilPlaced(Board& outBoard, int inPlayerCount, AbilityType inAbility, const AbilityCustomData& inFigures);

// So that they change nothing. They wake up with each round.
void KeepBotsStill();

// Of the player with that name, on any peer; none before it is there.
engine::SceneObject* FindBody(const std::string& inName);

// On the server: a bot among Anna's enemies, whom nothing kills.
engine::SceneObject& FindTarget();

// A player's part. The key is another one when the way leads through a relay, the hash that of another build. Boris
// plays on the other side.
ScriptedClient& Join(const Board& inBoard, const std::string& inName, const std::string& inPortKey = "port",
                     const std::string& inHash = {});

} // namespace PlacedMatch
