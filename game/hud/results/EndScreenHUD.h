#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Label;
} // namespace engine

class LoadingScreen;
class ScreenEffect;

// The last screen of a match, from which the player goes back to the menu. After other matches than regular ones he is
// taken on by himself when its time is over.
class EndScreenHUD final : public engine::Component
{
public:
	void StartNextGame();
	void OnLeaveGameClicked();
	bool WasLeaveClicked() const { return m_WasLeaveClicked; }
	// There is something to read before the player goes anywhere.
	void Stay();

	static void Describe(engine::TypeDescription& outType);
	void HandleDisabled() override;

private:
	engine::Task CountDown();
	void Leave();
	engine::Task LoadMenu();

	engine::Ref<engine::Label> m_NextGameTimeText;
	engine::Ref<engine::Label> m_NextGameText; // on the box of the countdown
	std::vector<engine::Ref<ScreenEffect>> m_ParticlesToStop;

	engine::Ref<LoadingScreen> m_LoadingScreen; // may be none
	engine::TaskHandle m_Countdown;
	bool m_HasMatchEnded = false;
	bool m_IsLeaving = false;
	bool m_WasLeaveClicked = false;
};
