#pragma once

#include "engine/core/Scene.h"
#include "engine/maths/Shapes.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Screen.h"
#include "engine/render/Window.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <set>
#include <string>

// Renders offscreen. If HEIST_PICTURES names a folder, all screenshots are saved there.
class ScreenshotTest : public testing::Test
{
protected:
	void SetUp() override
	{
		engine::WindowOptions options;
		options.Width = 1280;
		options.Height = 720;
		options.IsOffscreen = true;
		ASSERT_TRUE(engine::Window::Open(options));
	}

	void TearDown() override
	{
		EXPECT_EQ(m_Log.Complaints(), std::vector<std::string>());
		engine::Scenes::Clear();
		engine::Window::Close();
	}

	// Counts the colours in a part of the screen, given as fractions from the lower left.
	std::size_t CountColors(const engine::Rect& inPart = {0.0f, 0.0f, 1.0f, 1.0f})
	{
		const int width = engine::Screen::Width();
		const int height = engine::Screen::Height();
		const std::vector<std::uint8_t> pixels = engine::DrawDevice::Current()->ReadFramebuffer();
		std::set<std::uint32_t> colors;
		for (int y = static_cast<int>(inPart.Y * height); y < static_cast<int>(inPart.Top() * height); ++y)
		{
			for (int x = static_cast<int>(inPart.X * width); x < static_cast<int>(inPart.Right() * width); ++x)
			{
				const std::uint8_t* pixel = &pixels[static_cast<std::size_t>(y * width + x) * 4];
				colors.insert(static_cast<std::uint32_t>(pixel[0] << 16 | pixel[1] << 8 | pixel[2]));
			}
		}
		return colors.size();
	}

	void Keep(const std::string& inName)
	{
		if (const char* folder = std::getenv("HEIST_PICTURES"))
		{
			engine::DrawDevice::Current()->SaveScreenshot(std::string(folder) + "/" + inName + ".png");
		}
	}

	LogLines m_Log;
};
