#include "game/menus/profile/UiRankView.h"

#include "engine/core/ComponentSearch.h"
#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/DataConnector.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuColors.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/lobby/UiMenuRankedButton.h"
#include "game/menus/profile/UiRankStars.h"

namespace
{

const engine::Registration<UiRankView> RANK_VIEW("UiRankView");
const engine::Registration<UiRankTextUpdate> RANK_TEXT_UPDATE("UiRankTextUpdate");

template <class Widget>
void FollowRank(Widget& inWidget)
{
	DataConnector::AddListener<ReceivedRankPoints>(Messages::RankPointsUpdated,
	                                               {&inWidget, &Widget::UpdatedRankPoints});
	DataConnector::AddListener<int>(Messages::ElitePositionUpdated, {&inWidget, &Widget::UpdateElitePosition});
}

template <class Widget>
void UnfollowRank(Widget& inWidget)
{
	DataConnector::RemoveListener<ReceivedRankPoints>(Messages::RankPointsUpdated,
	                                                  {&inWidget, &Widget::UpdatedRankPoints});
	DataConnector::RemoveListener<int>(Messages::ElitePositionUpdated, {&inWidget, &Widget::UpdateElitePosition});
}

int CategoryOf(int inRankId)
{
	return PfGameData::RankPoints.at(static_cast<std::size_t>(inRankId)).RankCat;
}

void ShowElite(engine::Label& outText, int inPosition)
{
	outText.SetText(NewMenus::Utils::GetText(GlobalStrings::StrRankElite, std::to_string(inPosition)));
}

} // namespace

// --- The emblem ---

void UiRankView::Describe(engine::TypeDescription& outType)
{
	outType.Field("Wins", &UiRankView::Wins);
}

void UiRankView::HandleEnabled()
{
	if (PfPlayerData::UserDataReceived && !PfPlayerData::IsRankedUnlocked())
	{
		if (Wins)
		{
			Wins->SetText(UiMenuRankedButton::VictoriesLeft());
		}
		return;
	}
	RanEmblem = Holder().GetComponentInChildren<UiRankStars>(true);
	FollowRank(*this);
}

// Doesn't check whether ranked matches are unlocked, because that may have changed since HandleEnabled.
void UiRankView::HandleDisabled()
{
	UnfollowRank(*this);
}

void UiRankView::UpdatedRankPoints(ReceivedRankPoints inPoints)
{
	if (Wins)
	{
		const int games = PfPlayerData::SeasonTotalGames;
		const int wins = PfPlayerData::SeasonWins;
		Wins->SetText(NewMenus::Utils::GetText(GlobalStrings::StrSeasonPlayedGames, std::to_string(games),
		                                       std::to_string(wins), std::to_string(games - wins)));
	}
	if (RanEmblem)
	{
		RanEmblem->SetRank(RankStanding::Of(inPoints.CurrentPoints, inPoints.CurrentRankId));
	}
}

void UiRankView::UpdateElitePosition(int inPosition)
{
	if (RanEmblem)
	{
		RanEmblem->UpdateElitePosition(inPosition);
	}
}

// --- The name ---

void UiRankTextUpdate::Describe(engine::TypeDescription& outType)
{
	outType.Field("Text", &UiRankTextUpdate::Text);
	outType.Operation("OnLocalize", &UiRankTextUpdate::HandleLocalized);
}

void UiRankTextUpdate::HandleEnabled()
{
	FollowRank(*this);
}

void UiRankTextUpdate::HandleDisabled()
{
	UnfollowRank(*this);
}

void UiRankTextUpdate::UpdatedRankPoints(ReceivedRankPoints inPoints)
{
	const int category = CategoryOf(inPoints.CurrentRankId);
	if (category != RankStanding::ELITE)
	{
		Text->SetText(NewMenus::Utils::StrGetRankName(inPoints.CurrentRankId));
	}
	Text->SetColor(NewMenus::Utils::StrGetRankTextColor(category));
}

void UiRankTextUpdate::UpdateElitePosition(int inPosition)
{
	if (CategoryOf(PfPlayerData::RankPoints.CurrentRankId) == RankStanding::ELITE)
	{
		ShowElite(*Text, inPosition);
	}
}

void UiRankTextUpdate::SetRankName(engine::Label& outText)
{
	const int rank = PfPlayerData::RankPoints.CurrentRankId;
	const int category = CategoryOf(rank);
	if (category == RankStanding::ELITE)
	{
		ShowElite(outText, PfPlayerData::ElitePosition);
	}
	else
	{
		outText.SetText(NewMenus::Utils::StrGetRankName(rank));
	}
	outText.SetColor(NewMenus::Utils::StrGetRankTextColor(category));
}
