#pragma once

#include "game/settings/controls/ActionControlType.h"

namespace engine
{
class Image;
}

// Buttons for thumbs as the display shows them: there while they can be used.
namespace TouchButtonLook
{

// The plate of that action's button; none on a device without touch controls.
engine::Image* Find(Settings::ActionControlType inAction);
void SetUsable(engine::Image& outPlate, bool inIsUsable);

} // namespace TouchButtonLook
