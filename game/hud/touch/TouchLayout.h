#pragma once

namespace engine
{
class UiRect;
}

namespace Settings
{
class TouchControlDescriptor;
}

namespace InputSystem::TouchControls::TouchLayout
{

// Puts a control of the screen where the player's layout has it; one that is hidden from the layout keeps its place.
void Place(engine::UiRect& outRect, const Settings::TouchControlDescriptor& inDescriptor);

} // namespace InputSystem::TouchControls::TouchLayout
