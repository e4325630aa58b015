#pragma once

#include "engine/core/Component.h"

// For developers: connects to a server on this machine as soon as its scene starts.
class ConnectionTest final : public engine::Component
{
public:
	void HandleStarted() override;
};
