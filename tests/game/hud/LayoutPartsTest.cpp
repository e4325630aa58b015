#include "engine/core/Scene.h"
#include "game/hud/round/SafeStatusHUD.h"
#include "game/match/heist/VaultDoor.h"
#include "game/stats/records/PlayerMatchStatsHolder.h"

#include "tests/game/hud/LayoutPartsTest.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using engine::SceneObject;

TEST(SafeStatusHUDTest, ListensOnlyToItsCurrentSafe)
{
	SceneObject& layout = BuildLayout(R"(<Object name="Part"><Object name="Status"><SafeStatusHUD/></Object>
		<Object name="First"><VaultDoor/></Object><Object name="Second"><VaultDoor/></Object></Object>)");
	auto& status = *layout.Find("Status")->GetComponent<SafeStatusHUD>();
	auto& first = *layout.Find("First")->GetComponent<VaultDoor>();
	auto& second = *layout.Find("Second")->GetComponent<VaultDoor>();
	status.Init(&first, engine::Color());
	first.StartOpening();
	EXPECT_FALSE(first.OnSafeContentCountChanged.IsEmpty());
	first.SetClosed();
	EXPECT_TRUE(first.OnSafeContentCountChanged.IsEmpty());
	first.StartOpening();
	status.Init(&second, engine::Color());
	EXPECT_TRUE(first.OnSafeStateChanged.IsEmpty() && first.OnSafeContentCountChanged.IsEmpty());
	EXPECT_FALSE(second.OnSafeStateChanged.IsEmpty());
	layout.Find("Status")->Destroy();
	RunFrame();
	EXPECT_TRUE(second.OnSafeStateChanged.IsEmpty() && second.OnSafeContentCountChanged.IsEmpty());
	engine::Scenes::Clear();
}
