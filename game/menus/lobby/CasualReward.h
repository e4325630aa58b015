#pragma once

#include "engine/core/Component.h"

#include <cstdint>
#include <optional>
#include <string>

namespace engine
{
class Image;
class Label;
} // namespace engine

// How far the player is with this week's casual wins, ten of which give a safe.
struct CasualReward
{
	int Total = 0; // wins ever, less the losses
	int Week = 0;
	std::uint32_t Version = 0; // the week
	bool IsClaimed = false;

	// None as long as nobody knows when the week ends.
	static std::optional<CasualReward> Read();

	std::string ProgressText() const;
	float FillAmount() const;

	// What is left of the week, in whole hours.
	static std::int64_t HoursLeft();
	static std::string RemainingText(std::int64_t inHours, bool inIsClaimed);
};

// The way to the casual matches, with the week's progress. It also hands out the safe.
class UiPanelCasual final : public engine::Component
{
public:
	void CasualPressed();

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowReward();

	engine::Ref<engine::SceneObject> ToClaim;
	engine::Ref<engine::Label> CasualResetTimeToClaim;
	engine::Ref<engine::Label> CasualVictories;
	engine::Ref<engine::SceneObject> ClaimReward;
	engine::Ref<engine::Label> VictoriesToClaimText;
	engine::Ref<engine::Image> VictoriesFillImage;
	engine::Ref<engine::SceneObject> Claimed;
	engine::Ref<engine::Label> CasualResetTimeClaimed;
	engine::Ref<engine::Label> CasualVictoriesClaimed;

	std::optional<CasualReward> m_Reward;
	bool _canRewardBeReclaimed = false;
	std::int64_t m_TotalHours = -1; // as shown
};

// The same in small, for the party's screen.
class UiCasualPrelobbyRewardInfo final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowReward();

	engine::Ref<engine::Label> CasualResetTime;
	engine::Ref<engine::Label> StarsNum;
	engine::Ref<engine::SceneObject> VictoriesImage;
	engine::Ref<engine::Label> VictoriesText;
	engine::Ref<engine::Image> VictoriesFillImage;

	std::optional<CasualReward> m_Reward;
	std::int64_t m_TotalHours = -1;
};
