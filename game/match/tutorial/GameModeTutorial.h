#pragma once

#include "game/match/modes/GameModeBase.h"
#include "game/stats/feed/NetTutorialEventListener.h"

#include <array>

class SafesPolicyTutorial;

// The match that teaches one player, first to rob and then to defend. No clock drives it: triggers, the bots' deaths,
// the drill and the player's answers to the prompts lead from step to step.
class GameModeTutorial final : public GameModeBase
{
public:
	using Message = NetTutorialEventListener::TutorialMessageType;

	// Not numbered in their order.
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

	static constexpr int OpenSafeMessageWait = 5; // changes nothing: messages wait for an answer

	bool IsVaultOpen() const;

	// --- On the server ---
	TutorialModeState TutorialState() const { return m_TutorialState; }
	void SetTutorialState(TutorialModeState inState);
	// Bots may fire at the learner.
	bool CanAIShoot() const { return m_CanAIShoot; }
	void SetCanAIShoot(bool inCan) { m_CanAIShoot = inCan; }
	void HandleBotDied();
	// Each prompt lets the player give the answer that it leads to, once.
	void ExpectAnswerTo(Message inPrompt);
	void HandleAnswer(Message inAnswer);

	// To analytics, for the player.
	static void SendStep(int inStep, const char* inName);
	void SendDrillingComplete();

	// --- On the client ---
	void UnblockMoving();
	void UnblockShooting();
	void TutorialObjectiveCamera();

	void HandleCreated() override;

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
	// Tells the learner again what the present step wants, if that is this hint and he does nothing.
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
	int m_Reminders = 0; // of the present step
	bool m_IsFiresGunSend = false;
	bool m_CanAIShoot = false;
	bool m_IsDrillingSent = false;
	std::array<int, NetTutorialEventListener::TYPES> m_ExpectedAnswers{};
};
