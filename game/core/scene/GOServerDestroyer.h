#pragma once

#include "engine/core/Component.h"

// Destroys its object on servers, which do not need it.
class GOServerDestroyer final : public engine::Component
{
public:
	void HandleCreated() override;
};
