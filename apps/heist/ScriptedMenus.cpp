#include "apps/heist/ScriptedMenus.h"

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/render/Screen.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/startup/LoginManager.h"

#include <malloc.h>

using engine::Log;

namespace
{

void LogAccount()
{
	const auto amountOf = [](const char* inCode) {
		const std::int64_t* amount = PfPlayerData::VirtualCurrency.Find(inCode);
		return std::to_string(amount != nullptr ? *amount : 0);
	};
	Log::Information("In the menu as " + PfPlayerData::AccountInfo.TitleInfo.DisplayName + " with " +
	                 std::to_string(PfPlayerData::VictoriesGlobalCounter) + " victories, " + amountOf("GO") +
	                 " gold, " + amountOf("CA") + " cash and " + std::to_string(PfPlayerData::TokensInventory.Size()) +
	                 " cards");
	// Of the heap alone: what the processes share and the pictures that a driver keeps don't grow with the matches.
	const struct mallinfo2 memory = mallinfo2();
	constexpr std::size_t KILOBYTE = 1024;
	Log::Information("Memory in use: " + std::to_string((memory.uordblks + memory.hblkhd) / KILOBYTE) + " kB");
}

bool IsAccepted()
{
	const auto* login = engine::FindComponent<LoginManager>();
	return login == nullptr || login->IsAccepted();
}

std::string WhatCanBePressed()
{
	std::string names = engine::UiManager::AreClicksDisabled() ? "nothing, since clicks are disabled" : "";
	for (const engine::Selectable* thing : engine::Selectable::AllRunning())
	{
		names += " " + thing->Holder().Name() + (ScriptedClient::CanPress(thing->Holder().Name()) ? "" : " (covered)");
	}
	const engine::Vector2 middle{static_cast<float>(engine::Screen::Width()) / 2.0f,
	                             static_cast<float>(engine::Screen::Height()) / 2.0f};
	const engine::SceneObject* uppermost = engine::EventSystem::FindAt(middle);
	return names + "; in the middle is " +
	       (uppermost != nullptr ? GlobalStrings::GetSceneObjectPath(*uppermost) : "nothing");
}

// Presses that button as soon as it is there, and meanwhile whatever else a player has to press on his way to it.
engine::Task PressOnTheWay(engine::Ref<ScriptedClient> inPlayer, std::string inGoal, std::string inName, bool inLearns)
{
	const char* const ASIDE[] = {"Guest", inLearns ? "do tutorial" : "Skip Tutorial", "Skip - Button",
	                             "Continue - Button", "Casual Button"};
	constexpr double LONG_WAIT = 20.0;
	constexpr double PATIENCE = 1.0;
	double nextReport = engine::Time::Now() + LONG_WAIT;
	while (true)
	{
		// Something may come between him and a button at any time.
		if (ScriptedClient::CanPress(inGoal))
		{
			const int before = inPlayer->Presses();
			engine::Task press = inPlayer->Press(inGoal, PATIENCE);
			co_await std::move(press);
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
			Log::Information("Waits for the button '" + inGoal + "'. To be pressed:" + WhatCanBePressed());
		}
		if (!IsAccepted() && ScriptedClient::CanPress("Accept"))
		{
			engine::Task accept = inPlayer->Press("Accept", PATIENCE);
			co_await std::move(accept);
		}
		else if (!inName.empty() && ScriptedClient::CanPress("Name Field"))
		{
			engine::Task field = inPlayer->Press("Name Field", PATIENCE);
			co_await std::move(field);
			engine::Task text = inPlayer->Write(std::exchange(inName, {}));
			co_await std::move(text);
			engine::Task ok = inPlayer->Press("Name OK", PATIENCE);
			co_await std::move(ok);
		}
		// His first safe has been blown open.
		if (engine::UiManager::IsVisible("SafeReward"))
		{
			engine::Task tap = inPlayer->Tap();
			co_await std::move(tap);
		}
		// That tap may have opened the party as well.
		if (inGoal == "Casual Button" && ScriptedClient::CanPress("PrelobbyBattle"))
		{
			engine::Task back = inPlayer->Press("Back", PATIENCE);
			co_await std::move(back);
		}
		for (const char* button : ASIDE)
		{
			if (button != inGoal && ScriptedClient::CanPress(button))
			{
				engine::Task press = inPlayer->Press(button, PATIENCE);
				co_await std::move(press);
			}
		}
		co_await engine::Seconds(0.2);
	}
}

// What his wins and his patience have brought him: the first safe is drilled from now on, the free one is opened.
engine::Task SeeToSafes(engine::Ref<ScriptedClient> inPlayer)
{
	constexpr double PATIENCE = 15.0; // he may be led to his first safe meanwhile
	for (const char* button : {"Safe1", "StartDrill", "FreeSafeButton", "Open"})
	{
		const double end = engine::Time::Now() + PATIENCE;
		while (!ScriptedClient::CanPress(button) && engine::Time::Now() < end)
		{
			// Somebody explains what he sees.
			if (ScriptedClient::CanPress("Continue - Button"))
			{
				engine::Task read = inPlayer->Press("Continue - Button", 1.0);
				co_await std::move(read);
			}
			if (engine::UiManager::IsVisible("SafeReward"))
			{
				engine::Task tap = inPlayer->Tap();
				co_await std::move(tap);
			}
			co_await engine::Seconds(0.2);
		}
		if (ScriptedClient::CanPress(button))
		{
			Log::Information(std::string("Presses ") + button);
			engine::Task press = inPlayer->Press(button, 1.0);
			co_await std::move(press);
		}
		else
		{
			Log::Information(std::string("Finds no ") + button + " to press:" + WhatCanBePressed());
		}
	}
}

} // namespace

engine::Task GoThroughMenus(engine::Ref<ScriptedClient> inPlayer, std::string inName, int inMatches, bool inLearns)
{
	for (int match = 0; match <= inMatches; ++match)
	{
		engine::Task toMenu = PressOnTheWay(inPlayer, "Casual Button", inName, inLearns);
		co_await std::move(toMenu);
		LogAccount();
		if (match == inMatches && inLearns)
		{
			engine::Task close = PressOnTheWay(inPlayer, "Back", inName, false);
			co_await std::move(close);
			engine::Task safes = SeeToSafes(inPlayer);
			co_await std::move(safes);
			engine::Task back = PressOnTheWay(inPlayer, "Casual Button", inName, false);
			co_await std::move(back);
			LogAccount();
		}
		if (match < inMatches)
		{
			// His first safe may come between him and the match.
			while (MainMenuManager::Instance() != nullptr)
			{
				engine::Task toMatch = PressOnTheWay(inPlayer, "PrelobbyBattle", inName, inLearns);
				co_await std::move(toMatch);
				co_await engine::Seconds(2.0);
				engine::Until hasLeft([] {
					return MainMenuManager::Instance() == nullptr || engine::UiManager::IsVisible("SafeReward") ||
					       ScriptedClient::CanPress("Casual Button") || ScriptedClient::CanPress("PrelobbyBattle");
				});
				co_await hasLeft;
			}
		}
	}
	engine::Application::Quit();
}
