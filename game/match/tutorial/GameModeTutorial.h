#pragma once

#include "game/match/modes/GameModeBase.h"
#include "game/stats/feed/NetTutorialEventListener.h"

#include <array>

class SafesPolicyTutorial;

// Tutorial for one player, first as a heister and then as police. It isn't driven by a clock, but by triggers, the
// deaths of bots, the drill, and the player's answers to prompts.
class GameModeTutorial final : public GameModeBase
{
public:
	using Message = NetTutorialEventListener::TutorialMessageType;

	// The values aren't in the order of the steps.
	enum class TutorialModeState : int
	{
		Unknown = -1,
		Scene0RoundOne = 0,
		Scene1FirstCop = 1,
		Scene1Drill = 5,
		Scene2SecondCop = 2,
		Scene3RoundTwo = 3,
		Scene4Heister = 4,
		Scene5End = 6
	};

	static constexpr int OpenSafeMessageWait = 5; // not used: messages wait for an answer

	bool IsVaultOpen() const;

	// --- On the server ---
	TutorialModeState TutorialState() const { return m_TutorialState; }
	void SetTutorialState(TutorialModeState inState);
	// Whether bots may shoot at the player.
	bool CanAIShoot() const { return m_CanAIShoot; }
	void HandleBotDied();
	// Each prompt allows the client to send its answer once.
	void ExpectAnswerTo(Message inPrompt);
	void HandleAnswer(Message inAnswer);

	// Reports the player's progress to analytics.
	static void SendStep(int inStep, const char* inName);
	void SendDrillingComplete();

	// --- On the client ---
	void UnblockMoving();
	void UnblockShooting();
	void TutorialObjectiveCamera();

	void HandleCreated() override;

	// --- Not called yet ---
	void SetCanAIShoot(bool inCan) { m_CanAIShoot = inCan; }

protected:
	engine::Task RunMatch() override;
	engine::Task ChangeRespawner() override;
	void DoNonAuthorityMusicStuff(GameModeState) override {}
	void PrepareClient() override;
	void HandleBlocActions() override;
	void OnClientLeaved(ClientHolder&) override {}
	engine::Task RespondClient(engine::Ref<ClientHolder> inClient) override;

private:
	void PutMaskOn() const;
	bool IsAtSafe(const engine::Vector3& inPosition) const;
	// Repeats the hint of the current step if the player is idle. Does nothing if inHint isn't that hint.
	engine::Task RemindIdlePlayer(Message inHint);
	void StartDuel();
	static engine::Task KeepGunLoaded();
	// Shows the prompt once the player has seen the bot die, because it covers the view.
	engine::Task PromptAfterDeath(Message inPrompt);
	engine::Task StartRoundTwo();
	engine::Task FinishGame();
	engine::Task UnblockMovingTask(int inTaskId);
	void ShowArrows(bool inIsMain, bool inIsBack);
	SafesPolicyTutorial& TutorialSafes();

	TutorialModeState m_TutorialState = TutorialModeState::Unknown;
	engine::Ref<engine::SceneObject> m_ArrowMain;
	engine::Ref<engine::SceneObject> m_ArrowBack;
	int m_Reminders = 0; // in the current step
	bool m_IsFiresGunSend = false;
	bool m_CanAIShoot = false;
	bool m_IsDrillingSent = false;
	std::array<int, NetTutorialEventListener::TYPES> m_ExpectedAnswers{};
};
