#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

#include <optional>
#include <set>
#include <string>

class MatchReporter;
class ScriptedClient;

// A new player's first hours, walked without hands: the lesson, his first safes, an upgrade, another build, a match; he
// quits, comes again, and finds what he left. At every step it checks what he should see, and ends the program with an
// error when that does not come. It survives scene loads.
class ScriptedPlaythrough final : public engine::Component
{
public:
	enum class Stage
	{
		Newcomer, // until he quits for the first time
		Return,   // another match
		Whole     // matches until he has seen all maps and played a ranked one
	};
	static std::optional<Stage> StageNamed(const std::string& inName);

	void Begin(Stage inStage, const std::string& inName, ScriptedClient& outPlayer, MatchReporter& outReporter);

	void HandleUpdate() override;

private:
	engine::Task Walk(Stage inStage, std::string inName);
	engine::Task WalkAsNewcomer(std::string inName);
	engine::Task OpenFirstSafes();
	engine::Task UpgradeItem();
	engine::Task ChangeBuild(std::string inSide);
	engine::Task PlayMatch(std::string inMode);
	engine::Task PlayAllMaps();
	engine::Task Quit();

	// One of the menu's bar.
	engine::Task GoTo(std::string inPlace, std::string inScreen);
	void CheckBuild();
	// What he is at, and how much game time that may take.
	void BeginStep(const std::string& inStep, double inSeconds);
	void Fail(const std::string& inReason);

	engine::Ref<ScriptedClient> m_Player;
	engine::Ref<MatchReporter> m_Reporter;
	std::string m_Step;
	double m_StepEnd = 0.0;
	bool m_IsChecking = false;      // in a match that uses his builds
	std::set<std::string> m_Builds; // that he has been seen with
};
