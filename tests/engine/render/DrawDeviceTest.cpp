#include "engine/render/DrawDevice.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasGeometry.h"
#include "engine/render/Font.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/OcclusionPortal.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/TrailRenderer.h"
#include "engine/render/Window.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiElement.h"

#include "tests/support/AllocationCount.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>
#include <utility>

using namespace engine;

namespace
{

// Opens an offscreen window and collects the logged errors.
class DrawDeviceTest : public testing::Test
{
protected:
	void SetUp() override
	{
		Log::SetSink([this](LogLevel inLevel, std::string_view inText) {
			m_Errors += inLevel == LogLevel::Error ? std::string(inText) + "\n" : "";
		});
		WindowOptions options;
		options.Width = 320;
		options.Height = 180;
		options.IsOffscreen = true;
		ASSERT_TRUE(Window::Open(options)) << m_Errors;
	}

	void TearDown() override
	{
		Scenes::Clear();
		Window::Close();
		Log::SetSink({});
	}

	std::size_t CountColors()
	{
		const std::vector<std::uint8_t> pixels = DrawDevice::Current()->ReadFramebuffer();
		std::set<std::uint32_t> colors;
		for (std::size_t i = 0; i + 3 < pixels.size(); i += 4)
		{
			colors.insert(pixels[i] << 16 | pixels[i + 1] << 8 | pixels[i + 2]);
		}
		return colors.size();
	}

	static std::uint32_t ColorAt(int inX, int inY)
	{
		const std::vector<std::uint8_t> pixels = DrawDevice::Current()->ReadFramebuffer();
		const std::size_t place = static_cast<std::size_t>(inY * 320 + inX) * 4;
		return pixels[place] << 16 | pixels[place + 1] << 8 | pixels[place + 2];
	}

	static MeshRenderer& CreateBox(const Vector3& inPosition, const Color& inColor, int inLayer = 0)
	{
		SceneObject& object = SceneObject::Create("Box");
		object.SetPosition(inPosition);
		object.SetLayer(inLayer);
		auto& box = object.AddComponent<MeshRenderer>();
		box.SetMesh(Resources::Load<Mesh>("Shapes/Box"));
		box.SetSharedMaterial(std::make_shared<Material>("Unlit"));
		box.SetTint(inColor);
		return box;
	}

	// Lights everything by a single light probe.
	static BakedLight& CreateLight(const Vector3& inColor)
	{
		RenderSettings& air = SceneObject::Create("Air").AddComponent<RenderSettings>();
		air.HasFog = false;
		LightProbes probes;
		probes.AddGrid({{}, Vector3::One(), {1, 1, 1}}, {LightProbe::FromAmbient(inColor)});
		air.Baked = std::make_shared<BakedLight>();
		air.Baked->SetProbes(probes);
		return *air.Baked;
	}

	// Creates a camera with post-processing, at full quality. Software rendering starts with low quality.
	static void CreateCamera(const std::shared_ptr<PostProcessingProfile>& inLook)
	{
		RenderQuality::Current() = RenderQuality();
		SceneObject::Create("Air").AddComponent<RenderSettings>().HasFog = false;
		SceneObject& eye = SceneObject::Create("Eye");
		eye.AddComponent<Camera>();
		eye.AddComponent<PostProcessing>().SetProfile(inLook);
	}

	std::string m_Errors;
};

constexpr Color RED{1.0f, 0.0f, 0.0f, 1.0f};
constexpr Color GREEN{0.0f, 1.0f, 0.0f, 1.0f};

} // namespace

TEST_F(DrawDeviceTest, RendersEveryScene)
{
	for (const auto& file : std::filesystem::directory_iterator(Resources::DataFolder() + "/scenes"))
	{
		SCOPED_TRACE(file.path().filename());
		Scenes::Load(file.path().stem());
		Frame::Run(1.0 / 30.0);
		Frame::Run(1.0 / 30.0);
		// Menus are hidden at first.
		for (UiElement* element : FindComponents<UiElement>(true))
		{
			element->Show(true);
		}
		Frame::Run(1.0 / 30.0);
		EXPECT_EQ(m_Errors, "");
		if (FindComponent<Camera>() != nullptr || FindComponent<Graphic>() != nullptr)
		{
			EXPECT_GT(CountColors(), 50u);
		}
	}
}

TEST_F(DrawDeviceTest, ShowsTheNearestObjectOnTheCamerasLayers)
{
	RenderSettings& air = SceneObject::Create("Air").AddComponent<RenderSettings>();
	air.HasFog = false;
	Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
	CreateBox({0.0f, 0.0f, 5.0f}, GREEN);
	CreateBox({0.0f, 0.0f, 3.0f}, RED, 9);
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(160, 90), 0xff0000u);
	camera.SetLayerMask(~(1 << 9));
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(160, 90), 0x00ff00u);
	camera.SetViewport({0.5f, 0.0f, 0.5f, 1.0f});
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(240, 90), 0x00ff00u);
}

TEST_F(DrawDeviceTest, ColorGradingLooksTheSameAtLowQuality)
{
	const auto look = std::make_shared<PostProcessingProfile>();
	look->Exposure = 1.5f;
	look->Contrast = 1.2f;
	look->Saturation = 0.5f;
	look->BloomIntensity = 0.0f;
	look->Vignette = 0.0f;
	look->IsAlwaysGraded = true;
	CreateCamera(look);
	CreateBox({0.0f, 0.0f, 5.0f}, {0.6f, 0.4f, 0.2f, 1.0f});
	DrawDevice::Current()->DrawFrame();
	const std::uint32_t worked = ColorAt(160, 90);
	const RenderQuality before = std::exchange(RenderQuality::Current(), RenderQuality::Low());
	DrawDevice::Current()->DrawFrame();
	RenderQuality::Current() = before;
	for (const int channel : {0, 8, 16})
	{
		EXPECT_NEAR(worked >> channel & 255, ColorAt(160, 90) >> channel & 255, 2);
	}
}

TEST_F(DrawDeviceTest, BloomKeepsTheHueOfBrightSurfaces)
{
	const auto look = std::make_shared<PostProcessingProfile>();
	look->Exposure = 1.1f;
	look->Vignette = 0.0f;
	CreateCamera(look);
	CreateBox({0.0f, 0.0f, 2.0f}, {1.0f, 0.6f, 0.1f, 1.0f});
	DrawDevice::Current()->DrawFrame();
	const std::uint32_t orange = ColorAt(160, 90);
	EXPECT_EQ(orange >> 16, 255u);
	EXPECT_NEAR(orange >> 8 & 255, 160, 12); // more is yellow
}

TEST_F(DrawDeviceTest, VignetteDarkensSurfacesButNotTheSun)
{
	const auto look = std::make_shared<PostProcessingProfile>();
	look->Vignette = 0.4f;
	CreateCamera(look);
	MeshRenderer& everything = CreateBox({0.0f, 0.0f, 4.0f}, Color());
	everything.Holder().SetLocalScale({9.0f, 5.0f, 1.0f});
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(2, 2), 0xffffffu);
	everything.SetTint({0.7f, 0.7f, 0.7f, 1.0f});
	DrawDevice::Current()->DrawFrame();
	EXPECT_LT(ColorAt(2, 2) & 255, (ColorAt(160, 90) & 255) - 20);
}

TEST_F(DrawDeviceTest, AmbientOcclusionDarkensAWallBesideWhatStandsThere)
{
	CreateCamera(nullptr);
	MeshRenderer& wall = CreateBox({0.0f, 0.0f, 3.0f}, Color());
	wall.Holder().SetLocalScale({9.0f, 6.0f, 0.2f});
	CreateBox({0.0f, 0.0f, 2.7f}, RED).Holder().SetLocalScale({0.5f, 0.5f, 0.5f});
	DrawDevice::Current()->DrawFrame();
	EXPECT_LT(ColorAt(180, 90) & 255, 250u);
	EXPECT_EQ(ColorAt(240, 90), 0xffffffu);
	EXPECT_EQ(ColorAt(160, 90), 0xff0000u);
}

TEST_F(DrawDeviceTest, BrightLightKeepsTheColorOfPaint)
{
	CreateLight({2.4f, 2.1f, 1.7f});
	SceneObject::Create("Eye").AddComponent<Camera>();
	MeshRenderer& box = CreateBox({0.0f, 0.0f, 3.0f}, Color());
	box.SetSharedMaterial(std::make_shared<Material>("Lit"));

	struct Case
	{
		const char* Name;
		Color Paint;
		int MinGreen;
		int MaxGreen;
	};
	for (const Case& one : {Case{"orange, not yellow", {0.94f, 0.54f, 0.14f, 1.0f}, 130, 170},
	                        Case{"white, not pink", {0.95f, 0.93f, 0.88f, 1.0f}, 238, 255}})
	{
		SCOPED_TRACE(one.Name);
		box.SetTint(one.Paint);
		DrawDevice::Current()->DrawFrame();
		const int green = static_cast<int>(ColorAt(160, 90) >> 8 & 255);
		EXPECT_GE(green, one.MinGreen);
		EXPECT_LE(green, one.MaxGreen);
	}
}

TEST_F(DrawDeviceTest, HeldThingsAreVisibleInFrontOfTheNearPlane)
{
	SceneObject::Create("Air").AddComponent<RenderSettings>().HasFog = false;
	SceneObject::Create("Eye").AddComponent<Camera>().SetNearPlane(0.12f);
	CreateBox({0.0f, 0.0f, 0.65f}, GREEN);                     // begins at 0.15 m
	MeshRenderer& scope = CreateBox({0.0f, 0.0f, 0.11f}, RED); // begins at 0.07 m
	scope.Holder().SetLocalScale({0.02f, 0.02f, 0.08f});
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(160, 90), 0x00ff00u);
	const auto held = std::make_shared<Material>("Unlit");
	held->SetFloat("_FOVMultiplier", 1.0f);
	held->SetFloat("_ZCompress", 0.85f);
	scope.SetSharedMaterial(held);
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(160, 90), 0xff0000u);
	// A wall never hides them.
	scope.Holder().SetPosition({0.0f, 0.0f, 0.5f});
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(160, 90), 0xff0000u);
}

// Red light of strength 1 gives a white surface 223 of 255 in the frame.
TEST_F(DrawDeviceTest, LightsObjectsByProbesAndLightmaps)
{
	BakedLight& baked = CreateLight({1.0f, 0.0f, 0.0f});
	const auto plain = [](std::uint8_t inRed, std::uint8_t inGreen) {
		return std::make_shared<Texture>(1, 1, std::vector<std::uint8_t>{inRed, inGreen, 0, 255});
	};
	baked.SetLightmaps({{plain(0, 0), nullptr}, {plain(0, 128), nullptr}});
	SceneObject::Create("Eye").AddComponent<Camera>();
	MeshRenderer& box = CreateBox({0.0f, 0.0f, 3.0f}, Color());
	const auto material = std::make_shared<Material>("Lit");
	// Must keep its texture unit when a lightmap is uploaded in the same draw.
	material->SetTexture("_MainTex", plain(255, 255));
	box.SetSharedMaterial(material);
	const auto expectColor = [](int inRed, int inGreen) {
		DrawDevice::Current()->DrawFrame();
		const std::uint32_t color = ColorAt(160, 90);
		EXPECT_NEAR(static_cast<int>(color >> 16), inRed, 2);
		EXPECT_NEAR(static_cast<int>(color >> 8 & 0xffu), inGreen, 2);
	};
	expectColor(223, 0);
	box.SetLightmapIndex(1);
	expectColor(0, 223);
	// Blends into another lightmap of the room.
	material->SetShader("LitBlended");
	material->SetTexture("_LightMap0", plain(128, 0));
	material->SetTexture("_LightMap1", plain(0, 255));
	expectColor(223, 0);
	material->SetFloat("_Weight1", 0.25f);
	expectColor(0, 223);
	// An index without a lightmap falls back to the light probes.
	material->SetShader("Lit");
	box.SetLightmapIndex(7);
	expectColor(223, 0);
}

// Occlusion culling: a box behind a wall is only drawn if a part of it can be seen.
TEST_F(DrawDeviceTest, CullsOnlyFullyOccludedObjects)
{
	SceneObject::Create("Eye").AddComponent<Camera>();
	SceneObject& wall = CreateBox({0.0f, 0.0f, 10.0f}, RED).Holder();
	wall.SetLocalScale({8.0f, 6.0f, 0.2f});
	wall.SetRotation(Quaternion::FromEuler({0.0f, 20.0f, 0.0f}));
	SceneObject& thing = CreateBox({}, GREEN).Holder();

	struct Case
	{
		Vector3 Place;
		bool IsDrawn;
	};
	// The wall's ends are at (3.8, 8.6) and (-3.8, 11.4), so at 20 m it hides from -6.6 to 8.7.
	for (const Case& one :
	     {Case{{0.0f, 0.0f, 20.0f}, false}, Case{{7.0f, 0.0f, 20.0f}, false}, Case{{9.0f, 0.0f, 20.0f}, true},
	      Case{{-7.0f, 0.0f, 20.0f}, true}, Case{{0.0f, 6.5f, 20.0f}, true}, Case{{0.0f, 0.0f, 8.0f}, true},
	      Case{{0.0f, 0.0f, 10.3f}, true}})
	{
		thing.SetPosition(one.Place);
		Frame::Run(0.0);
		EXPECT_EQ(DrawDevice::Current()->Statistics().Triangles, one.IsDrawn ? 24 : 12)
		    << one.Place.X << " " << one.Place.Y << " " << one.Place.Z;
	}
}

// A camera in a doorway is in the plane of the wall and sees both rooms.
TEST_F(DrawDeviceTest, WallDoesNotOccludeForACameraInItsPlane)
{
	SceneObject& eye = SceneObject::Create("Eye");
	eye.AddComponent<Camera>();
	SceneObject& wall = SceneObject::Create("Wall");
	wall.SetLocalScale({0.15f, 3.6f, 20.0f});
	wall.AddComponent<OcclusionPortal>();
	CreateBox({}, GREEN).Holder().SetPosition({4.0f, 0.0f, 4.0f});
	eye.SetRotation(Quaternion::FromEuler({0.0f, 45.0f, 0.0f}));
	for (const float x : {0.0f, 0.03f, 0.06f, 0.07f, 0.08f, 0.2f})
	{
		wall.SetPosition({-x, 0.0f, 11.0f});
		Frame::Run(0.0);
		EXPECT_EQ(DrawDevice::Current()->Statistics().Triangles, 12) << x;
	}
}

// Masks, guns and tracers of distant characters are small, but players need them at every quality.
TEST_F(DrawDeviceTest, ShowsSmallObjectsInTheDistanceAtLowQuality)
{
	RenderQuality::Current().UsePreset(0);
	SceneObject::Create("Eye").AddComponent<Camera>();
	CreateBox({0.0f, 1.0f, 20.0f}, GREEN).Holder().SetLocalScale({0.2f, 0.2f, 0.2f});
	SceneObject& bullet = SceneObject::Create("Bullet");
	bullet.AddComponent<TrailRenderer>().SetStartWidth(0.025f);
	for (const float x : {-1.0f, 1.0f})
	{
		bullet.SetPosition({x, 0.0f, 20.0f});
		Frame::Run(0.01);
	}
	EXPECT_EQ(DrawDevice::Current()->Statistics().Triangles, 14) << "12 of the box, 2 of the trail";
}

TEST_F(DrawDeviceTest, ShowsTheTracerOfAShotFromBehindAtALowFrameRate)
{
	SceneObject::Create("Eye").AddComponent<Camera>();
	SceneObject& bullet = SceneObject::Create("Bullet");
	bullet.AddComponent<TrailRenderer>().SetLength(0.06f);
	for (const float z : {-3.0f, 7.0f})
	{
		bullet.SetPosition({0.5f, 0.0f, z});
		Frame::Run(0.1);
	}
	EXPECT_EQ(DrawDevice::Current()->Statistics().Triangles, 2);
}

TEST_F(DrawDeviceTest, NestedCameraCanRenderDuringOnWillRender)
{
	RenderSettings& air = SceneObject::Create("Air").AddComponent<RenderSettings>();
	air.HasFog = false;
	Camera& eye = SceneObject::Create("Eye").AddComponent<Camera>();
	const auto picture = std::make_shared<RenderTexture>(32, 32);
	Camera& inner = SceneObject::Create("Inner").AddComponent<Camera>();
	inner.SetEnabled(false);
	inner.SetTargetTexture(picture);
	inner.SetClear(Camera::ClearMode::Color);
	inner.SetBackgroundColor(GREEN);

	MeshRenderer& seen = CreateBox({0.0f, 0.0f, 3.0f}, RED);
	MeshRenderer& unseen = CreateBox({0.0f, 0.0f, -3.0f}, RED);
	inner.Holder().SetPosition({0.0f, 50.0f, 0.0f});
	seen.SharedMaterial()->SetMainTexture(picture);
	seen.SetTint(Color());
	int notices = 0;
	seen.OnWillRender.Add([&] {
		++notices;
		EXPECT_EQ(Camera::Current(), &eye);
		inner.Render();
	});
	unseen.OnWillRender.Add([&] { ADD_FAILURE() << "it is behind the camera"; });
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(notices, 1);
	EXPECT_EQ(Camera::Current(), nullptr);
	EXPECT_EQ(ColorAt(160, 90), 0x00ff00u);
}

TEST_F(DrawDeviceTest, ObjectsEnabledDuringOnWillRenderAreInTheSameFrame)
{
	SceneObject::Create("Eye").AddComponent<Camera>();
	MeshRenderer& room = CreateBox({0.0f, 0.0f, 3.0f}, RED);
	room.SetEnabled(false);
	CreateBox({1.5f, 0.0f, 3.0f}, GREEN).OnWillRender.Add([&] { room.SetEnabled(true); });
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(160, 90), 0xff0000u);
}

// A door that opens a room comes into view together with a character, whose shadow another camera draws.
TEST_F(DrawDeviceTest, NestedCameraDoesNotChangeTheLevelOfDetail)
{
	SceneObject::Create("Eye").AddComponent<Camera>();
	Camera& inner = SceneObject::Create("Inner").AddComponent<Camera>();
	inner.SetEnabled(false);
	inner.SetTargetTexture(std::make_shared<RenderTexture>(32, 32));
	MeshRenderer& fine = CreateBox({0.0f, 0.0f, 3.0f}, GREEN);
	MeshRenderer& coarse = CreateBox({0.0f, 0.0f, 3.0f}, RED);
	fine.Holder().AddComponent<LodGroup>().SetLevels({{0.0f, {fine}}, {0.0f, {coarse}}});
	MeshRenderer& room = CreateBox({-1.5f, 0.0f, 3.0f}, RED);
	room.SetEnabled(false);
	fine.OnWillRender.Add([&] {
		LodGroup::SetMaximumLevel(1);
		inner.Render();
		LodGroup::SetMaximumLevel(0);
		room.SetEnabled(true);
	});
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(160, 90), 0x00ff00u);
}

TEST_F(DrawDeviceTest, ReplacementShaderDrawsOnlyObjectsWithTheMatchingTag)
{
	Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
	camera.SetClear(Camera::ClearMode::Color);
	camera.SetBackgroundColor({0.0f, 0.0f, 0.0f, 1.0f});
	camera.SetReplacementShader("Silhouette", "RenderType");
	MeshRenderer& chosen = CreateBox({-1.0f, 0.0f, 4.0f}, RED);
	MeshRenderer& other = CreateBox({1.0f, 0.0f, 4.0f}, RED);
	chosen.SharedMaterial()->SetColor("_ShadowColor", {0.0f, 0.0f, 1.0f, 1.0f});
	other.SharedMaterial()->SetOverrideTag("RenderType", "TransparentCutout");
	DrawDevice::Current()->DrawFrame();
	EXPECT_EQ(ColorAt(120, 90), 0x0000ffu);
	EXPECT_EQ(ColorAt(200, 90), 0x000000u);
}

// Draws text as a menu would, clipped on the right, and checks where its pixels are.
TEST_F(DrawDeviceTest, DrawsTextAtItsPositionAndClipsIt)
{
	const std::shared_ptr<Font> font = DrawDevice::Current()->OpenFont("Play-Bold", 40);
	ASSERT_NE(font, nullptr);
	CanvasGeometry geometry;
	float pen = 20.0f;
	for (const char32_t letter : U"HЖ∞łH")
	{
		EXPECT_TRUE(letter == 0 || font->HasGlyph(letter));
		const Glyph& glyph = font->Find(letter);
		const Rect place{pen + glyph.Place.X, 100.0f + glyph.Place.Y, glyph.Place.Width, glyph.Place.Height};
		geometry.AddQuad(place, glyph.Uv, {1.0f, 0.5f, 0.0f, 1.0f}, glyph.Picture, {0.0f, 0.0f, 100.0f, 180.0f});
		pen += letter != 0 ? glyph.Advance : 0.0f;
	}
	DrawDevice::Current()->DrawCanvas(geometry);
	DrawDevice::Current()->DrawFrame();

	const std::vector<std::uint8_t> pixels = DrawDevice::Current()->ReadFramebuffer();
	Rect inked{1e6f, 1e6f, 0.0f, 0.0f};
	float right = 0.0f;
	for (int y = 0; y < 180; ++y)
	{
		for (int x = 0; x < 320; ++x)
		{
			if (pixels[static_cast<std::size_t>(y * 320 + x) * 4] > 200)
			{
				inked.X = std::min(inked.X, static_cast<float>(x));
				inked.Y = std::min(inked.Y, static_cast<float>(y));
				right = std::max(right, static_cast<float>(x));
			}
		}
	}
	EXPECT_NEAR(inked.X, 23.0f, 3.0f);
	EXPECT_NEAR(inked.Y, 100.0f, 1.0f); // all glyphs stand on the baseline
	EXPECT_NEAR(right, 99.0f, 2.0f);
	EXPECT_GT(pen, 110.0f);
}

// The glyph atlas is on the GPU by then, and only new glyphs are uploaded.
TEST_F(DrawDeviceTest, GlyphsAddedLaterToTheAtlasAreDrawn)
{
	const std::shared_ptr<Font> font = DrawDevice::Current()->OpenFont("Play-Bold", 40);
	const auto write = [&font](std::u32string_view inText) {
		CanvasGeometry geometry;
		float pen = 20.0f;
		for (const char32_t letter : inText)
		{
			const Glyph& glyph = font->Find(letter);
			const Rect place{pen, 100.0f + glyph.Place.Y, glyph.Place.Width, glyph.Place.Height};
			geometry.AddQuad(place, glyph.Uv, {1.0f, 1.0f, 1.0f, 1.0f}, glyph.Picture, {0.0f, 0.0f, 320.0f, 180.0f});
			pen += glyph.Advance;
		}
		DrawDevice::Current()->DrawCanvas(geometry);
		DrawDevice::Current()->DrawFrame();
		return DrawDevice::Current()->ReadFramebuffer();
	};
	write(U"H");
	const std::vector<std::uint8_t> first = write(U"HЖ");
	const std::vector<std::uint8_t> second = write(U"HЖgł∞");
	EXPECT_NE(first, second);
	font->Find(U'H').Picture->ChangePixels(); // forces an upload of the whole atlas page
	EXPECT_EQ(write(U"HЖ"), first);
	EXPECT_EQ(write(U"HЖgł∞"), second);
}

// Sampled once a pixel, its letters would turn into noise.
TEST_F(DrawDeviceTest, DistantSignsAreAveraged)
{
	SceneObject::Create("Eye").AddComponent<Camera>();
	constexpr int SIZE = 512;
	std::vector<std::uint8_t> stripes(static_cast<std::size_t>(SIZE) * SIZE * 4, 255);
	for (std::size_t i = 0; i < stripes.size(); i += 4)
	{
		const bool isDark = i / 4 % 6 < 3;
		std::fill_n(stripes.begin() + static_cast<std::ptrdiff_t>(i), 3, isDark ? 0 : 255);
	}
	CanvasGeometry sign;
	sign.IsInWorld = true;
	sign.AddQuad({0.0f, 0.0f, 1.0f, 1.0f}, {0.0f, 0.0f, 1.0f, 1.0f}, Color(),
	             std::make_shared<Texture>(SIZE, SIZE, std::move(stripes)), {0.0f, 0.0f, 1.0f, 1.0f});
	for (const CanvasVertex& corner : sign.Vertices)
	{
		sign.WorldPositions.emplace_back(corner.Position.X * 2.0f - 1.0f, corner.Position.Y * 2.0f - 1.0f, 5.0f);
	}
	DrawDevice::Current()->DrawCanvas(sign);
	DrawDevice::Current()->DrawFrame();
	for (int x = 140; x < 180; ++x)
	{
		EXPECT_NEAR(ColorAt(x, 90) & 255, 128, 40) << x;
	}
}

TEST_F(DrawDeviceTest, DoesNotAllocateOnceWarm)
{
	Scenes::Load("HarborBankSpots");
	for (int i = 0; i < 20; ++i)
	{
		Frame::Run(1.0 / 30.0);
	}
	const std::size_t before = AllocationCount();
	for (int i = 0; i < 10; ++i)
	{
		Frame::Run(1.0 / 30.0);
	}
	EXPECT_EQ(AllocationCount() - before, 0u);
}
