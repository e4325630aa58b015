#pragma once

#include "engine/core/Component.h"

// Writes down the times of two seconds' frames every half minute. Switch its object on in the server's scene to watch a
// server at work.
class ProfilerServerHook final : public engine::Component
{
public:
	void HandleCreated() override;

private:
	engine::Task Sample();
};
