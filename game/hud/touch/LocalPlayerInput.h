#pragma once

// Adds the input of the human player at this machine: mouse and keys or, on mobile devices, the touch controls.
void AddLocalPlayerInput();
