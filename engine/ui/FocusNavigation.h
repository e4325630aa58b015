#pragma once

namespace engine
{

class Selectable;

// Steers the screens by arrow keys and gamepad: where they begin, how they go on, and where they come back to.
namespace FocusNavigation
{

// What is selected, if it can be steered.
Selectable* SelectedElement();
// Whether a key or the gamepad steered last, and not a pointer.
bool ShowsSelection();
void HideSelection();

// For the event system alone, once a frame.
void Step();

} // namespace FocusNavigation

} // namespace engine
