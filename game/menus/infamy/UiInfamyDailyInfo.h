#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Image;
class Label;
} // namespace engine
class UiInfamyDailyPath;

// Daily win rewards: lists them, and lets the player claim the next one after enough wins.
class UiInfamyDailyInfo final : public engine::Component
{
public:
	static bool IsClaimAvailable();

	void SetInfo();
	void SetStaticTexts();
	void ClaimInfamy();
	void CloseInfamyDailyInfo();

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	// Lets the player see the balance rise before they can claim the next reward.
	engine::Task WaitForAnimsAndPlayFab();

	engine::Ref<engine::Label> FirstRewardText;
	engine::Ref<engine::Label> SecondRewardText;
	engine::Ref<engine::Label> ThirdRewardText;
	engine::Ref<engine::Label> FourthRewardText;
	engine::Ref<engine::Label> NextRewardName;
	std::vector<engine::Ref<engine::SceneObject>> MatchTicks;
	std::vector<engine::Ref<engine::SceneObject>> PrizeImages;
	engine::Ref<UiInfamyDailyPath> DailyPath;
	engine::Ref<engine::SceneObject> ButtonObject;
	engine::Ref<engine::SceneObject> CompletedText;
	engine::Ref<engine::SceneObject> NextRewardTitle;
	engine::Ref<engine::Image> RewardBackground;
	bool _buttonHasAwaited = true;
	bool _onClosingAnim = false;
};
