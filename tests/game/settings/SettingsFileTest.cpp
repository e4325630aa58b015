#include "game/core/text/TextBase.h"
#include "game/settings/options/SettingsDataAccess.h"
#include "game/settings/options/SettingsManager.h"

#include "engine/core/Device.h"
#include "engine/core/Storage.h"
#include "tests/apps/heist/RunHeist.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <regex>

using namespace Settings;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::Not;

TEST(SettingsFile, FirstStartLoadsThePresetOfTheDevice)
{
	const std::pair<engine::Platform, BasicVideoQuality> cases[] = {
	    {engine::Platform::Linux, BasicVideoQuality::High},
	    {engine::Platform::Ios, BasicVideoQuality::Medium},
	    {engine::Platform::Android, BasicVideoQuality::Low},
	    {engine::Platform::XboxOne, BasicVideoQuality::High},
	};
	for (const auto& [platform, level] : cases)
	{
		engine::Device::Facts().Platform = platform;
		LogLines log;
		SettingsManager::Load();
		EXPECT_EQ(VideoSettings::m_Graphics.Value(), level);
		// The preset's single values are those of its level.
		VideoSettings::CheckCustomGraphicsLevel();
		EXPECT_EQ(VideoSettings::m_Graphics.Value(), level);
		EXPECT_FALSE(Controlls::ControlsChanged());
		EXPECT_THAT(log.Complaints(), IsEmpty());
	}
	EXPECT_FALSE(engine::Storage::Exists("settings.data"));
}

TEST(SettingsFile, SettingsSurviveARestart)
{
	const auto firstRun = [] {
		SettingsManager::Init();
		AudioSettings::m_MusicVolume.SetValue(0.25f);
		AudioSettings::m_MainVolume.SetValue(0.5f);
		GameSettings::m_EnemyBars.SetValue(EnemyHpBarType::AlwaysOff);
		VideoSettings::m_Shaders.SetValue(ShaderQuality::Ultra);
		VideoSettings::m_Vsync.SetValue(2);
		Controlls::m_SwitchTouchSides.SetValue(false);
		Controlls::GetTouchControl(ActionControlType::Jump)->SetPosition({0.25f, 0.75f});
		Controlls::GetControl(ActionControlType::Jump)->SetKeyCode2(engine::KeyCode::J);
		TextLocalization::TextBase::SetCurrentLanguage("Russian");
		engine::Preferences::Delete("Language");
		std::exit(SettingsManager::Save() ? 0 : 1);
	};
	EXPECT_EXIT(firstRun(), testing::ExitedWithCode(0), "");

	SettingsManager::Init();
	EXPECT_EQ(AudioSettings::m_MusicVolume.Value(), 0.25f);
	EXPECT_EQ(AudioSettings::m_MainVolume.Value(), 1.0f);
	EXPECT_EQ(GameSettings::m_EnemyBars.Value(), EnemyHpBarType::AlwaysOff);
	EXPECT_EQ(VideoSettings::m_Shaders.Value(), ShaderQuality::Ultra);
	EXPECT_EQ(VideoSettings::m_Vsync.Value(), 2);
	EXPECT_FALSE(Controlls::m_SwitchTouchSides.Value());
	EXPECT_EQ(Controlls::GetTouchControl(ActionControlType::Jump)->Position(), (engine::Vector2{0.25f, 0.75f}));
	EXPECT_EQ(Controlls::GetControl(ActionControlType::Jump)->KeyCode2(), engine::KeyCode::J);
	EXPECT_TRUE(Controlls::ControlsChanged());
	EXPECT_EQ(TextLocalization::TextBase::CurrentLanguage(), "Russian");

	const std::string file = engine::Storage::Read("settings.data").value();
	EXPECT_THAT(file,
	            testing::StartsWith(R"({"settings":{"SettingsVersion":"14","Controls":{"m_ShootMode":"Button",)"));
	EXPECT_THAT(file, HasSubstr(R"("m_VsyncCount":"2")"));
	EXPECT_THAT(file, HasSubstr(R"("m_SwitchTouch":"False")"));
	EXPECT_THAT(file, Not(HasSubstr("m_MainVolume")));
}

// Changes every value in the file (switches, volumes, touch buttons, keys and gamepads). All of them must be read and
// written again.
TEST(SettingsFile, EveryValueIsReadAndWrittenAgain)
{
	SettingsManager::Init();
	ASSERT_TRUE(SettingsManager::Save());
	std::string changed = engine::Storage::Read("settings.data").value();
	const std::pair<const char*, const char*> changes[] = {
	    {R"x("True")x", "\"?\""},
	    {R"x("False")x", "\"True\""},
	    {R"x("\?")x", "\"False\""},
	    {R"x("0\.(\d+)")x", "\"0.4$1\""},
	    {R"x((Volume|Sensitivity\d)":"1")x", R"x($1":"0.75")x"},
	    {R"x(DeadZone(\d)":"0")x", R"x(DeadZone$1":"0.125")x"},
	    {R"x(Multiplier(2?)":"-1")x", R"x(Multiplier$1":"?")x"},
	    {R"x(Multiplier(2?)":"1")x", R"x(Multiplier$1":"-1")x"},
	    {R"x("\?")x", "\"1\""},
	    {R"x(Gamepad1Button\d)x", "Gamepad1Button6"},
	    {R"x(Joy1 Axis \d+)x", "Joy1 Axis 3"},
	    {R"x(KeyCode2":"\w+)x", R"x(KeyCode2":"P)x"},
	    {R"x(ShootMode":"Button)x", R"x(ShootMode":"DoubleTap)x"},
	    {"Targeted", "AlwaysOff"},
	    {"VisibleAll", "AlwaysSingle"},
	    {"Classic", "Percentage"},
	    {"English", "Russian"},
	};
	for (const auto& [from, to] : changes)
	{
		const std::string before = changed;
		changed = std::regex_replace(changed, std::regex(from), to);
		EXPECT_NE(changed, before) << from;
	}
	engine::Storage::Write("settings.data", changed);
	SettingsManager::Load();
	ASSERT_TRUE(SettingsManager::Save());
	EXPECT_EQ(engine::Storage::Read("settings.data").value(), changed);
}

TEST(SettingsFile, EveryProcessRoleReadsIt)
{
	const std::string folder = engine::Storage::Folder() + "/heist";
	engine::Storage::Write("heist/settings.data", R"({"settings":{"SettingsVersion":"13"}})");
	const std::string roles[] = {"--client --screenshot " + folder + "/picture.png --at 0 --player " + folder,
	                             "--server --mode NONE"}; // which makes the server exit
	for (const std::string& role : roles)
	{
		const std::string log = RunHeistDev(role, 60, "XDG_DATA_HOME=" + engine::Storage::Folder()).Output;
		EXPECT_THAT(log, HasSubstr("version found == 13")) << role;
	}
}

TEST(SettingsFile, OtherVersionsFallBackToThePresetOfTheDevice)
{
	const std::pair<const char*, const char*> cases[] = {
	    {R"({"settings":{"SettingsVersion":"13","Video":{"m_Graphics":"Low"}}})", "13"},
	    {R"({"settings":{"SettingsVersion":"new","Video":{"m_Graphics":"Low"}}})", "-1"},
	    {R"({"settings":{"Audio":{"m_MusicVolume":"0"},"Video":{"m_Graphics":"Low"}}})", "-1"},
	};
	for (const auto& [file, version] : cases)
	{
		engine::Storage::Write("settings.data", file);
		LogLines log;
		SettingsManager::Load();
		EXPECT_THAT(log.Complaints(),
		            ElementsAre("Settings version check failed, expected version == 14 version found == " +
		                        std::string(version)));
		EXPECT_EQ(VideoSettings::m_Graphics.Value(), BasicVideoQuality::High);
		EXPECT_EQ(AudioSettings::m_MusicVolume.Value(), 0.6f);
		EXPECT_EQ(engine::Storage::Read("settings.data"), file);
	}
}

TEST(SettingsFile, UnreadableFileFallsBackToThePresetOfTheDevice)
{
	for (const char* file : {"", "nonsense", R"({"settings":{"SettingsVersion":"14)", "{}", "}}"})
	{
		engine::Storage::Write("settings.data", file);
		VideoSettings::m_Graphics.SetValue(BasicVideoQuality::Low);
		SettingsManager::Load();
		EXPECT_EQ(VideoSettings::m_Graphics.Value(), BasicVideoQuality::High) << file;
	}
}

TEST(SettingsFile, InvalidValuesAreIgnoredIndividually)
{
	engine::Storage::Write("settings.data", R"({"settings":{"SettingsVersion":"14",
		"Game":{"m_ShowFps":"1","m_Subtitles":"no","m_EnemyBars":"Sometimes","m_HealthBar":"77"},
		"Video":{"m_Vsync":"1","m_Anisotropy":"many","m_Graphics":"Custom","m_Textures":"3"}}})");
	SettingsManager::Load();
	EXPECT_TRUE(GameSettings::m_ShowFps.Value());
	EXPECT_TRUE(GameSettings::m_Subtitles.Value());
	EXPECT_EQ(GameSettings::m_EnemyBars.Value(), EnemyHpBarType::Targeted);
	EXPECT_EQ(GameSettings::m_HealthBar.Value(), HealthBarType::Classic);
	EXPECT_EQ(VideoSettings::m_Vsync.Value(), 2);
	EXPECT_EQ(VideoSettings::m_Anisotropy.Value(), 8);
	EXPECT_EQ(VideoSettings::m_Graphics.Value(), BasicVideoQuality::Custom);
	EXPECT_EQ(VideoSettings::m_Textures.Value(), TextureQuality::Full);
}

TEST(SettingsFile, FailedWriteIsLoggedAndConsolesWriteNothing)
{
	std::filesystem::create_directory(engine::Storage::Folder() + "/settings.data");
	LogLines log;
	EXPECT_FALSE(SettingsManager::Save());
	EXPECT_EQ(log.Complaints().size(), 1u);

	engine::Device::Facts().Platform = engine::Platform::PlayStation4;
	EXPECT_TRUE(SettingsManager::Save());
	EXPECT_FALSE(SettingsDataAccess::SettingsFileExists());
}
