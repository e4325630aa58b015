/*
 * Fills the elite leaderboard screen from the data kept in PfPlayerData. The controller shows
 * lists that are already loaded and requests the empty ones; the answer comes back as a message
 * whose text tells which list to fill. Current rows go to the scrolling list, and the first names
 * also go to separate labels. The player's own row is built from the statistics and uses the same
 * row type. The listeners have to be registered before a request is made, or its answer would not
 * reach the screen.
 */
#include "game/menus/social/UiLeaderboard.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"

#include <iterator>

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiLeaderboardItem> UI_LEADERBOARD_ITEM("UiLeaderboardItem");
const engine::Registration<UiLeaderboardList> UI_LEADERBOARD_LIST("UiLeaderboardList");
const engine::Registration<UiEliteLeaderboardController> UI_ELITE_LEADERBOARD("UiEliteLeaderboardController");

constexpr const char* ELITE_STARS = "ElitePoints";
constexpr const char* ELITE_WINS = "EliteWins";
// Indexed by the zero-based position, so the order has to stay first, second, third. The length
// also decides how many rows get a medal.
constexpr engine::Color MEDALS[] = {GlobalStrings::Leaderboard_First, GlobalStrings::Leaderboard_Second,
                                    GlobalStrings::Leaderboard_Third};
constexpr engine::Color UNRANKED_BACKGROUND{0.17f, 0.62f, 0.67f, 0.5f};

const std::string& OwnName()
{
	return PfPlayerData::AccountInfo.TitleInfo.DisplayName;
}

} // namespace

// --- Row ---

void UiLeaderboardItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("Name", &UiLeaderboardItem::Name);
	outType.Field("Position", &UiLeaderboardItem::Position);
	outType.Field("Points", &UiLeaderboardItem::Points);
	outType.Field("Wins", &UiLeaderboardItem::Wins);
	outType.Field("Country", &UiLeaderboardItem::Country);
	outType.Field("ProfileImage", &UiLeaderboardItem::ProfileImage);
	outType.Field("Background", &UiLeaderboardItem::Background);
	outType.Field("PositionIcon", &UiLeaderboardItem::PositionIcon);
	outType.Operation("SetUserUnranked", &UiLeaderboardItem::SetUserUnranked);
}

// Positions are zero-based in the data and one-based on screen: position 0 reads 1 and takes
// MEDALS[0], position 3 reads 4 and has no medal.
void UiLeaderboardItem::SetData(const LeaderboardItemInfo& inData)
{
	// A player without this statistic gets the end iterator here, and the row then shows 0 wins.
	const auto wins = inData.OtherStatistics.find(ELITE_WINS);
	Name->SetText(inData.PlayerName);
	Country->SetText(inData.Country);
	Points->SetText(std::to_string(inData.StatisticValue));
	Position->SetText(std::to_string(inData.Position + 1));
	Wins->SetText(std::to_string(wins != inData.OtherStatistics.end() ? wins->second.Value : 0));
	Background->SetColor(inData.PlayerName == OwnName() ? GlobalStrings::BackgroundHighlightBlue
	                                                    : GlobalStrings::BackgroundCommonBlue);
	m_Portrait.Load(ProfileImage, inData.AvatarIndex);
	// The lower bound is needed as well, because FillUser passes ElitePosition - 1, which is -1
	// when ElitePosition is 0.
	const bool hasMedal = inData.Position >= 0 && inData.Position < static_cast<int>(std::size(MEDALS));
	// Set in both cases, because a row that is filled again may still show the medal of its
	// previous player.
	PositionIcon->Holder().SetActive(hasMedal);
	if (hasMedal)
	{
		PositionIcon->SetColor(MEDALS[inData.Position]);
	}
}

void UiLeaderboardItem::SetUserUnranked()
{
	Name->SetText(OwnName());
	Points->SetText("---");
	Country->SetText(PfPlayerData::UserCountry);
	Position->SetText("-");
	Wins->SetText("0");
	Background->SetColor(UNRANKED_BACKGROUND);
	PositionIcon->Holder().SetActive(false);
	m_Portrait.Load(ProfileImage, PfPlayerData::PlayerIconIndex);
}

// --- Leaderboard ---

void UiEliteLeaderboardController::Describe(engine::TypeDescription& outType)
{
	outType.Field("UserItem", &UiEliteLeaderboardController::UserItem);
	outType.Field("List", &UiEliteLeaderboardController::List);
	outType.Field("CurrentTopPositions", &UiEliteLeaderboardController::CurrentTopPositions);
	outType.Field("PreviousPositions", &UiEliteLeaderboardController::PreviousPositions);
	outType.Field("LoadingSceneobject", &UiEliteLeaderboardController::LoadingSceneobject);
	outType.Field("FailedSceneObject", &UiEliteLeaderboardController::FailedSceneObject);
	outType.Field("Unranked", &UiEliteLeaderboardController::Unranked);
	outType.Field("Header", &UiEliteLeaderboardController::Header);
	outType.Field("UserSceneobject", &UiEliteLeaderboardController::UserSceneobject);
	outType.Operation("LoadLeadeboard", &UiEliteLeaderboardController::LoadLeadeboard);
}

void UiEliteLeaderboardController::HandleEnabled()
{
	Messenger<std::string>::Listen(this, Messages::EliteLeaderboardReceived,
	                               &UiEliteLeaderboardController::OnLeaderboardDataReceived);
	Messenger<>::Listen(this, Messages::EliteLeaderboardFailed, &UiEliteLeaderboardController::OnLeaderboardDataFailed);
}

// An empty list counts as not loaded, so it is requested again on each call until data has
// arrived. The two lists are checked separately, so one can be filled at once while the other is
// still on its way.
void UiEliteLeaderboardController::LoadLeadeboard()
{
	FailedSceneObject->SetActive(false);
	if (PfPlayerData::LeaderboardElite.empty())
	{
		// Shown before the request, so that an answer can hide it again however early it comes.
		LoadingSceneobject->SetActive(true);
		PfPlayerData::GetLeaderboardTop();
	}
	else
	{
		FillLeaderboard();
	}
	if (PfPlayerData::LeaderboardEliteLastSeason.empty())
	{
		PfPlayerData::GetLeaderboardTopSeason();
	}
	else
	{
		FillLastSeasonTop3();
	}
	FillUser();
}

void UiEliteLeaderboardController::OnLeaderboardDataReceived(std::string inType)
{
	if (inType == GlobalStrings::CurrentLeaderboardMsg)
	{
		FillLeaderboard();
	}
	else if (inType == GlobalStrings::LastSeasonLeaderboardMsg)
	{
		FillLastSeasonTop3();
	}
}

// The message carries no type, so the same notice serves whichever request failed. It stays until
// the next LoadLeadeboard.
void UiEliteLeaderboardController::OnLeaderboardDataFailed()
{
	FailedSceneObject->SetActive(true);
	LoadingSceneobject->SetActive(false);
}

void UiEliteLeaderboardController::FillLeaderboard()
{
	const std::vector<LeaderboardItemInfo>& rows = PfPlayerData::LeaderboardElite;
	LoadingSceneobject->SetActive(false);
	List->SetItems(rows);
	for (std::size_t i = 0; i < CurrentTopPositions.size(); ++i)
	{
		CurrentTopPositions[i]->SetText(i < rows.size() ? rows[i].PlayerName : GetText(GlobalStrings::NotAvailable));
	}
}

void UiEliteLeaderboardController::FillLastSeasonTop3()
{
	constexpr const char* COLORS[] = {"<color=#E8A744FF>", "<color=#4DA0CCFF>", "<color=#BD866EFF>"};
	const std::vector<LeaderboardItemInfo>& rows = PfPlayerData::LeaderboardEliteLastSeason;
	for (std::size_t i = 0; i < PreviousPositions.size(); ++i)
	{
		// The closing tag comes before the dot, so the colour covers the rank number and not the
		// name. With one row loaded, the second label shows 2 and the placeholder.
		PreviousPositions[i]->SetText((i < std::size(COLORS) ? COLORS[i] : "") + std::to_string(i + 1) + "</color>. " +
		                              (i < rows.size() ? rows[i].PlayerName : GlobalStrings::NotAvailable));
	}
}

void UiEliteLeaderboardController::FillUser()
{
	const StatisticValue* points = PfPlayerData::UserStatistics.Find(ELITE_STARS);
	// Without an entry for the elite points the player counts as unranked: the notice replaces
	// header and row, and the return below leaves UserItem untouched.
	Unranked->SetActive(points == nullptr);
	Header->SetActive(points != nullptr);
	UserSceneobject->SetActive(points != nullptr);
	if (points == nullptr)
	{
		return;
	}
	// SetData adds 1 to the position, so 1 is taken off here: rank 57 is passed as 56 and shown as
	// 57.
	LeaderboardItemInfo own{.Position = PfPlayerData::ElitePosition - 1,
	                        .PlayerName = OwnName(),
	                        .AvatarIndex = PfPlayerData::PlayerIconIndex,
	                        .StatisticValue = points->Value,
	                        .Country = PfPlayerData::UserCountry,
	                        .OtherStatistics = {}};
	// Copied because SetData reads the wins from OtherStatistics; without them the player's own
	// row would show 0 wins.
	for (const auto& [name, statistic] : PfPlayerData::UserStatistics)
	{
		own.OtherStatistics[name] = {.Name = name, .Value = statistic.Value, .Version = statistic.Version};
	}
	UserItem->SetData(own);
}
