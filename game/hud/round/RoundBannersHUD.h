#pragma once

#include "game/hud/status/HUDBase.h"

namespace engine
{
class Label;
}

// Countdown before a round: its last seconds, in large digits.
class CountdownHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override {}
	void OnSecondsLeftChange() override;

private:
	// Runs independently of the match's clock once started.
	engine::Task CountDown(int inSeconds);

	engine::Ref<engine::Label> m_TimeCountDownText;
	bool m_IsCounterStarted = false;
};

// Shows which side the player is on in this round.
class RoundSideHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void InitCurrentClientPlayerGameData() override;

private:
	engine::Ref<engine::Label> m_SideText;
};

// Shows the objective of the player's side.
class ObjectivesHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void InitCurrentClientPlayerGameData() override;

private:
	engine::Ref<engine::Label> ObjectiveLeft;
	engine::Ref<engine::Label> ObjectiveRight;
	engine::Ref<engine::Label> ObjectiveLeftSecond; // these two are shown before the round
	engine::Ref<engine::Label> ObjectiveRightSecond;
};
