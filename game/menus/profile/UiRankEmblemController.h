#pragma once

#include "engine/core/Component.h"

// The emblem of a rank.
// STAND-IN: only what the end of a season shows of it.
class UiRankEmblemController : public engine::Component
{
public:
	virtual void SetEndRank(int inCategory, int inDivision) = 0;
	virtual void UpdateElitePosition(int inPosition) = 0;
};
