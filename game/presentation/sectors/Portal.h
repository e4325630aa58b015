#pragma once

#include "engine/core/Component.h"

// An opening through which one sector of a level sees another. Every opening needs its closing.
// STAND-IN: levels have no sectors yet.
class Portal : public engine::Component
{
public:
	virtual void Open() = 0;
	virtual void Close() = 0;
};
