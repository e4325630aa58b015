#pragma once

#include "engine/core/Component.h"

// The health of a whole human.
class HumanStatus : public engine::Component
{
};

// The health of a player.
class PlayerStatus : public HumanStatus
{
};
