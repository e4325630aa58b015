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

// Marks the selected one of a row, in rest as well as under the pointer. A number outside the row marks none.
void ColorizeButtons(const std::vector<engine::Ref<engine::Button>>& inButtons, int inSelected,
                     const engine::Color& inNormal, const engine::Color& inHighlighted);

} // namespace Ui::ButtonUtils
