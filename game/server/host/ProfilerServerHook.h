#pragma once

#include "engine/core/Component.h"

// Profiles two seconds of frames every half minute and logs their times. Enable its object in the server's scene to
// profile a server.
class ProfilerServerHook final : public engine::Component
{
public:
	void HandleCreated() override;

private:
	engine::Task Sample();
};
