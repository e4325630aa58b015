#pragma once

#include "engine/core/Component.h"

// Component that belongs to one sector of a level, and is switched on and off with it.
class SectorComponent : public engine::Component
{
};
