#include "engine/core/ComponentType.h"

// Marks a grid of selectable items.
class UiSelectionGrid final : public engine::Component
{
};

// Marks an item of a UiSelectionGrid.
class UiSelectionItem final : public engine::Component
{
};

namespace
{

const engine::Registration<UiSelectionGrid> UI_SELECTION_GRID("UiSelectionGrid");
const engine::Registration<UiSelectionItem> UI_SELECTION_ITEM("UiSelectionItem");

} // namespace
