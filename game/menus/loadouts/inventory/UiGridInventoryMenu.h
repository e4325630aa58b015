#pragma once

#include <cstddef>

// The inventory's cards.
// STAND-IN: there are none, so none can be selected.
class UiGridInventoryMenu
{
public:
	static void SetSelectedItem(std::nullptr_t) {}
};
