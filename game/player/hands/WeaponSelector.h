#pragma once

#include "engine/core/Component.h"

// The first-person weapons of a player, and which of them is in its hands.
class WeaponSelector : public engine::Component
{
};
