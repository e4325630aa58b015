#include "game/menus/profile/PlayerProfileAchievements.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/widgets/LocalizedText.h"
#include "game/menus/widgets/UiTools.h"

#include <cmath>

namespace
{

const engine::Registration<PlayerProfileAchievement> PLAYER_PROFILE_ACHIEVEMENT("PlayerProfileAchievement");
const engine::Registration<PlayerProfileAchievementsGrid> PLAYER_PROFILE_ACHIEVEMENTS("PlayerProfileAchievementsGrid");

constexpr engine::Color CLAIMED{1.0f, 1.0f, 1.0f, 0.625f};

} // namespace

// --- One achievement ---

void PlayerProfileAchievement::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AchievementImage", &PlayerProfileAchievement::m_AchievementImage);
	outType.Field("m_AchievementNameText", &PlayerProfileAchievement::m_AchievementNameText);
	outType.Field("m_AchievementNameLocalizedText", &PlayerProfileAchievement::m_AchievementNameLocalizedText);
	outType.Field("m_AchievementDescriptionLocalizedText",
	              &PlayerProfileAchievement::m_AchievementDescriptionLocalizedText);
	outType.Field("m_RewardLocalizedText", &PlayerProfileAchievement::m_RewardLocalizedText);
	outType.Field("m_RewardAmountText", &PlayerProfileAchievement::m_RewardAmountText);
	outType.Field("m_Card", &PlayerProfileAchievement::m_Card);
	outType.Field("m_Cash", &PlayerProfileAchievement::m_Cash);
	outType.Field("m_Safe", &PlayerProfileAchievement::m_Safe);
	outType.Field("m_Successful", &PlayerProfileAchievement::m_Successful);
	outType.Field("m_Button", &PlayerProfileAchievement::m_Button);
	outType.Field("m_ProgressText", &PlayerProfileAchievement::m_ProgressText);
	outType.Field("m_Slider", &PlayerProfileAchievement::m_Slider);
	outType.Operation("OnClick", &PlayerProfileAchievement::OnClick);
}

std::shared_ptr<engine::Sprite> PlayerProfileAchievement::LoadSprite(const std::string& inName)
{
	return engine::Resources::Load<engine::Sprite>("Gui/Achievements/" + inName);
}

void PlayerProfileAchievement::SetAchievement(const std::string& inName, float inRewardAmount, RewardKind inRewardKind,
                                              float inProgress, AchievementState inState)
{
	m_Name = inName;
	m_AchievementImage->SetSprite(LoadSprite(inName));
	const std::string key = "PLAYER_PROFILE_" + engine::ToUpper(inName);
	m_AchievementNameLocalizedText->SetKey(key);
	m_AchievementDescriptionLocalizedText->SetKey(key + "_DESC");
	SetUpReward(inRewardAmount, inRewardKind);
	m_ProgressText->SetText(DataParsing::FloatToText(std::nearbyint(inProgress * 100.0f)) + GlobalStrings::Pgt);
	m_Slider->SetValue(inProgress);
	if (inState == AchievementState::Claimed)
	{
		SetClaimed();
	}
	else
	{
		SetInProgress(inProgress);
	}
}

void PlayerProfileAchievement::SetUpReward(float inAmount, RewardKind inRewardKind)
{
	m_Card->SetActive(inRewardKind == RewardKind::Card);
	m_Cash->SetActive(inRewardKind == RewardKind::Cash);
	m_Safe->SetActive(inRewardKind == RewardKind::Safe);
	m_RewardAmountText->SetText((inRewardKind == RewardKind::Cash ? "" : "x") + DataParsing::FloatToText(inAmount));
}

void PlayerProfileAchievement::SetInProgress(float inProgress)
{
	const bool isDone = inProgress == 1.0f;
	(isDone ? m_ProgressText->Holder() : m_Button->Holder()).SetActive(false);
	m_Successful->SetActive(false);
	m_AchievementNameText->SetColor(isDone ? ColorDefs::HUDYellow : ColorDefs::SettingsLightBlue);
	engine::Color amount = ColorDefs::SettingsBlue;
	amount.A = 1.0f;
	m_RewardAmountText->SetColor(amount);
}

void PlayerProfileAchievement::SetClaimed()
{
	m_ProgressText->Holder().SetActive(false);
	m_Button->Holder().SetActive(false);
	m_Successful->SetActive(true);
	m_AchievementNameText->SetColor(CLAIMED);
	m_RewardAmountText->SetColor(CLAIMED);
	m_RewardLocalizedText->SetKey("PLAYER_PROFILE_GAINED");
}

void PlayerProfileAchievement::OnClick()
{
	engine::Log::Information("Achievement claimed: " + m_Name);
	SetClaimed();
}

// --- The page ---

void PlayerProfileAchievementsGrid::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ScrollContentTrans", &PlayerProfileAchievementsGrid::m_ScrollContentTrans);
	outType.Field("m_PlayerProfileAchievement", &PlayerProfileAchievementsGrid::m_PlayerProfileAchievement);
}

void PlayerProfileAchievementsGrid::SetFakeData()
{
	using Reward = PlayerProfileAchievement::RewardKind;
	using State = PlayerProfileAchievement::AchievementState;
	m_AchievementHolders = {{"Glass", 5.0f, Reward::Card, 1.0f, State::Claimed},
	                        {"Glass", 1.0f, Reward::Safe, 1.0f, State::InProgress},
	                        {"Glass", 1200.0f, Reward::Cash, 0.5f, State::InProgress},
	                        {"Glass", 5.0f, Reward::Card, 1.0f, State::InProgress},
	                        {"Glass", 5.0f, Reward::Card, 0.25f, State::InProgress}};
}

void PlayerProfileAchievementsGrid::FillGrid()
{
	for (const AchievementHolder& holder : m_AchievementHolders)
	{
		m_PlayerProfileAchievement.Instantiate(m_ScrollContentTrans.Get())
		    ->GetComponent<PlayerProfileAchievement>()
		    ->SetAchievement(holder.m_Name, holder.m_RewardAmount, holder.m_RewardKind, holder.m_Progress,
		                     holder.m_AchievementState);
	}
}

void PlayerProfileAchievementsGrid::ClearGrid()
{
	if (m_ScrollContentTrans)
	{
		Ui::Common::UiTools::EmptyList(*m_ScrollContentTrans);
	}
}
