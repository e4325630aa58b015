#pragma once

#include "engine/core/Task.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Label;
class SceneObject;
} // namespace engine

namespace MultiplayerDefs
{
enum class Side : int;
}

// What every screen on which characters are chosen says and does about the round before which it stands.
namespace SelectionRound
{

std::string GetRound();       // "ROUND 2"; without a number in a casual match
std::string GetRoundName();   // the same, or what a casual match calls it
std::string GetRoundNumber(); // "1" or "2"; empty without a match
std::string GetTimerText();   // "ROUND 2 STARTS IN"

// The text in capitals; the key itself when there is none.
std::string Upper(const std::string& inKey);

// "7", "6" and so on, a second each, and after "0" what is to happen then. A later countdown with the same id ends it.
engine::Task Countdown(engine::Ref<engine::Label> outText, int inSeconds, std::shared_ptr<int> ioTaskID,
                       std::function<void()> inAtEnd);

// Of a player's builds: the heisters' stand first.
std::size_t BuildIndex(MultiplayerDefs::Side inSide, int inIndex);

// The chosen character says something, to the local player alone.
void Speak(PlayerDefs::PlayerCharacter inCharacter);
// Tells the server; a failure is logged.
void SendRequest(int inIndex);

void SetActive(const std::vector<engine::Ref<engine::SceneObject>>& outObjects, bool inIsActive);

} // namespace SelectionRound
