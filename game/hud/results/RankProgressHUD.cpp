#include "game/hud/results/RankProgressHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/hud/results/UiRankStarsHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/menus/format/MenuTexts.h"
#include "game/stats/results/GameReward.h"

#include <algorithm>

namespace
{

const engine::Registration<RankProgressHUD> RANK_PROGRESS_HUD_REGISTRATION("RankProgressHUD");

constexpr double SECONDS_BEFORE_STARS = 1.0;
constexpr double SECONDS_BEFORE_NEW_RANK = 0.5;
constexpr double SECONDS_OF_NEW_RANK = 3.0;

const RankStar& Rank(int inRankId)
{
	const int last = static_cast<int>(PfGameData::RankStars.size()) - 1;
	return PfGameData::RankStars[static_cast<std::size_t>(std::clamp(inRankId, 0, last))];
}

bool IsElite(int inRankId)
{
	return Rank(inRankId).RankCat == RankStanding::ELITE;
}

int TotalStars(int inRankId)
{
	return Rank(inRankId + 1).Points - Rank(inRankId).Points;
}

std::string LeagueOf(int inRankId)
{
	const RankStar& rank = Rank(inRankId);
	const std::string category = engine::ToUpper(NewMenus::Utils::StrGetRankCategoryName(rank.RankCat));
	if (IsElite(inRankId))
	{
		return category; // the elite league has no divisions
	}
	return NewMenus::Utils::GetText("HUD_LEAGUE", category,
	                                HUDTexts::Get(GlobalStrings::StrDivisionNum + std::to_string(rank.Division)));
}

} // namespace

int RankProgressHUD::GetCurrentRankId(int inPoints)
{
	return GetRealRankID(inPoints + 1);
}

int RankProgressHUD::GetRealRankID(int inPoints)
{
	return RankStanding::RealRankId(inPoints);
}

void RankProgressHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RankRoot", &RankProgressHUD::m_RankRoot);
	outType.Field("m_RankEmblem", &RankProgressHUD::m_RankEmblem);
	outType.Field("m_CasualRoot", &RankProgressHUD::m_CasualRoot);
	outType.Field("m_RankPromotion", &RankProgressHUD::m_RankPromotion);
	outType.Field("m_PromotionText", &RankProgressHUD::m_PromotionText);
	outType.Field("m_RankDemotion", &RankProgressHUD::m_RankDemotion);
	outType.Field("m_DemotionText", &RankProgressHUD::m_DemotionText);
	outType.Field("m_WinStreak", &RankProgressHUD::m_WinStreak);
	outType.Field("m_Demotion", &RankProgressHUD::m_Demotion);
	outType.Field("m_DemotionInfoText", &RankProgressHUD::m_DemotionInfoText);
	outType.Field("m_StarsGainedText", &RankProgressHUD::m_StarsGainedText);
	outType.Field("m_UiRankStarsHUD", &RankProgressHUD::m_UiRankStarsHUD);
}

void RankProgressHUD::HandleStarted()
{
	m_Season = PfPlayerData::CurrentSeasonEliteVersion;
	const bool hasRank = !GameDefs::GameMode::IsCasual() && !PfPlayerData::IsNewPlayer;
	m_CasualRoot->SetActive(!hasRank);
	m_RankRoot->SetActive(hasRank);
	m_RankEmblem->SetActive(hasRank);
	if (hasRank && GameReward::Instance() != nullptr)
	{
		GameReward::Instance()->OnRewardReceived.Add(this, &RankProgressHUD::OnRewardReceived);
	}
}

// --- Reward ---

void RankProgressHUD::OnRewardReceived(bool, int, int inRankPoints)
{
	m_OldRankPoints = PfPlayerData::RankPoints.CurrentPoints;
	engine::Log::Warning("--------- RankPoints: " + std::to_string(m_OldRankPoints) +
	                     ",    inNewRankPoints: " + std::to_string(inRankPoints));
	m_CurrentRankID = PfPlayerData::RankPoints.CurrentRankId;
	m_IsNewRankKnown = inRankPoints != GameReward::UNKNOWN_RANK_POINTS;
	m_NewRankPoints = m_IsNewRankKnown ? inRankPoints : m_OldRankPoints;
	UpdatedRankPoints(m_OldRankPoints, m_CurrentRankID);
	SetRankProgress(m_NewRankPoints, m_OldRankPoints, m_CurrentRankID);
}

// A new season, in which all players start again without stars. That must not look like a loss or a demotion.
void RankProgressHUD::BeginNewSeason()
{
	m_OldRankPoints = 0;
	m_CurrentRankID = 0;
	m_NewRankPoints = m_IsNewRankKnown ? m_NewRankPoints : 0;
	m_Demotion->SetActive(false);
	UpdatedRankPoints(m_OldRankPoints, m_CurrentRankID);
	SetRankProgress(m_NewRankPoints, m_OldRankPoints, m_CurrentRankID);
}

void RankProgressHUD::UpdatedRankPoints(int inPoints, int inRankId)
{
	if (!m_UiRankStarsHUD)
	{
		return;
	}
	m_UiRankStarsHUD->UpdateElitePosition(PfPlayerData::ElitePosition);
	m_UiRankStarsHUD->SetRank(RankStanding::Of(inPoints, inRankId));
}

void RankProgressHUD::SetRankProgress(int inNewPoints, int inOldPoints, int inRankId)
{
	int gain = inNewPoints - inOldPoints;
	if (gain <= 1)
	{
		m_WinStreak->SetActive(false);
	}
	if (!PfGameData::RankStars.empty() && Rank(inRankId).RankCat == 1 && gain < 1)
	{
		m_Demotion->SetActive(true);
		m_DemotionInfoText->SetText(
		    engine::ToUpper(NewMenus::Utils::GetText("RANK_DEMOTION_HINT", NewMenus::Utils::StrGetRankCategoryName(0),
		                                             NewMenus::Utils::StrGetRankCategoryName(1))));
		if (inNewPoints == Rank(inRankId).Points - 1)
		{
			gain = 0;
		}
	}
	m_StarsGainedText->SetText((gain >= 1 ? GlobalStrings::Plus : "") + std::to_string(gain));
	m_StarsGainedText->SetColor(gain >= 1 ? ColorDefs::SettingsLightBlue : ColorDefs::HeisterRedLight);
}

// --- Stars ---

void RankProgressHUD::ShowProgress()
{
	if (!GameDefs::GameMode::IsCasual())
	{
		StartTask(ShowProgressInternal());
	}
}

engine::Task RankProgressHUD::ShowProgressInternal()
{
	// The new rank is only known then.
	while (!GameReward::IsRewardReceived())
	{
		co_await engine::NextFrame();
	}
	if (PfGameData::RankStars.empty() || !m_UiRankStarsHUD)
	{
		co_return;
	}
	// The player's data was loaded again since the match, and belongs to a new season.
	if (PfPlayerData::CurrentSeasonEliteVersion != m_Season)
	{
		BeginNewSeason();
	}
	const bool isElite = IsElite(m_CurrentRankID);
	if (isElite)
	{
		m_UiRankStarsHUD->UpdateElitePosition(PfPlayerData::ElitePosition);
	}
	co_await engine::Seconds(SECONDS_BEFORE_STARS);
	if (!isElite)
	{
		co_await ShowStarsAndRankMotion();
	}
}

engine::Task RankProgressHUD::ShowStarsAndRankMotion()
{
	const RankStar& rank = Rank(m_CurrentRankID);
	const int gain = m_NewRankPoints - m_OldRankPoints;
	const int total = TotalStars(m_CurrentRankID);
	const int oldStars = m_OldRankPoints - rank.Points;
	const int stars = oldStars + gain;
	if (oldStars > 0 || (oldStars == 0 && gain > 0) || m_OldRankPoints == 0)
	{
		// No stars are emptied beyond the rank's first one.
		co_await m_UiRankStarsHUD->ShowStars(rank.RankCat, total, std::clamp(stars, 0, total), oldStars);
	}
	if (stars > total)
	{
		co_await ShowRankMotion(m_RankPromotion, m_PromotionText);
	}
	const bool isSafe = rank.RankCat == 0 || (rank.RankCat == 1 && rank.Division == 4);
	if (!isSafe && stars < 0)
	{
		co_await ShowRankMotion(m_RankDemotion, m_DemotionText);
	}
}

engine::Task RankProgressHUD::ShowRankMotion(engine::Ref<engine::SceneObject> inPanel,
                                             engine::Ref<engine::Label> inText)
{
	const int rank = GetCurrentRankId(m_NewRankPoints);
	inText->SetText(LeagueOf(rank));
	inPanel->SetActive(true);
	co_await engine::Seconds(SECONDS_BEFORE_NEW_RANK);
	UpdatedRankPoints(m_NewRankPoints, rank);
	co_await engine::Seconds(SECONDS_OF_NEW_RANK);
	inPanel->SetActive(false);
}
