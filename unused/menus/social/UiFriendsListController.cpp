#include "unused/menus/social/UiFriendsListController.h"

#include "engine/core/Fields.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/menus/social/UiFriendsList.h"

namespace
{

const engine::Registration<UiFriendsListController> UI_FRIENDS_LIST_CONTROLLER("UiFriendsListController");

} // namespace

void UiFriendsListController::Describe(engine::TypeDescription& outType)
{
	outType.Field("List", &UiFriendsListController::List);
	outType.Field("NoFriends", &UiFriendsListController::NoFriends);
	outType.Operation("LoadFriendsList", &UiFriendsListController::LoadFriendsList);
}

void UiFriendsListController::LoadFriendsList()
{
	const std::vector<FriendItemInfo>& friends = PfPlayerData::FriendsList;
	NoFriends->SetActive(friends.empty());
	List->SetItems({friends.rbegin(), friends.rend()});
}
