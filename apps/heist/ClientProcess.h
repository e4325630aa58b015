#pragma once

#include "engine/frame/Frame.h"

class MatchReporter;
class Options;

namespace engine
{
struct WindowOptions;
}

// The steps of a client process, in this order.
namespace ClientProcess
{

constexpr const char* NO_DISPLAY = "The game needs a display: neither DISPLAY nor WAYLAND_DISPLAY names one";

// Sets the player's folder and name, and the backend or match server to use. Returns whether the player has an account.
bool ChooseServer(const Options& inOptions);
// Returns false if the login of a player with an account can't be stored, and shows the reason.
bool CanStoreLogin();
// Opens a window, by default in the mode of the last one. Returns false if this fails, and shows the reason.
bool OpenWindow(const Options& inOptions, engine::WindowOptions inWindow);
// Returns a component on the player's object, which survives scene loads.
MatchReporter& CreatePlayer();
// Lets a person play with the devices of this machine.
void ConnectInputDevices();
// Loads the first scene: the login, or the lobby of a server without a backend.
void EnterGame(MatchReporter& outPlayer, bool inHasAccount);
// Runs the game until the player quits. Returns the exit status.
int Play(double inFramesPerSecond, double inSpeed, engine::Frame::TimeStep inTimeStep);

} // namespace ClientProcess
