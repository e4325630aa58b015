#include "unused/menus/widgets/ButtonUtils.h"

#include "engine/ui/Selectable.h"

void Ui::ButtonUtils::ColorizeButtons(const std::vector<engine::Ref<engine::Button>>& inButtons, int inSelected,
                                      const engine::Color& inNormal, const engine::Color& inHighlighted)
{
	for (std::size_t i = 0; i < inButtons.size(); ++i)
	{
		engine::StateColors colors = inButtons[i]->Colors();
		colors.Normal = static_cast<int>(i) == inSelected ? inHighlighted : inNormal;
		colors.Highlighted = colors.Normal;
		inButtons[i]->SetColors(colors);
	}
}
