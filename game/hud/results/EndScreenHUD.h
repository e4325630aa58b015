#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Label;
} // namespace engine

class LoadingScreen;
class ScreenEffect;

// Last screen of a match, from which the player can return to the menu. When its countdown ends, the server takes the
// players of a casual match to the next one, and all others return to the menu. Regular matches have no countdown.
class EndScreenHUD final : public engine::Component
{
public:
	void StartNextGame();
	void OnLeaveGameClicked();
	bool WasLeaveClicked() const { return m_WasLeaveClicked; }
	// Stops the countdown, because there is something to read first.
	void Stay();

	static void Describe(engine::TypeDescription& outType);
	void HandleDisabled() override;

private:
	engine::Task CountDown();
	void Leave();
	engine::Task LoadMenu();

	engine::Ref<engine::Label> m_NextGameTimeText;
	engine::Ref<engine::Label> m_NextGameText;      // label of the countdown
	engine::Ref<engine::SceneObject> m_LeaveButton; // replaces the countdown and its plain button
	std::vector<engine::Ref<ScreenEffect>> m_ParticlesToStop;

	engine::Ref<LoadingScreen> m_LoadingScreen; // may be null
	engine::TaskHandle m_Countdown;
	bool m_HasMatchEnded = false;
	bool m_IsLeaving = false;
	bool m_WasLeaveClicked = false;
};
