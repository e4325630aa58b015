#pragma once

#include "game/match/policies/SafesPolicy.h"

class GameModeTutorial;

// The tutorial has one safe, the lowest, which opens soon; what happens to it drives the lesson on.
class SafesPolicyTutorial final : public SafesPolicy
{
public:
	using SafesPolicy::SafesPolicy;

	void PrepareChosenDrillsClient() override;
	// While the player learns to jam it, the safe does not open.
	void PrepareCopRound();
	void StartDrilling();
	// With nobody left to stop the drill, the learner need not wait for it.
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
