#pragma once

#include "engine/core/Component.h"

// Marks what a server does not need: there, it takes its object with it.
class GOServerDestroyer final : public engine::Component
{
public:
	void HandleCreated() override;
};
