/*
 * Shows the compact friends list with three friends and then with none, using a small template of
 * its own. The friends are written to the shared account, and the controller copies them to the
 * list only when LoadFriendsList is called, so each change is followed by a call.
 */
#include "apps/scripted/SampleAccount.h"
#include "engine/core/Template.h"
#include "engine/ui/NamedButton.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PlayerFields.h"
#include "game/menus/social/UiFriendsList.h"
#include "unused/menus/social/UiFriendsListController.h"

#include "tests/game/menus/SocialScreensTest.h"
#include "tests/support/OwnData.h"

#include <gtest/gtest.h>

using engine::SceneObject;

TEST_F(SocialScreensTest, CompactListShowsTheLatestFriendsFirst)
{
	// Has to come before the template is loaded below, or the corner would be built from other
	// data.
	ReplaceData(
	    "templates/Menu/FriendsCorner.xml",
	    R"(<Object name="Corner"><Canvas/><UiFriendsListController List="List" NoFriends="Nobody"/><Object name="Nobody"/>
		<Object name="List" template="Menu/RowList"><UiRect Size="900 600"/>
			<UiFriendsList Content="Content" VerticalBar="Bar/Handle" Row="Menu/FriendRow" RowHeight="110"/></Object></Object>)");
	const SceneObject& corner = *engine::Template::Load("Menu/FriendsCorner").Instantiate();
	const auto& list = *corner.Find("List")->GetComponent<UiFriendsList>();
	WritableAccount::Player.FriendsList = MakeFriends(3);
	corner.GetComponent<UiFriendsListController>()->LoadFriendsList();
	ASSERT_EQ(list.Count(), 3);
	EXPECT_EQ(list.Items().front().PlayerName, "Friend 2");
	// The notice and the rows exclude each other: it is hidden while there are friends and comes
	// back once the list is empty.
	EXPECT_FALSE(corner.Find("Nobody")->IsActive());
	WritableAccount::Player.FriendsList.clear();
	corner.GetComponent<UiFriendsListController>()->LoadFriendsList();
	EXPECT_EQ(list.Count(), 0);
	EXPECT_TRUE(corner.Find("Nobody")->IsActive());
}
