#include "engine/render/DrawDevice.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/render/Window.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

using namespace engine;

namespace
{

// Opens a window that nobody sees and remembers what went wrong.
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
		const std::vector<std::uint8_t> pixels = DrawDevice::Current()->ReadPicture();
		std::set<std::uint32_t> colors;
		for (std::size_t i = 0; i + 3 < pixels.size(); i += 4)
		{
			colors.insert(pixels[i] << 16 | pixels[i + 1] << 8 | pixels[i + 2]);
		}
		return colors.size();
	}

	std::string m_Errors;
};

} // namespace

TEST_F(DrawDeviceTest, DrawsEveryScene)
{
	for (const auto& file : std::filesystem::directory_iterator(Resources::DataFolder() + "/scenes"))
	{
		SCOPED_TRACE(file.path().filename());
		Scenes::Load(file.path().stem());
		Frame::Run(1.0 / 30.0);
		Frame::Run(1.0 / 30.0);
		EXPECT_EQ(m_Errors, "");
		if (Camera::Main() != nullptr)
		{
			EXPECT_GT(CountColors(), 50u);
		}
	}
}
