#pragma once

#include "game/hud/status/HUDBase.h"

namespace engine
{
class Label;
}

// The last seconds before a round, in large digits.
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
	// Counts by itself once it has begun.
	engine::Task CountDown(int inSeconds);

	engine::Ref<engine::Label> m_TimeCountDownText;
	bool m_IsCounterStarted = false;
};

// Tells the player which side he is on in this round.
class RoundSideHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void InitCurrentClientPlayerGameData() override;

private:
	engine::Ref<engine::Label> m_SideText;
};

// What that side has to do.
class ObjectivesHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void InitCurrentClientPlayerGameData() override;

private:
	engine::Ref<engine::Label> ObjectiveLeft;
	engine::Ref<engine::Label> ObjectiveRight;
	engine::Ref<engine::Label> ObjectiveLeftSecond; // before the round
	engine::Ref<engine::Label> ObjectiveRightSecond;
};
