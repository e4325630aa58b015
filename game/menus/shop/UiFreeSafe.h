#pragma once

#include <functional>

// The free safes that wait in the menu.
// STAND-IN: nobody can open one yet.
class UiFreeSafe
{
public:
	static void TryOpenFreeSafe(const std::function<void()>& /*inOnSuccess*/) {}
};
