#include "game/menus/social/FriendRequestsMark.h"

#include "engine/core/Fields.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/messages/Messenger.h"

namespace
{

const engine::Registration<FriendRequestsMark> FRIEND_REQUESTS_MARK("FriendRequestsMark");

} // namespace

void FriendRequestsMark::Describe(engine::TypeDescription& outType)
{
	outType.Field("Dot", &FriendRequestsMark::Dot);
}

void FriendRequestsMark::HandleEnabled()
{
	Messenger<>::AddListener(Messages::RequestFriendsRefresh, {this, &FriendRequestsMark::HandleRequestsChanged});
	HandleRequestsChanged();
}

void FriendRequestsMark::HandleDisabled()
{
	Messenger<>::RemoveListener(Messages::RequestFriendsRefresh, {this, &FriendRequestsMark::HandleRequestsChanged});
}

void FriendRequestsMark::HandleRequestsChanged()
{
	Dot->SetActive(!PfPlayerData::FriendRequestList.empty());
}
