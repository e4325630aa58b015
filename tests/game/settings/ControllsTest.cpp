#include "game/settings/controls/Controlls.h"
#include "game/core/data/DataNode.h"
#include "game/core/data/DataNodeJson.h"
#include "game/settings/options/SettingsDataAccess.h"

#include "apps/scripted/ScriptedInput.h"
#include "engine/core/Device.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using namespace Settings;
using engine::KeyCode;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Type = ActionControlType;

namespace
{

DataParsing::DataNode Saved()
{
	DataParsing::DataNode node("Controls");
	Controlls().SaveSettings(&node);
	return node;
}

} // namespace

TEST(Controlls, ProfileMatchesPlatformAndGamepad)
{
	const struct
	{
		engine::Platform Platform;
		const char* Gamepad;
		const char* Profile;
	} cases[] = {
	    {engine::Platform::Linux, "", "DefaultControlsPC"},
	    {engine::Platform::Linux, "Some Pad", "DefaultControlsPC"},
	    {engine::Platform::Android, "", "DefaultControls"},
	    {engine::Platform::Android, "Some Pad", "DefaultControls"},
	    {engine::Platform::Android, "NVIDIA Corporation NVIDIA Controller v01", "NvidiaControls"},
	    {engine::Platform::Linux, "Pad for IOS", "DefaultControlsPC"},
	    {engine::Platform::Ios, "NVIDIA Corporation NVIDIA Controller", "IosControls"},
	};
	ScriptedInput script;
	engine::Input::SetSource(&script);
	for (const auto& entry : cases)
	{
		engine::Device::Facts().Platform = entry.Platform;
		script.PlugGamepad(1, entry.Gamepad);
		engine::Frame::Run(0.1);
		EXPECT_EQ(Controlls::GetJoystickProfile(), entry.Profile) << entry.Gamepad;
		LogLines log;
		Controlls::LoadDefaultControls();
		EXPECT_THAT(log.Complaints(), IsEmpty());
	}
}

TEST(Controlls, PluggingAndUnpluggingIsReportedOnce)
{
	std::vector<std::string> heard;
	Controlls::OnJoystickConnected.Add([&](const std::string& inName) { heard.push_back(inName); });
	Controlls::OnJoystickDisconnected.Add([&] { heard.emplace_back("gone"); });
	ScriptedInput script;
	engine::Input::SetSource(&script);
	for (const char* name : {"", "Pad", "Pad", "Other", "", ""})
	{
		script.PlugGamepad(1, name);
		engine::Frame::Run(0.1);
		const std::size_t before = heard.size();
		const bool hasChanged = Controlls::DetectJoystick();
		EXPECT_EQ(hasChanged, heard.size() == before + 1);
	}
	EXPECT_THAT(heard, ElementsAre("Pad", "Other", "gone"));
}

TEST(Controlls, DisabledGamepadsKeepTheirBindings)
{
	const DataParsing::DataNode before = Saved();
	int changes = 0;
	Controlls::Init();
	Controlls::GetControl(Type::Jump)->OnChange.Add([&](const GameControlDescriptor&) { ++changes; });
	Controlls::m_EnableControllers.SetValue(false);
	EXPECT_EQ(changes, 1);

	const GameControlDescriptor& jump = *Controlls::GetControl(Type::Jump);
	EXPECT_EQ(jump.KeyCode1(), KeyCode::None);
	EXPECT_EQ(jump.KeyCode2(), KeyCode::Space);
	EXPECT_EQ(Controlls::GetControl(Type::Fire)->JoyStickAxis1(), "");
	EXPECT_EQ(Controlls::GetControl(Type::Fire)->JoyStickAxis2(), "Mouse Left");

	Controlls controls;
	const DataParsing::DataNode saved = Saved();
	controls.LoadSettings(&saved);
	Controlls::m_EnableControllers.SetValue(true);
	EXPECT_EQ(jump.KeyCode1(), engine::GamepadKey(1, 0));
	EXPECT_EQ(Controlls::GetControl(Type::Fire)->JoyStickAxis1(), "Joy1 Axis 10");
}

TEST(Controlls, ActionWithoutAKeyStaysWithoutOne)
{
	Controlls::Init();
	GameControlDescriptor& jump = *Controlls::GetControl(Type::Jump);
	jump.SetKeyCode1(KeyCode::None);
	jump.SetKeyCode2(KeyCode::None);
	const std::string file = DataParsing::DataNodeJson::ToJson(Saved());
	Controlls::LoadDefaultControls();
	ASSERT_NE(jump.KeyCode2(), KeyCode::None);
	const DataParsing::DataNode saved = *DataParsing::DataNodeJson::FromJson(file);
	Controlls().LoadSettings(&saved);
	EXPECT_EQ(jump.ToString(), "Jump:None,None,,");
}

TEST(Controlls, LoadingReplacesBindingsAndLogsUnknownNames)
{
	DataParsing::DataNode node("Controls");
	DataParsing::DataNode& controls = node.AddNode("GameControls");
	controls.AddNode("Jump").AddString("m_KeyCode2", "J");
	controls.AddNode("Fire").AddString("m_KeyCode1", "NoSuchKey");
	controls.AddNode("Crouch");
	controls.AddNode("Dance");
	DataParsing::DataNode& touch = node.AddNode("TouchControls");
	touch.AddNode("Crouch");
	touch.AddNode("Dance");
	touch.AddNode("Jump").AddFloat("m_Size", 0.5f);

	LogLines log;
	Controlls().LoadSettings(&node);
	EXPECT_THAT(log.Complaints(),
	            ElementsAre("Unknown touch control type Dance", "Can't parse NoSuchKey as KeyCode",
	                        "Valid but unsupported touch control type Crouch", "Unknown game control type Dance"));
	EXPECT_EQ(Controlls::GetControl(Type::Jump)->ToString(), "Jump:None,J,,");
	EXPECT_EQ(Controlls::GetControl(Type::Reload)->ToString(), "Reload:None,R,Joy1 Axis 9,");
	EXPECT_EQ(Controlls::GetTouchControl(Type::Jump)->Position(), (engine::Vector2{0.5f, 0.2f}));
}

TEST(Controlls, ConsolesDropMouseButtonsAndAcceptAnyGamepad)
{
	engine::Device::Facts().Platform = engine::Platform::XboxOne;
	const std::pair<int, int> cases[] = {{353, 333}, {373, 333}, {349, 349}, {323, 0}, {329, 0}, {97, 97}};
	for (const auto& [code, stored] : cases)
	{
		GameControlDescriptor control(Type::Fire, "", "");
		control.SetKeyCode1(static_cast<KeyCode>(code));
		EXPECT_EQ(static_cast<int>(control.KeyCode1()), stored);
	}
}

TEST(Controlls, TouchControlsAreSmallerOnLargeScreensUnlessResized)
{
	const struct
	{
		float DotsPerInch;
		int Width;
		bool IsBig;
	} cases[] = {{325, 800, true}, {326, 1400, false}, {326, 1401, true}, {327, 3000, false}};
	for (const auto& entry : cases)
	{
		engine::Device::Facts().DotsPerInch = entry.DotsPerInch;
		engine::Device::Facts().ScreenWidth = entry.Width;
		TouchControlDescriptor control(Type::Fire, "", "");
		EXPECT_FLOAT_EQ(control.Size(), entry.IsBig ? 0.08f : 0.1f);
		control.SetSize(0.2f);
		EXPECT_FLOAT_EQ(control.Size(), 0.2f);
	}
}

TEST(Controlls, DefaultTouchLayoutsKeepEveryButtonReachable)
{
	const std::pair<float, float> screens[] = {{440.0f, 16.0f / 9.0f}, {440.0f, 19.5f / 9.0f}, {264.0f, 4.0f / 3.0f}};
	for (const auto& [dotsPerInch, aspect] : screens)
	{
		engine::Device::Facts().DotsPerInch = dotsPerInch;
		LogLines log;
		Controlls::LoadDefaultTouchControls();
		EXPECT_THAT(log.Complaints(), IsEmpty());
		for (const TouchControlDescriptor& control : Controlls::TouchControls)
		{
			if (control.IsHiddenFromConfig())
			{
				continue;
			}
			const engine::Vector2 place{control.Position().X * aspect, control.Position().Y};
			const float half = control.Size() / 2.0f;
			EXPECT_TRUE(place.X >= half && place.X <= aspect - half && place.Y >= half && place.Y <= 1.0f - half)
			    << control.SpriteId() << " on " << aspect;
			for (const TouchControlDescriptor& other : Controlls::TouchControls)
			{
				const engine::Vector2 way = engine::Vector2{other.Position().X * aspect, other.Position().Y} - place;
				const bool isApart = std::max(std::abs(way.X), std::abs(way.Y)) >= half + other.Size() / 2.0f;
				EXPECT_TRUE(isApart || other.IsHiddenFromConfig() || &other == &control)
				    << control.SpriteId() << " and " << other.SpriteId() << " on " << aspect;
			}
		}
	}
}
