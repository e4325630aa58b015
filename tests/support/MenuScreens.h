#pragma once

#include "apps/scripted/SampleAccount.h"
#include "apps/scripted/ScriptedInput.h"
#include "apps/scripted/UiDriver.h"
#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/ui/Label.h"
#include "game/ExecutionOrder.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/services/BackendService.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

#include <string>

// The complete menu with a sample account, operated by scripted input.
class MenuScreens
{
public:
	// Returns false if there is no account.
	bool Open()
	{
		SetUpExecutionOrder();
		Settings::SettingsManager::Init();
		engine::Screen::SetResolution(1920, 1080);
		engine::Input::SetSource(&m_Script);
		if (!SampleAccount::Load())
		{
			return false;
		}
		engine::Scenes::Load("NewMainMenu");
		Play();
		return true;
	}

	~MenuScreens()
	{
		engine::Scenes::Clear();
		BackendService::SetCurrent(nullptr);
		WritableAccount::Reset();
		engine::Input::SetSource(nullptr);
	}

	// Runs frames, because screens are animated and load their textures meanwhile.
	void Play(int inFrames = 40)
	{
		for (int i = 0; i < inFrames || !m_Script.IsFinished(); ++i)
		{
			RunFrame();
		}
	}

	void Click(const std::string& inPath, UiDriver::Device inDevice = UiDriver::Device::Mouse,
	           engine::Vector2 inPart = {0.5f, 0.5f})
	{
		ASSERT_TRUE(UiDriver(m_Script, inDevice).Click(inPath, inPart)) << inPath;
		Play();
	}

	// Drags from this part of the element to a position on the screen.
	void Drag(const std::string& inPath, engine::Vector2 inTo, UiDriver::Device inDevice, engine::Vector2 inPart)
	{
		ASSERT_TRUE(UiDriver(m_Script, inDevice).Drag(inPath, inTo, inPart)) << inPath;
		Play();
	}

	// Double tap: the second tap comes before the first one has had an effect.
	void ClickTwice(const std::string& inPath, double inSecondsBetween = 0.06)
	{
		engine::Vector2 place;
		ASSERT_TRUE(UiDriver::FindPosition(inPath, place)) << inPath;
		m_Script.Tap(0, place, 0.03).Wait(inSecondsBetween).Tap(0, place, 0.03).Wait(0.06);
		Play();
	}

	static engine::SceneObject* Find(const std::string& inPath)
	{
		const std::size_t end = inPath.find('/');
		return engine::FindObject(inPath.substr(0, end))->Find(inPath.substr(end + 1));
	}

	static std::string TextAt(const std::string& inPath) { return Find(inPath)->GetComponent<engine::Label>()->Text(); }

	ScriptedInput& Script() { return m_Script; }
	const LogLines& Log() const { return m_Log; }

private:
	ScriptedInput m_Script;
	LogLines m_Log;
};
