#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Shapes.h"

#include <vector>

namespace engine
{
class Button;
}

namespace Ui::ButtonUtils
{

// Highlights the selected button, also while the pointer is over it. An index out of range highlights none.
void ColorizeButtons(const std::vector<engine::Ref<engine::Button>>& inButtons, int inSelected,
                     const engine::Color& inNormal, const engine::Color& inHighlighted);

} // namespace Ui::ButtonUtils
