#include "game/server/host/ServerLifetime.h"

#include "engine/core/Frame.h"

#include "tests/game/match/ServerMatch.h"

using engine::Application;

using ServerLifetimeTest = ServerMatch;

TEST_F(ServerLifetimeTest, WhoStaysAfterTheMatchDoesNotHoldTheServer)
{
	engine::SceneObject::Create("Lifetime").AddComponent<ServerLifetime>().Holder().SurviveSceneLoads();
	StartDuel();
	Run(70.0);
	EXPECT_FALSE(Application::IsQuitting()) << "they play";
	Mode().SetGameState(State::Quit);
	Run(50.0);
	EXPECT_FALSE(Application::IsQuitting()) << "they look at the results";
	Run(15.0);
	EXPECT_TRUE(Application::IsQuitting());
	EXPECT_EQ(Application::Status(), 0);
	EXPECT_EQ(ClientManager::ClientsCount(), 2);
}
