#include "game/menus/social/UiFriendsList.h"

#include "engine/core/Fields.h"
#include "game/core/data/ListExtension.h"

namespace
{

const engine::Registration<UiFriendsList> UI_FRIENDS_LIST("UiFriendsList");
const engine::Registration<UiFriendsRequestList> UI_FRIENDS_REQUEST_LIST("UiFriendsRequestList");

} // namespace

void UiFriendsList::Describe(engine::TypeDescription& outType)
{
	VirtualizedList::Describe(outType);
	outType.Operation("OnLocalize", &UiFriendsList::Refresh);
}

bool UiFriendsList::IsEqual(const std::vector<FriendItemInfo>& inItems) const
{
	return ListExtension::CompareLists(inItems, Items());
}
