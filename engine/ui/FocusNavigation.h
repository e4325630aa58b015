#pragma once

namespace engine
{

class Selectable;

// Focus navigation by arrow keys and gamepad: where the focus starts on a screen, how it moves, and where it returns
// to.
namespace FocusNavigation
{

// Returns the selected element, or nullptr if it is disabled or not selectable.
Selectable* SelectedElement();
// Whether the player last used keys or the gamepad, not a pointer.
bool ShowsSelection();
void HideSelection();

// Called by the event system, once a frame.
void Step();

} // namespace FocusNavigation

} // namespace engine
