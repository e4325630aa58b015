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

// Shared by all character selection screens: the texts for the next round, the countdown and the choice.
namespace SelectionRound
{

std::string GetRound();       // "ROUND 2"; without a number in a casual match
std::string GetRoundName();   // "ROUND 2", or the name for casual matches
std::string GetRoundNumber(); // "1" or "2"; empty without a match
std::string GetTimerText();   // "ROUND 2 STARTS IN"

// Returns the text in upper case, or the key if it has no text.
std::string Upper(const std::string& inKey);

// Counts down to 0 once a second, then calls inAtEnd. inSeconds is the server's time for the selection. A later
// countdown with the same ioTaskID cancels it.
engine::Task Countdown(engine::Ref<engine::Label> outText, int inSeconds, std::shared_ptr<int> ioTaskID,
                       std::function<void()> inAtEnd);

// Returns the index in the list of a player's builds, which begins with the heisters'.
std::size_t BuildIndex(MultiplayerDefs::Side inSide, int inIndex);

// The chosen character says a voice line that only the local player hears.
void Speak(PlayerDefs::PlayerCharacter inCharacter);
// Sends the choice to the server. Logs a failure.
void SendRequest(int inIndex);

void SetActive(const std::vector<engine::Ref<engine::SceneObject>>& outObjects, bool inIsActive);

} // namespace SelectionRound
