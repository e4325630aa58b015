#pragma once

#include "engine/core/Component.h"

// Lets players of a scripted match fall in fights, as if somebody had shot them. Only the server's own command line
// makes one; no client can ask for it.
class StagedFights final : public engine::Component
{
public:
	// Game time from one death to the next.
	void SetPause(double inSeconds) { m_Pause = inSeconds; }

	void HandleStarted() override;

private:
	engine::Task Fight();

	double m_Pause = 15.0;
};
