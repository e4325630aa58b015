#include "game/menus/social/UiFriendsScreenManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/core/Unicode.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/AccountRules.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/social/UiFriendsList.h"
#include "game/menus/widgets/UiToggle.h"

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiFriendsScreenManager> UI_FRIENDS_SCREEN_MANAGER("UiFriendsScreenManager");

} // namespace

void UiFriendsScreenManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("ToggleGroup", &UiFriendsScreenManager::ToggleGroup);
	outType.Field("FriendsTab", &UiFriendsScreenManager::FriendsTab);
	outType.Field("SearchTab", &UiFriendsScreenManager::SearchTab);
	outType.Field("FriendsRequestTab", &UiFriendsScreenManager::FriendsRequestTab);
	outType.Field("FriendsList", &UiFriendsScreenManager::FriendsList);
	outType.Field("NoFriends", &UiFriendsScreenManager::NoFriends);
	outType.Field("InputText", &UiFriendsScreenManager::InputText);
	outType.Field("ResultText", &UiFriendsScreenManager::ResultText);
	outType.Field("NoFriendsRequest", &UiFriendsScreenManager::NoFriendsRequest);
	outType.Field("FriendsRequestList", &UiFriendsScreenManager::FriendsRequestList);
	outType.Operation("OpenScreen", &UiFriendsScreenManager::OpenScreen);
	outType.Operation("InputSearchPressed", &UiFriendsScreenManager::InputSearchPressed);
	outType.Operation("InputSearchBoxChanged", &UiFriendsScreenManager::InputSearchBoxChanged);
}

void UiFriendsScreenManager::HandleEnabled()
{
	_timePassed = 0.0f;
	Messenger<>::Listen(this, Messages::SearchFriend, &UiFriendsScreenManager::InputSearchPressed);
	Messenger<>::Listen(this, Messages::RequestFriendsRefresh, &UiFriendsScreenManager::RequestFriendsRefresh);
	Messenger<>::Listen(this, Messages::FriendsListRefreshed, &UiFriendsScreenManager::FriendsListRefreshed);
	Messenger<std::string>::Listen(this, Messages::SearchFriendResult, &UiFriendsScreenManager::SearchResult);
	ToggleGroup->FollowTabs(*this, &UiFriendsScreenManager::TabSelected);
	Listen(InputText->OnSubmitted, &UiFriendsScreenManager::HandleSubmitted);
}

void UiFriendsScreenManager::TabSelected(int inTabId)
{
	UiToggle* tab = ToggleGroup->Tabs().at(static_cast<std::size_t>(inTabId));
	if (!tab->isOn())
	{
		tab->SetIsOn(true); // calls this function again
		return;
	}
	ResultText->SetText({});
	m_HasAsked = false;
	_selectedTab = inTabId;
	FriendsTab->SetActive(tab->TabName == "Friends");
	SearchTab->SetActive(tab->TabName == "Search");
	FriendsRequestTab->SetActive(tab->TabName == "FriendsRequest");
	if (FriendsTab->IsActiveSelf())
	{
		PfPlayerData::GetFriendsList(true);
		LoadFriendsList();
	}
	else if (FriendsRequestTab->IsActiveSelf())
	{
		LoadFriendsRequestList();
	}
	_timePassed = 0.0f;
}

void UiFriendsScreenManager::HandleUpdate()
{
	_timePassed += engine::Time::Delta();
	if (_timePassed > RefreshTime)
	{
		_timePassed = 0.0f;
		if (FriendsTab->IsActiveSelf())
		{
			PfPlayerData::GetFriendsList(false);
		}
	}
}

// --- Lists ---

void UiFriendsScreenManager::LoadFriendsList()
{
	const std::vector<FriendItemInfo>& friends = PfPlayerData::FriendsList;
	if (!FriendsList->IsEqual(friends))
	{
		NoFriends->SetActive(friends.empty());
		FriendsList->SetItems(friends);
	}
}

void UiFriendsScreenManager::LoadFriendsRequestList()
{
	NoFriendsRequest->SetActive(PfPlayerData::FriendRequestList.empty());
	FriendsRequestList->SetItems(PfPlayerData::FriendRequestList);
}

void UiFriendsScreenManager::FriendsListRefreshed()
{
	if (FriendsTab->IsActiveSelf())
	{
		LoadFriendsList();
	}
}

void UiFriendsScreenManager::RequestFriendsRefresh()
{
	if (FriendsRequestTab->IsActiveSelf())
	{
		LoadFriendsRequestList();
	}
}

// --- Search ---

void UiFriendsScreenManager::InputSearchPressed()
{
	const std::string name = InputText->Text();
	if (name.empty() && m_HasAsked)
	{
		return; // the second click must not replace the result
	}
	if (name == PfPlayerData::AccountInfo.TitleInfo.DisplayName)
	{
		SearchResult(GetText(GlobalStrings::StrFriendsRequestYourself));
	}
	else if (engine::ToUtf16(name).size() < AccountRules::MIN_NAME_LENGTH)
	{
		SearchResult(GetText(GlobalStrings::StrFriendsRequestNameShort));
	}
	else
	{
		PfPlayerData::SendFriendRequest(name);
		InputText->SetText({});
		m_HasAsked = true;
	}
}

void UiFriendsScreenManager::HandleSubmitted(const std::string& inText)
{
	if (!inText.empty()) // empty if a gamepad player only visited the field
	{
		InputSearchPressed();
		InputText->ResumeEditing(); // to correct the name or enter another one
	}
}

void UiFriendsScreenManager::SearchResult(std::string inText)
{
	ResultText->SetText(std::move(inText));
}
