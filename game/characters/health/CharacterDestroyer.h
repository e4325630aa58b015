#pragma once

#include "engine/core/Component.h"

// Takes away a body whose networked entity is gone.
class CharacterDestroyer final : public engine::Component
{
public:
	void MoveUpAndDestroy();

private:
	engine::Task Remove();
};
