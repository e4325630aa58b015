#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasGeometry.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Screen.h"
#include "engine/render/Window.h"
#include "tests/support/LogLines.h"
#include "tests/support/VirtualDisplay.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <ostream>
#include <string>
#include <vector>

// Included last, because the macros of X11 break other headers.
#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>
#include <X11/Xutil.h>

namespace engine
{

namespace
{

// Emulates the behaviour of other graphics drivers through settings of the installed one.
struct Driver
{
	const char* Name;
	std::map<const char*, const char*> Environment;
	std::map<SDL_GLattr, int> Window; // additional SDL_GL attributes
};

void PrintTo(const Driver& inDriver, std::ostream* outStream)
{
	*outStream << inDriver.Name;
}

constexpr int COLUMNS = 4;
constexpr int ROWS = 3;

// Every field has a colour of its own, so that swapped or flipped fields are noticed.
Color ColorOf(int inColumn, int inRow)
{
	return {0.2f + 0.2f * static_cast<float>(inColumn), 0.8f - 0.2f * static_cast<float>(inRow), 0.4f, 1.0f};
}

// The fields are in the world. In each one's lower corners, there is a white pixel of the user interface (left) and of
// a nameplate (right).
void DrawFields(const Camera& inCamera)
{
	const float width = static_cast<float>(Screen::Width()) / COLUMNS;
	const float height = static_cast<float>(Screen::Height()) / ROWS;
	constexpr Rect EVERYWHERE{-1e6f, -1e6f, 2e6f, 2e6f};
	CanvasGeometry fields;
	CanvasGeometry nameplates;
	nameplates.IsInFront = true;
	CanvasGeometry corners;
	for (int i = 0; i < COLUMNS * ROWS; ++i)
	{
		const int column = i % COLUMNS;
		const int row = i / COLUMNS;
		const Rect field{static_cast<float>(column) * width, static_cast<float>(row) * height, width, height};
		fields.AddQuad(field, {}, ColorOf(column, row), nullptr, EVERYWHERE);
		corners.AddQuad({field.X, field.Y, 1.0f, 1.0f}, {}, Color(), nullptr, EVERYWHERE);
		nameplates.AddQuad({field.Right() - 1.0f, field.Y, 1.0f, 1.0f}, {}, Color(), nullptr, EVERYWHERE);
	}
	for (CanvasGeometry* canvas : {&fields, &nameplates})
	{
		canvas->IsInWorld = true;
		for (const CanvasVertex& vertex : canvas->Vertices)
		{
			canvas->WorldPositions.push_back(inCamera.ScreenToWorld({vertex.Position.X, vertex.Position.Y, 5.0f}));
		}
		DrawDevice::Current()->DrawCanvas(*canvas);
	}
	DrawDevice::Current()->DrawCanvas(corners);
	DrawDevice::Current()->DrawFrame();
}

void ExpectColor(unsigned long inPixel, const Color& inColor)
{
	EXPECT_NEAR(static_cast<double>(inPixel >> 16 & 255), inColor.R * 255.0, 2.0);
	EXPECT_NEAR(static_cast<double>(inPixel >> 8 & 255), inColor.G * 255.0, 2.0);
	EXPECT_NEAR(static_cast<double>(inPixel & 255), inColor.B * 255.0, 2.0);
}

// Checks the pixels of the window on the X server, not those of the game's framebuffer.
void ExpectFieldsInWindow(bool inHasSharpNameplates)
{
	SDL_SysWMinfo window;
	SDL_VERSION(&window.version);
	ASSERT_TRUE(SDL_GetWindowWMInfo(SDL_GetWindowFromID(1), &window)) << SDL_GetError();
	Display* const display = window.info.x11.display;
	XWindowAttributes place;
	XGetWindowAttributes(display, window.info.x11.window, &place);
	XImage* const picture = XGetImage(display, window.info.x11.window, 0, 0, static_cast<unsigned>(place.width),
	                                  static_cast<unsigned>(place.height), AllPlanes, ZPixmap);
	ASSERT_NE(picture, nullptr);
	for (int i = 0; i < COLUMNS * ROWS; ++i)
	{
		const int column = i % COLUMNS;
		const int row = i / COLUMNS;
		SCOPED_TRACE(std::to_string(column) + " " + std::to_string(row));
		ExpectColor(XGetPixel(picture, (column * 2 + 1) * place.width / (COLUMNS * 2),
		                      place.height - 1 - (row * 2 + 1) * place.height / (ROWS * 2)),
		            ColorOf(column, row));
		// Stays sharp if the world is rendered in a lower resolution.
		const int bottom = place.height - 1 - row * place.height / ROWS;
		ExpectColor(XGetPixel(picture, column * place.width / COLUMNS, bottom), Color());
		if (inHasSharpNameplates)
		{
			ExpectColor(XGetPixel(picture, (column + 1) * place.width / COLUMNS - 1, bottom), Color());
		}
	}
	XDestroyImage(picture);
}

class ShownPictureTest : public testing::TestWithParam<Driver>
{
};

} // namespace

TEST_P(ShownPictureTest, HasTheRenderedColours)
{
	const Driver& driver = GetParam();
	const VirtualDisplay display("640x360x24");
	setenv("DISPLAY", display.Name().c_str(), 1);
	setenv("SDL_VIDEODRIVER", "x11", 1);
	setenv("ALSOFT_DRIVERS", "null", 1);
	for (const auto& [name, value] : driver.Environment)
	{
		setenv(name, value, 1);
	}
	// Window::Open uses the running SDL and these attributes.
	ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0) << SDL_GetError();
	for (const auto& [attribute, value] : driver.Window)
	{
		SDL_GL_SetAttribute(attribute, value);
	}

	const LogLines log;
	ASSERT_TRUE(Window::Open({.Width = 320, .Height = 180})) << Window::Problem();
	const Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
	for (const int samples : {1, 4})
	{
		RenderQuality::Current().Antialiasing = samples;
		for (const int width : {320, 160})
		{
			SCOPED_TRACE(std::to_string(samples) + " samples, drawn " + std::to_string(width) + " wide");
			Screen::SetRenderResolution(width, width * 9 / 16);
			DrawFields(camera);
			DrawDevice::Current()->PresentAgain(); // for a second refresh
			ExpectFieldsInWindow(samples == 1 || width == 320);
		}
	}
	EXPECT_EQ(log.Complaints(), std::vector<std::string>());
	Scenes::Clear();
	Window::Close();
}

// With this renderer name, the driver passes for a graphics card, for which some code paths differ.
INSTANTIATE_TEST_SUITE_P(
    Drivers, ShownPictureTest,
    testing::Values(
        Driver{"BrightensTheWindow", {{"SDL_VIDEO_X11_FORCE_EGL", "1"}}, {{SDL_GL_FRAMEBUFFER_SRGB_CAPABLE, 1}}},
        Driver{"BrightensTheWindowOfACard",
               {{"SDL_VIDEO_X11_FORCE_EGL", "1"}, {"force_gl_renderer", "Card"}},
               {{SDL_GL_FRAMEBUFFER_SRGB_CAPABLE, 1}}},
        Driver{"ForcesAntialiasing", {{"force_gl_renderer", "Card"}}, {{SDL_GL_MULTISAMPLESAMPLES, 4}}},
        Driver{"OffersItOnlyWithoutTheDesktops",
               {{"MESA_EXTENSION_OVERRIDE",
                 "-GL_ARB_ES3_compatibility -GL_ARB_ES3_1_compatibility -GL_ARB_ES3_2_compatibility"}},
               {}}),
    [](const auto& inInfo) { return inInfo.param.Name; });

} // namespace engine
