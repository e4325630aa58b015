#include "game/menus/social/FriendRequestBadge.h"

#include "engine/core/Fields.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/messages/Messenger.h"

namespace
{

const engine::Registration<FriendRequestBadge> FRIEND_REQUEST_BADGE("FriendRequestBadge");

} // namespace

void FriendRequestBadge::Describe(engine::TypeDescription& outType)
{
	outType.Field("Dot", &FriendRequestBadge::Dot);
}

void FriendRequestBadge::HandleEnabled()
{
	Messenger<>::Listen(this, Messages::RequestFriendsRefresh, &FriendRequestBadge::HandleRequestsChanged);
	HandleRequestsChanged();
}

void FriendRequestBadge::HandleRequestsChanged()
{
	Dot->SetActive(!PfPlayerData::FriendRequestList.empty());
}
