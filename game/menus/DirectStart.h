#pragma once

#include "engine/core/Component.h"

// The program's start as long as there is no menu: straight into the search for a match.
class DirectStart final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleStarted() override { StartTask(Play()); }

private:
	engine::Task Play();
};

// Where players go who leave a lobby or a match. As long as there is no menu, the program ends there.
class ReturnToMenu final : public engine::Component
{
public:
	void HandleStarted() override;
};
