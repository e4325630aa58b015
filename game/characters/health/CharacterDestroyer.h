#pragma once

#include "engine/core/Component.h"

// Removes a character whose network entity was destroyed.
class CharacterDestroyer final : public engine::Component
{
public:
	void MoveUpAndDestroy();

private:
	engine::Task Remove();
};
