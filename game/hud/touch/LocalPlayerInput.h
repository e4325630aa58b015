#pragma once

#include "engine/core/Task.h"

// Adds the input of the human player at this machine: mouse and keys or, on mobile devices, the touch controls.
void AddLocalPlayerInput();

// Shows sticks and buttons on the screen while the player is in a running match.
engine::Task ShowTouchControls();
