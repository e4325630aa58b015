#include "engine/audio/AudioListener.h"
#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "game/presentation/cameras/CameraIdentification.h"
#include "game/presentation/sectors/Sector.h"
#include "game/settings/options/VideoSettings.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using namespace engine;
using CameraType = CameraProfileManagerBase::CameraType;

namespace
{

class CameraProfileManagerTest : public testing::Test
{
protected:
	void SetUp() override { m_Manager = SceneObject::Create("Manager").AddComponent<CameraProfileManager>(); }
	void TearDown() override { Scenes::Clear(); }

	Camera& AddCamera(const std::string& inType, const Vector3& inPosition)
	{
		const Template camera =
		    MakeTemplate("Camera" + inType, "<Object name=\"" + inType +
		                                        "\"><Camera/><AudioListener/><CameraIdentification m_CameraType=\"" +
		                                        inType + "\"/></Object>");
		return *camera.Instantiate(inPosition, {})->GetComponent<Camera>();
	}

	// Returns the names of the enabled cameras, and checks that the audio listener belongs to them.
	static std::string Running()
	{
		std::string names;
		for (const Camera* camera : Camera::All())
		{
			names += camera->Holder().Name() + " ";
			EXPECT_EQ(camera->GetComponent<AudioListener>(), AudioListener::Current());
		}
		return names;
	}

	static void Run(int inFrames)
	{
		for (int i = 0; i < inFrames; ++i)
		{
			Frame::Run(0.05);
		}
	}

	static constexpr Vector3 AWAY{10.0f, 0.0f, 0.0f};

	Ref<CameraProfileManager> m_Manager;
};

} // namespace

TEST_F(CameraProfileManagerTest, ShowsOneCameraAndFallsBack)
{
	std::string events;
	m_Manager->OnCameraRegistered.Add(
	    [&events](CameraType, Camera* inCamera) { events += "+" + inCamera->Holder().Name() + " "; });
	m_Manager->OnActiveCameraChanged.Add([&events](CameraType inType, Camera* inCamera) {
		events +=
		    std::to_string(static_cast<int>(inType)) + (inCamera != nullptr ? inCamera->Holder().Name() : "-") + " ";
	});
	m_Manager->ActivateCamera(CameraType::CutScene); // doesn't exist yet
	Camera& cutScene = AddCamera("CutScene", AWAY);
	EXPECT_EQ(Running(), "CutScene ");
	EXPECT_EQ(events, "2- +CutScene ");
	AddCamera("Player", AWAY);
	EXPECT_EQ(Running(), "CutScene ");
	m_Manager->ActivateCamera(CameraType::Player);
	EXPECT_EQ(Running(), "Player ");
	EXPECT_EQ(CameraProfileManagerBase::ActiveCamera(), CameraProfileManagerBase::PlayerCamera());
	const SceneObject* probe = FindObject("SectorSystemCollision");
	ASSERT_NE(probe, nullptr);
	EXPECT_EQ(probe->Position(), AWAY);

	CameraProfileManagerBase::PlayerCamera()->Holder().Destroy();
	Run(1);
	EXPECT_EQ(Running(), "CutScene ");
	AddCamera("Player", AWAY); // replaces the lost one
	EXPECT_EQ(Running(), "Player ");
	cutScene.Holder().Destroy();
	Run(1);
	EXPECT_EQ(Running(), "Player ");
	EXPECT_EQ(CameraProfileManagerBase::CutSceneCamera(), nullptr);
}

TEST_F(CameraProfileManagerTest, PlayerCameraStaysOffUntilThePlayerIsPlaced)
{
	// Characters are created high above the map, and a slow server may take a while to place them.
	Camera& player = AddCamera("Player", {0.5f, 1000.0f, -0.9f});
	Run(100);
	EXPECT_EQ(Running(), "");
	player.Holder().SetPosition({1.0f, 3.0f, 0.0f});
	Run(1);
	EXPECT_EQ(Running(), "Player ");

	// Another camera that is requested meanwhile is shown first.
	player.Holder().Destroy();
	Run(1);
	AddCamera("Player", {});
	AddCamera("CutScene", AWAY);
	m_Manager->ActivateCamera(CameraType::CutScene);
	Run(20);
	EXPECT_EQ(Running(), "CutScene ");
	m_Manager->ActivateCamera(CameraType::Player);
	Run(20);
	EXPECT_EQ(Running(), "CutScene ");
	CameraProfileManagerBase::PlayerCamera()->Holder().SetPosition(AWAY);
	Run(1);
	EXPECT_EQ(Running(), "Player ");
}

TEST_F(CameraProfileManagerTest, TeleportedCameraShowsTheNewSectorInTheSameFrame)
{
	Camera& player = AddCamera("Player", AWAY);
	MakeTemplate("Room",
	             R"(<Object name="Room" layer="31" position="50 0 0"><BoxCollider Size="10 10 10" IsTrigger="true"/>
		<Sector_Wrapper m_LayerMask="-2147483648"/></Object>)")
	    .Instantiate();
	Run(3);
	const auto& room = *FindObject("Room")->GetComponent<Sector>();
	for (const float outside : {10.0f, 44.5f}) // the room begins at 45
	{
		player.Holder().SetPosition({outside, 0.0f, 0.0f});
		Run(5);
		EXPECT_FALSE(room.IsShown());
		player.Holder().SetPosition({45.7f, 0.0f, 0.0f});
		Frame::Run(0.001); // too short for a step of the physics
		EXPECT_TRUE(room.IsShown()) << outside;
	}
}

TEST_F(CameraProfileManagerTest, DestroyingAnOldCameraKeepsItsSuccessor)
{
	Camera& first = AddCamera("Player", AWAY);
	Camera& second = AddCamera("Player", AWAY);
	first.Holder().Destroy();
	Run(2);
	EXPECT_EQ(CameraProfileManagerBase::PlayerCamera(), &second);
	EXPECT_EQ(Camera::All(), std::vector<Camera*>{&second});
}

TEST_F(CameraProfileManagerTest, ShaderQualityLimitsTheResolution)
{
	struct Limit
	{
		Settings::ShaderQuality Shaders;
		int Width;
		int Height;
		int ExpectedWidth;
	};
	const Limit limits[] = {{Settings::ShaderQuality::Low, 1920, 1080, 1280},
	                        {Settings::ShaderQuality::High, 2560, 1440, 1920},
	                        {Settings::ShaderQuality::High, 1280, 720, 1280}};
	for (const Limit& limit : limits)
	{
		Settings::VideoSettings::m_Shaders.SetValue(limit.Shaders);
		Screen::SetResolution(limit.Width, limit.Height);
		AddCamera("Environment", AWAY);
		EXPECT_EQ(Screen::RenderWidth(), limit.ExpectedWidth);
		EXPECT_EQ(Screen::Width(), limit.Width); // the HUD stays sharp
	}
	// The player enlarges the window during the match. When the match ends, the limit ends as well.
	Screen::SetResolution(1600, 1200);
	EXPECT_EQ(Screen::RenderHeight(), 1080);
	EXPECT_EQ(Screen::RenderWidth(), 1440);
	m_Manager->Holder().Destroy();
	Run(1);
	EXPECT_EQ(Screen::RenderHeight(), 1200);
	Screen::SetResolution(1280, 720);
}
