#pragma once

#include "game/settings/controls/ActionControlType.h"

namespace engine
{
class Image;
}

// Shows or hides touch buttons, depending on whether they can be used.
namespace TouchButtonLook
{

// Returns the background of that action's button, or nullptr on a device without touch controls.
engine::Image* Find(Settings::ActionControlType inAction);
void SetUsable(engine::Image& outPlate, bool inIsUsable);

} // namespace TouchButtonLook

class ButtonImageUtilities
{
public:
	// Makes a button's background faint, or invisible if the button can't be used.
	static void SetButtonImageAlpha(engine::Image& outImage, bool inCanUse);
};
