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

// Weekly casual reward: ten wins give a safe.
struct CasualReward
{
	int Total = 0; // all-time wins minus losses
	int Week = 0;
	std::uint32_t Version = 0; // number of the week
	bool IsClaimed = false;

	// Returns std::nullopt until the end of the week is known.
	static std::optional<CasualReward> Read();

	std::string ProgressText() const;
	float FillAmount() const;

	// Whole hours until the end of the week.
	static std::int64_t HoursLeft();
	static std::string RemainingText(std::int64_t inHours, bool inIsClaimed);
};

// Button to the casual matches, with the week's progress. Also claims the safe.
class UiPanelCasual final : public engine::Component
{
public:
	void CasualPressed();

	void HandleEnabled() override;
	void HandleUpdate() override;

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
	std::int64_t m_TotalHours = -1; // last shown value
};

// Compact version for the party's screen.
class UiCasualPrelobbyRewardInfo final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleUpdate() override;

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
