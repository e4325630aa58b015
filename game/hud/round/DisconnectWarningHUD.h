#pragma once

#include "game/hud/status/HUDBase.h"

namespace engine
{
class Label;
}

// Countdown to the idle kick of an AFK player.
class DisconnectWarningHUD final : public HUDBase
{
public:
	// Calling it again restarts the countdown.
	void SetActive(bool inIsActive);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override {}

private:
	engine::Task CountDown();
	void Show(bool inIsShown);

	engine::Ref<engine::SceneObject> m_Template;
	engine::Ref<engine::Label> m_CountdownDigits;
	int m_TimeLeft = 0; // seconds
	engine::TaskHandle m_Countdown;
};
