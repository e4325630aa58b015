#pragma once

#include "engine/core/Component.h"

// The program's start as long as there is no menu: straight into the match that the program was told of.
class DirectStart final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleStarted() override;

private:
	engine::Task Play();
};

// Where players go who leave a lobby or a match. As long as there is no menu, the program ends there.
class ReturnToMenu final : public engine::Component
{
public:
	void HandleStarted() override;
};
