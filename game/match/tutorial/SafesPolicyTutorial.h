#pragma once

#include "game/match/policies/SafesPolicy.h"

class GameModeTutorial;

// The tutorial has a single safe, the lowest one, with a short drilling time. Its state changes advance the tutorial.
class SafesPolicyTutorial final : public SafesPolicy
{
public:
	using SafesPolicy::SafesPolicy;

	void PrepareChosenDrillsClient() override;
	// Keeps the safe closed while the player learns to jam the drill.
	void PrepareCopRound();
	void StartDrilling();
	// Opens the safe immediately, because no opponent is left to stop the drill.
	void FinishDrilling();
	static void SetTutorialTimes(Drill& outDrill);

protected:
	void ChooseDrills() override;
	void OnDrillStateChangedServer(Drill& inDrill) override;

private:
	void OnDrillStarted(GameModeTutorial& outMode) const;

	bool m_IsFirstPlacing = true;
	bool m_IsFirstJamming = true;
};
