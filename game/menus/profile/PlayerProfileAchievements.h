#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Button;
class Image;
class Label;
class Slider;
class Sprite;
} // namespace engine

class LocalizedText;

// One achievement, with its progress and reward.
class PlayerProfileAchievement final : public engine::Component
{
public:
	enum class RewardKind
	{
		Card = 0,
		Cash = 1,
		Safe = 2
	};
	enum class AchievementState
	{
		InProgress = 0,
		Claimed = 1
	};

	void SetAchievement(const std::string& inName, float inRewardAmount, RewardKind inRewardKind, float inProgress,
	                    AchievementState inState);
	void OnClick();

	static void Describe(engine::TypeDescription& outType);

private:
	void SetUpReward(float inAmount, RewardKind inRewardKind);
	void SetInProgress(float inProgress);
	void SetClaimed();
	static std::shared_ptr<engine::Sprite> LoadSprite(const std::string& inName);

	engine::Ref<engine::Image> m_AchievementImage;
	engine::Ref<engine::Label> m_AchievementNameText;
	engine::Ref<LocalizedText> m_AchievementNameLocalizedText;
	engine::Ref<LocalizedText> m_AchievementDescriptionLocalizedText;
	engine::Ref<LocalizedText> m_RewardLocalizedText;
	engine::Ref<engine::Label> m_RewardAmountText;
	engine::Ref<engine::SceneObject> m_Card;
	engine::Ref<engine::SceneObject> m_Cash;
	engine::Ref<engine::SceneObject> m_Safe;
	engine::Ref<engine::SceneObject> m_Successful;
	engine::Ref<engine::Button> m_Button;
	engine::Ref<engine::Label> m_ProgressText;
	engine::Ref<engine::Slider> m_Slider;
	std::string m_Name;
};

// Achievement page of the profile, with placeholder data: nothing is counted. Claiming an achievement pays nothing and
// lasts until the page closes.
class PlayerProfileAchievementsGrid final : public engine::Component
{
public:
	void HandleCreated() override { SetFakeData(); }
	void HandleEnabled() override { FillGrid(); }
	void HandleDisabled() override { ClearGrid(); }

	static void Describe(engine::TypeDescription& outType);

private:
	struct AchievementHolder
	{
		std::string m_Name;
		float m_RewardAmount;
		PlayerProfileAchievement::RewardKind m_RewardKind;
		float m_Progress;
		PlayerProfileAchievement::AchievementState m_AchievementState;
	};

	void SetFakeData();
	void FillGrid();
	void ClearGrid();

	engine::Ref<engine::SceneObject> m_ScrollContentTrans;
	engine::Template m_PlayerProfileAchievement;
	std::vector<AchievementHolder> m_AchievementHolders;
};
