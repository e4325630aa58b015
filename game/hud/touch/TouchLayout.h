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

// Applies the position and size of the player's layout to a touch control. Controls that are hidden from the layout
// settings stay as they are.
void Place(engine::UiRect& outRect, const Settings::TouchControlDescriptor& inDescriptor);

} // namespace InputSystem::TouchControls::TouchLayout
