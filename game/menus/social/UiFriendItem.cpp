#include "game/menus/social/UiFriendItem.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuColors.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/lobby/PrelobbyManagerRest.h"

#include <algorithm>

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiFriendItem> UI_FRIEND_ITEM("UiFriendItem");
const engine::Registration<UiFriendRequestItem> UI_FRIEND_REQUEST_ITEM("UiFriendRequestItem");

constexpr const char* IS_IN_PARTY = "Is_InParty";

constexpr engine::Color ONLINE{0.0f, 1.0f, 0.0f, 1.0f};
constexpr engine::Color OFFLINE{1.0f, 0.0f, 0.0f, 1.0f};

// Returns the text key for the status of a friend who is online.
const char* StageOf(const std::string& inName)
{
	const PrelobbyManagerRest* party = PrelobbyManagerRest::Instance();
	if (party == nullptr)
	{
		return GlobalStrings::StrIsOnline;
	}
	if (std::ranges::find(party->Players(), inName, &PrelobbyUser::Name) != party->Players().end())
	{
		return IS_IN_PARTY;
	}
	const std::vector<std::string>& invited = party->InvitedFriends();
	return std::ranges::find(invited, inName) != invited.end() ? GlobalStrings::StrIsInvited
	                                                           : GlobalStrings::StrIsOnline;
}

} // namespace

void UiFriendItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("Name", &UiFriendItem::Name);
	outType.Field("RankName", &UiFriendItem::RankName);
	outType.Field("InvitationStage", &UiFriendItem::InvitationStage);
	outType.Field("ProfileImage", &UiFriendItem::ProfileImage);
	outType.Field("IsOnlineImage", &UiFriendItem::IsOnlineImage);
	outType.Field("InviteImage", &UiFriendItem::InviteImage);
	outType.Operation("OnClickedUnlink", &UiFriendItem::OnClickedUnlink);
}

void UiFriendItem::SetData(const FriendItemInfo& inData)
{
	_friendData = inData;
	_unlinkClicked = false;
	_canBeInvited = false;
	Name->SetText(inData.PlayerName);
	m_Portrait.Load(ProfileImage, inData.AvatarIndex);
	if (IsOnlineImage)
	{
		IsOnlineImage->SetColor(inData.IsOnline ? ONLINE : OFFLINE);
	}
	if (RankName)
	{
		const auto rank = static_cast<std::size_t>(inData.RankId);
		RankName->SetText(NewMenus::Utils::StrGetRankName(inData.RankId));
		RankName->SetColor(NewMenus::Utils::StrGetRankTextColor(
		    rank < PfGameData::RankPoints.size() ? PfGameData::RankPoints[rank].RankCat : 0));
	}
	if (!InvitationStage)
	{
		return;
	}
	if (!_button)
	{
		_button = GetComponent<engine::Button>();
		_button->OnClicked.Add(this, &UiFriendItem::OnClicked);
	}
	SetInvite(inData);
}

void UiFriendItem::SetInvite(const FriendItemInfo& inData)
{
	m_Stage = inData.IsOnline ? StageOf(inData.PlayerName) : GlobalStrings::StrIsOffline;
	_canBeInvited = inData.IsOnline && m_Stage != IS_IN_PARTY;
	InvitationStage->SetText(GetText(m_Stage));
	if (InviteImage)
	{
		InviteImage->Holder().SetActive(_canBeInvited);
	}
}

void UiFriendItem::HandleUpdate()
{
	// Friends come into the party and leave it, and invitations end with it.
	if (InvitationStage && _friendData.IsOnline && m_Stage != StageOf(_friendData.PlayerName))
	{
		SetInvite(_friendData);
	}
}

void UiFriendItem::OnClicked()
{
	PrelobbyManagerRest* party = PrelobbyManagerRest::Instance();
	if (_canBeInvited && party != nullptr)
	{
		InvitationStage->SetText(GetText(GlobalStrings::StrIsInvited));
		party->SendPlayInvitation(_friendData.PlayerName);
	}
}

void UiFriendItem::OnClickedUnlink()
{
	if (!std::exchange(_unlinkClicked, true))
	{
		PfPlayerData::RemoveFriendFromList(_friendData);
	}
}

// --- Requests ---

void UiFriendRequestItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("Name", &UiFriendRequestItem::Name);
	outType.Operation("AnswerRequest", &UiFriendRequestItem::AnswerRequest);
}

void UiFriendRequestItem::SetData(const FriendRequestInfo& inData)
{
	_friendData = inData;
	Name->SetText(inData.PlayerName);
	_isUsable = true;
}

void UiFriendRequestItem::AnswerRequest(bool inIsAccepted)
{
	if (!std::exchange(_isUsable, false))
	{
		return;
	}
	if (inIsAccepted)
	{
		PfPlayerData::AcceptFriendRequest(_friendData);
	}
	else
	{
		PfPlayerData::CancelFriendRequest(_friendData);
	}
}
