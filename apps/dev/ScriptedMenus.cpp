#include "apps/dev/ScriptedMenus.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/render/Screen.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/startup/LoginManager.h"

#include <malloc.h>

using engine::Log;

void LogAccount()
{
	const auto amountOf = [](const char* inCode) { return std::to_string(PfPlayerData::BalanceOf(inCode)); };
	Log::Information("In the menu as " + PfPlayerData::AccountInfo.TitleInfo.DisplayName + " with " +
	                 std::to_string(PfPlayerData::VictoriesGlobalCounter) + " victories, " + amountOf("GO") +
	                 " gold, " + amountOf("CA") + " cash and " + std::to_string(PfPlayerData::TokensInventory.Size()) +
	                 " cards");
	// Only the heap, to find memory leaks: shared memory and the textures of the driver don't grow with the matches.
	const struct mallinfo2 memory = mallinfo2();
	constexpr std::size_t KILOBYTE = 1024;
	Log::Information("Memory in use: " + std::to_string((memory.uordblks + memory.hblkhd) / KILOBYTE) + " kB");
}

namespace
{

bool IsAccepted()
{
	const auto* login = engine::FindComponent<LoginManager>();
	return login == nullptr || login->IsAccepted();
}

// Closes a notice by the first suitable button.
engine::Task AnswerNotice(engine::Ref<ScriptedClient> inPlayer, std::string inGoal)
{
	for (const char* button : {"Close - Button", "Accept - Button", "Cancel - Button"})
	{
		if (button != inGoal && ScriptedClient::CanPress(button))
		{
			co_await inPlayer->Press(button, 1.0);
			co_return;
		}
	}
}

// Can be called again if the screen is still open after the first try.
engine::Task GiveName(engine::Ref<ScriptedClient> inPlayer, std::string inName)
{
	constexpr double PATIENCE = 1.0;
	const std::string written = engine::FindObject("Name Field")->GetComponent<engine::InputField>()->Text();
	if (written != inName)
	{
		co_await inPlayer->Press("Name Field", PATIENCE);
		co_await inPlayer->Write(std::string(written.size(), '\b') + inName);
	}
	co_await inPlayer->Press("Name OK", PATIENCE);
}

} // namespace

std::string WhatCanBePressed()
{
	std::string names = engine::UiManager::AreClicksDisabled() ? " none, since clicks are disabled" : "";
	for (const engine::Selectable* thing : engine::Selectable::AllRunning())
	{
		names += " " + thing->Holder().Name() + (ScriptedClient::CanPress(thing->Holder().Name()) ? "" : " (covered)");
	}
	const engine::Vector2 middle{static_cast<float>(engine::Screen::Width()) / 2.0f,
	                             static_cast<float>(engine::Screen::Height()) / 2.0f};
	const engine::SceneObject* uppermost = engine::EventSystem::FindAt(middle);
	return names + "; in the middle of the screen: " +
	       (uppermost != nullptr ? GlobalStrings::GetSceneObjectPath(*uppermost) : "nothing");
}

namespace
{

// Whether the menu's buttons have been free to press for some time.
class StayInMenu
{
public:
	bool IsLongEnough()
	{
		constexpr double LONG_ENOUGH = 1.5;
		const double now = engine::Time::Now();
		const bool isThere = engine::UiManager::IsVisible("MainMenu") && ScriptedClient::CanPress("Casual Button");
		m_Begin = isThere ? m_Begin : now;
		return isThere && now - m_Begin > LONG_ENOUGH;
	}

private:
	double m_Begin = engine::Time::Now();
};

} // namespace

engine::Task ReachMenu(engine::Ref<ScriptedClient> inPlayer, Newcomer inNewcomer)
{
	return PressOnTheWay(std::move(inPlayer), {"the menu", [](const engine::SceneObject&) { return false; }},
	                     std::move(inNewcomer));
}

engine::Task PressOnTheWay(engine::Ref<ScriptedClient> inPlayer, ScriptedGoal inGoal, Newcomer inNewcomer,
                           std::string inMode)
{
	const bool isForParty = inGoal.Name == "PrelobbyBattle" || inGoal.Name == "Back";
	const bool isForMenu = inGoal.Name == "the menu";
	StayInMenu stay;
	const std::string ASIDE[] = {"Guest", inNewcomer.Learns ? "do tutorial" : "Skip Tutorial", "Skip - Button",
	                             "Continue - Button", isForParty ? inMode : "Guest"};
	constexpr double LONG_WAIT = 20.0;
	constexpr double PATIENCE = 1.0;
	double nextReport = engine::Time::Now() + LONG_WAIT;
	while (!isForMenu || !stay.IsLongEnough())
	{
		// A dialog may cover the button at any time, so the press can fail.
		if (ScriptedClient::CanPress(inGoal.Wanted))
		{
			const int before = inPlayer->Presses();
			co_await inPlayer->Press(inGoal.Wanted, PATIENCE);
			if (inPlayer->Presses() > before)
			{
				co_return;
			}
		}
		if (MainMenuManager::Instance() == nullptr)
		{
			nextReport = engine::Time::Now() + LONG_WAIT;
		}
		else if (engine::Time::Now() > nextReport)
		{
			nextReport += LONG_WAIT;
			Log::Information("Waits for the button '" + inGoal.Name + "'. Buttons:" + WhatCanBePressed());
		}
		if (!IsAccepted() && ScriptedClient::CanPress("Accept"))
		{
			co_await inPlayer->Press("Accept", PATIENCE);
		}
		else if (!inNewcomer.Name.empty() && ScriptedClient::CanPress("Name OK"))
		{
			co_await GiveName(inPlayer, inNewcomer.Name);
		}
		// The reward from the first safe.
		if (engine::UiManager::IsVisible("SafeReward"))
		{
			co_await inPlayer->Tap();
		}
		// That tap may have opened the party as well.
		if (!isForParty && ScriptedClient::CanPress("PrelobbyBattle"))
		{
			co_await inPlayer->Press("Back", PATIENCE);
		}
		co_await AnswerNotice(inPlayer, inGoal.Name);
		for (const std::string& button : ASIDE)
		{
			if (button != inGoal.Name && ScriptedClient::CanPress(button))
			{
				co_await inPlayer->Press(button, PATIENCE);
			}
		}
		co_await engine::Seconds(0.2);
	}
}

engine::Task HandleSafes(engine::Ref<ScriptedClient> inPlayer)
{
	constexpr double PATIENCE = 15.0; // seconds; the reward screen may come first
	for (const char* button : {"Safe1", "StartDrill", "FreeSafeButton", "Open"})
	{
		const double end = engine::Time::Now() + PATIENCE;
		while (!ScriptedClient::CanPress(button) && engine::Time::Now() < end)
		{
			// Close explanations.
			if (ScriptedClient::CanPress("Continue - Button"))
			{
				co_await inPlayer->Press("Continue - Button", 1.0);
			}
			if (engine::UiManager::IsVisible("SafeReward"))
			{
				co_await inPlayer->Tap();
			}
			co_await engine::Seconds(0.2);
		}
		if (ScriptedClient::CanPress(button))
		{
			Log::Information(std::string("Presses ") + button);
			co_await inPlayer->Press(button, 1.0);
		}
		else
		{
			Log::Information(std::string("Can't press ") + button + ". Buttons:" + WhatCanBePressed());
		}
	}
}

engine::Task EnterMatch(engine::Ref<ScriptedClient> inPlayer, Newcomer inNewcomer, std::string inMode)
{
	// Tries again if the reward from the first safe opens first.
	while (MainMenuManager::Instance() != nullptr)
	{
		co_await PressOnTheWay(inPlayer, "PrelobbyBattle", inNewcomer, inMode);
		co_await engine::Seconds(2.0);
		engine::Until hasLeft([inMode] {
			return MainMenuManager::Instance() == nullptr || engine::UiManager::IsVisible("SafeReward") ||
			       ScriptedClient::CanPress(inMode) || ScriptedClient::CanPress("PrelobbyBattle");
		});
		co_await hasLeft;
	}
}

engine::Task GoThroughMenus(engine::Ref<ScriptedClient> inPlayer, Newcomer inNewcomer, int inMatches)
{
	for (int match = 0; match <= inMatches; ++match)
	{
		co_await PressOnTheWay(inPlayer, "Casual Button", inNewcomer);
		LogAccount();
		if (match == inMatches && inNewcomer.Learns)
		{
			co_await PressOnTheWay(inPlayer, "Back");
			co_await HandleSafes(inPlayer);
			co_await PressOnTheWay(inPlayer, "Casual Button");
			LogAccount();
		}
		if (match < inMatches)
		{
			co_await EnterMatch(inPlayer, inNewcomer);
		}
	}
	engine::Application::Quit();
}
