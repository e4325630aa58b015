#include "game/menus/lobby/UiPrelobbyScreens.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/social/UiFriendsList.h"
#include "game/menus/social/UiLeaderboard.h"
#include "game/menus/widgets/UiToggle.h"

#include <algorithm>

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiPrelobbyCasual> UI_PRELOBBY_CASUAL("UiPrelobbyCasual");
const engine::Registration<UiPrelobbyRanked> UI_PRELOBBY_RANKED("UiPrelobbyRanked");

// Not part of either screen, because both share it.
constexpr const char* JOIN_PANEL = "PartyJoin";

} // namespace

void UiPrelobbyScreen::DescribeBase(engine::TypeDescription& outType)
{
	outType.Field("ToggleGroup", &UiPrelobbyScreen::ToggleGroup);
	outType.Field("PrelobbyScreen", &UiPrelobbyScreen::PrelobbyScreen);
	outType.Field("InfoScreen", &UiPrelobbyScreen::InfoScreen);
	outType.Field("FriendsList", &UiPrelobbyScreen::FriendsList);
	outType.Field("NumOnlinePlayers", &UiPrelobbyScreen::NumOnlinePlayers);
	outType.Operation("OpenLobby", &UiPrelobbyScreen::OpenLobby);
}

void UiPrelobbyScreen::HandleEnabled()
{
	Messenger<>::Listen(this, Messages::FriendsListRefreshed, &UiPrelobbyScreen::FriendsListRefreshed);
	ToggleGroup->FollowTabs(*this, &UiPrelobbyScreen::TabSelected);
	_timePassed = 0.0f;
}

void UiPrelobbyScreen::HandleDisabled()
{
	if (FriendsList)
	{
		FriendsList->ClearItems();
	}
}

void UiPrelobbyScreen::OpenLobby()
{
	TabSelected(0);
}

void UiPrelobbyScreen::TabSelected(int inTabId)
{
	UiToggle* tab = ToggleGroup->Tabs().at(static_cast<std::size_t>(inTabId));
	tab->SetIsOn(true);
	PrelobbyScreen->SetActive(tab->TabName == "Prelobby");
	InfoScreen->SetActive(tab->TabName == "Info");
	if (PrelobbyScreen->IsActiveSelf())
	{
		engine::UiManager::Show(JOIN_PANEL);
		LoadFriendsList();
		PfPlayerData::GetFriendsList(true);
	}
	else
	{
		engine::UiManager::Hide(JOIN_PANEL);
	}
}

void UiPrelobbyScreen::FriendsListRefreshed()
{
	if (FriendsList && FriendsList->Holder().IsActive())
	{
		LoadFriendsList();
	}
}

void UiPrelobbyScreen::LoadFriendsList()
{
	const std::vector<FriendItemInfo>& friends = PfPlayerData::FriendsList;
	const auto online =
	    std::count_if(friends.begin(), friends.end(), [](const FriendItemInfo& inFriend) { return inFriend.IsOnline; });
	NumOnlinePlayers->SetText(
	    GetText(GlobalStrings::StrOnlineUsersCount, std::to_string(online), std::to_string(friends.size())));
	if (!FriendsList || FriendsList->IsEqual(friends))
	{
		return;
	}
	FriendsList->ClearItems();
	if (!friends.empty())
	{
		FriendsList->SetItems(friends);
	}
}

void UiPrelobbyScreen::HandleUpdate()
{
	_timePassed += engine::Time::Delta();
	if (_timePassed > RefreshTime && FriendsList)
	{
		_timePassed = 0.0f;
		if (FriendsList->Holder().IsActive())
		{
			PfPlayerData::GetFriendsList(true);
		}
	}
}

// --- Casual ---

void UiPrelobbyCasual::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("EstimatedWaitingTime", &UiPrelobbyCasual::EstimatedWaitingTime);
}

void UiPrelobbyCasual::OpenLobby()
{
	UiPrelobbyScreen::OpenLobby();
	EstimatedWaitingTime->SetText(GetText(GlobalStrings::StrLobbyEstimatedWait, "20"));
}

// --- Ranked ---

void UiPrelobbyRanked::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("LeaderboardScreen", &UiPrelobbyRanked::LeaderboardScreen);
}

void UiPrelobbyRanked::TabSelected(int inTabId)
{
	UiPrelobbyScreen::TabSelected(inTabId);
	const bool isLeaderboard = ToggleGroup->Tabs().at(static_cast<std::size_t>(inTabId))->TabName == "Leaderboard";
	LeaderboardScreen->SetActive(isLeaderboard);
	if (isLeaderboard)
	{
		LeaderboardScreen->GetComponent<UiEliteLeaderboardController>()->LoadLeadeboard();
	}
}
