#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

#include <optional>
#include <set>
#include <string>

class MatchReporter;
class ScriptedClient;

// End-to-end test: a scripted new player plays the tutorial, opens safes, upgrades an item, changes builds, plays a
// match, quits, and finds the same account after a restart. Checks each step, and ends the program with an error if one
// fails or takes too long. Survives scene loads.
class ScriptedPlaythrough final : public engine::Component
{
public:
	enum class Stage
	{
		Newcomer, // until the first restart
		Return,   // after a restart: another match
		Whole     // matches on all maps, and a ranked one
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

	// Opens a page by its button in the menu bar.
	engine::Task GoTo(std::string inPlace, std::string inScreen);
	void CheckBuild();
	// Sets the current step for error messages, and its timeout in game time.
	void BeginStep(const std::string& inStep, double inSeconds);
	void Fail(const std::string& inReason);

	engine::Ref<ScriptedClient> m_Player;
	engine::Ref<MatchReporter> m_Reporter;
	std::string m_Step;
	double m_StepEnd = 0.0;
	bool m_IsChecking = false;      // in a match that uses the player's builds
	std::set<std::string> m_Builds; // characters whose build has been checked
};
