#include "engine/core/Scene.h"
#include "engine/net/Network.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "game/match/respawn/PlayerRespawnPointManager.h"
#include "game/net/NetworkSetUp.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/settings/options/VideoSettings.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::Network;
using engine::SceneObject;
using engine::Vector3;

namespace
{

// A level that is opened without a match. Its only spawn point belongs to the police.
constexpr const char* LEVEL = R"(<Object name="Level">
	<Object name="Eyes"><Camera/></Object>
	<Object name="Start" active="false">
		<GameInitializer m_DefaultPlayer="Solo" m_ServerFreeCamera="Flyer"/>
		<Object name="Group"><PlayerRespawnTrigger m_PrimaryRespawner="true"><m_Respawners>
			<Item>Police</Item>
		</m_Respawners></PlayerRespawnTrigger>
			<Object name="Police" position="5 0 7" rotation="0 90 0"><PlayerRespawnPoint m_RespawnerType="TeamBlue"/></Object>
		</Object>
	</Object>
</Object>)";

class GameInitializerTest : public testing::Test
{
protected:
	// Call it after the network role is decided.
	void StartLevel()
	{
		MakeTemplate("Solo", R"(<Object name="Solo" active="false"/>)");
		MakeTemplate("Flyer", R"(<Object name="Flyer" active="false"/>)");
		SceneObject& level = *MakeTemplate("Level", LEVEL).Instantiate();
		m_Eyes = level.Find("Eyes");
		auto& cameras = SceneObject::Create("Cameras").AddComponent<CameraProfileManager>();
		cameras.RegisterCameraType(CameraProfileManager::CameraType::Player, *m_Eyes->GetComponent<engine::Camera>());
		level.Find("Start")->SetActive(true);
		RunSeconds(0.1);
	}

	engine::Ref<SceneObject> m_Eyes; // the player's camera
};

} // namespace

TEST_F(GameInitializerTest, PlayerSpawnsAtThePolicePointWithoutAMatch)
{
	StartLevel();
	const SceneObject* player = engine::FindObject("Solo");
	ASSERT_NE(player, nullptr);
	EXPECT_TRUE(player->IsActive());
	EXPECT_EQ(player->Position(), Vector3(5.0f, 0.0f, 7.0f));
	EXPECT_NEAR(player->Euler().Y, 90.0f, 0.01f);
	EXPECT_EQ(engine::FindObject("Flyer"), nullptr);
	EXPECT_TRUE(m_Eyes->IsActive());
}

TEST_F(GameInitializerTest, ServerGetsAFreeCamera)
{
	SetUpNetwork();
	Network::StartServer({engine::EndPoint::LOOPBACK, 0, {}});
	RunFrame();
	ASSERT_TRUE(Network::IsRunning());
	SceneObject::Create("Points").AddComponent<PlayerRespawnPointManager>();
	StartLevel();
	const SceneObject* camera = engine::FindObject("Flyer");
	ASSERT_NE(camera, nullptr);
	EXPECT_EQ(camera->Position(), Vector3(5.0f, 1.0f, 7.0f));
	EXPECT_EQ(engine::FindObject("Solo"), nullptr);
	EXPECT_FALSE(m_Eyes->IsActive());
}

TEST_F(GameInitializerTest, ClientWaitsForItsEntity)
{
	SetUpNetwork();
	Network::StartClient();
	RunFrame();
	ASSERT_TRUE(Network::IsRunning());
	StartLevel();
	EXPECT_EQ(engine::FindObject("Solo"), nullptr);
	EXPECT_EQ(engine::FindObject("Flyer"), nullptr);
}

TEST_F(GameInitializerTest, PlayerSpawnsInEveryMapWithoutAServer)
{
	Settings::VideoSettings::m_Graphics.SetValue(Settings::BasicVideoQuality::Low);
	for (const char* map : {"HarborBank", "MeridianBank", "StripMall"})
	{
		engine::Scenes::Load(map);
		RunSeconds(1.0);
		const SceneObject* player = engine::FindObject("Solo");
		ASSERT_NE(player, nullptr) << map;
		EXPECT_TRUE(player->IsActive()) << map;
		EXPECT_NEAR(player->Position().Y, 0.0f, 0.2f) << map;
		EXPECT_NE(engine::PostProcessing::ProfileOfScreen(), nullptr) << map << ": its colours, even at low quality";
	}
}
