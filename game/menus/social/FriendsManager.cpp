#include "game/menus/social/FriendsManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuNotices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/lobby/PrelobbyManagerRest.h"
#include "game/menus/shell/MainMenuManager.h"

#include <algorithm>

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<FriendsManager> FRIENDS_MANAGER("FriendsManager");

constexpr double SECONDS_BEFORE_PRESENCE = 5.0;
constexpr double SECONDS_BETWEEN_PRESENCE = 24.0;
constexpr double SECONDS_IGNORED = 600.0;
constexpr float SECONDS_SHOWN = 15.0f;

} // namespace

void FriendsManager::HandleCreated()
{
	PfPlayerData::OnInvitation.Add(&FriendsManager::AskForIntitation);
	Messenger<>::AddListener(Messages::FriendsListRefreshed, {this, &FriendsManager::FriendsListRefreshed});
}

void FriendsManager::HandleDestroyed()
{
	PfPlayerData::OnInvitation.Remove(&FriendsManager::AskForIntitation);
	m_RequestHolder.CleanUpAndAssign(nullptr);
}

void FriendsManager::HandleStarted()
{
	_invitationWaiting = false;
	StartTask(AutoSend());
	StartTask(AutoGetFriendsRequest());
}

engine::Task FriendsManager::AutoSend()
{
	co_await engine::Seconds(SECONDS_BEFORE_PRESENCE);
	while (true)
	{
		PfPlayerData::SendIsConnected();
		co_await engine::Seconds(SECONDS_BETWEEN_PRESENCE);
	}
}

engine::Task FriendsManager::AutoGetFriendsRequest()
{
	while (true)
	{
		PfPlayerData::GetFriendRequests();
		co_await engine::Seconds(2.0);
		PfPlayerData::GetOnlineFriends(false);
		co_await engine::Seconds(3.0);
	}
}

// --- Invitations ---

void FriendsManager::AskForIntitation(const InvitationRequest& inRequest)
{
	_nextUserInvitation = inRequest;
	_invitationWaiting = true;
}

void FriendsManager::HandleUpdate()
{
	const MainMenuManager* menu = MainMenuManager::Instance();
	if (!_invitationWaiting || menu == nullptr || !menu->IsInterruptableScene())
	{
		return;
	}
	_invitationWaiting = false;
	const InvitationRequest& request = _nextUserInvitation;
	const std::vector<FriendItemInfo>& friends = PfPlayerData::FriendsList;
	const auto sender = std::find_if(friends.begin(), friends.end(), [&request](const FriendItemInfo& inFriend) {
		return inFriend.PlayerName == request.UserName;
	});
	if (sender == friends.end())
	{
		// A friend who has just accepted the player's request isn't on the list yet.
		m_LooksForSender = !m_LooksForSender;
		if (m_LooksForSender)
		{
			PfPlayerData::GetFriendsList(false);
		}
		return;
	}
	m_LooksForSender = false;
	if (!IsIgnored(request.UserName))
	{
		StartTask(ShowNotification(*sender, request));
	}
}

void FriendsManager::FriendsListRefreshed()
{
	_invitationWaiting = _invitationWaiting || m_LooksForSender;
}

bool FriendsManager::IsIgnored(const std::string& inUserName)
{
	const auto ignored = _ignoreList.find(inUserName);
	if (ignored == _ignoreList.end())
	{
		return false;
	}
	if (engine::Time::UnscaledNow() - ignored->second <= SECONDS_IGNORED)
	{
		return true;
	}
	_ignoreList.erase(ignored);
	return false;
}

engine::Task FriendsManager::ShowNotification(FriendItemInfo inFriend, InvitationRequest inRequest)
{
	co_await SpriteLoader::LoadPlayerIconSprite(nullptr, m_RequestHolder, inFriend.AvatarIndex,
	                                            AssetBundlePriority::PlayerFPV);
	const auto picture = m_RequestHolder.Sprite();
	if (picture == nullptr)
	{
		co_return;
	}
	const auto answer = [&inRequest](const char* inButton, const char* inKey,
	                                 void (*inAction)(const InvitationRequest&)) {
		return engine::NoticeButton{
		    .Name = inButton, .Label = GetText(inKey), .Action = [inAction, inRequest] { inAction(inRequest); }};
	};
	engine::NoticeRequest notice;
	notice.Template = "MainMenu_InvitationNotification";
	notice.Seconds = SECONDS_SHOWN;
	notice.IsQueued = true;
	notice.Title = inFriend.PlayerName;
	notice.Message = NewMenus::Utils::StrGetRankNameWithColor(inFriend.RankId);
	notice.Icon = picture;
	notice.Buttons = {answer("Denny - Button", GlobalStrings::StrInviteDenny, &DontAcceptInvitation),
	                  answer("Accept - Button", GlobalStrings::StrInviteAccept, &AcceptInvitation),
	                  answer("Ignore - Button", GlobalStrings::StrInviteIgnore, &IgnoreInvitation)};
	engine::UiManager::ShowNotice(notice);
}

void FriendsManager::AcceptInvitation(const InvitationRequest& inRequest)
{
	// There are no parties once the menu is closed.
	if (PrelobbyManagerRest* party = PrelobbyManagerRest::Instance())
	{
		party->JoinSelectedId(inRequest.GameId);
	}
}

void FriendsManager::IgnoreInvitation(const InvitationRequest& inRequest)
{
	_ignoreList[inRequest.UserName] = engine::Time::UnscaledNow();
}
