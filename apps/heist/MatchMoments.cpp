#include "apps/heist/MatchMoments.h"

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/render/DrawDevice.h"
#include "engine/ui/UiManager.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/FlashManagerHUD.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <cstdio>
#include <filesystem>
#include <vector>

using State = GameModeBase::GameModeState;

namespace
{

struct Moment
{
	const char* Name;
	float Seconds; // so long it must last before it looks as it should
	const char* Element = nullptr;
	bool (*IsIt)(const GameModeBase& inMode) = nullptr;
};

// A new part of the display adds its line here, at its place in the course of a match.
const Moment MOMENTS[] = {
    {"lobby", 2.0f, "WaitingForPlayers"},
    {"selection", 1.6f, ElementNamesHUD::SelectCharacter},
    {"team", 3.0f, ElementNamesHUD::SelectCharacter2},
    {"countdown", 0.3f, nullptr,
     [](const GameModeBase& inMode) {
	     return inMode.GameState() == State::WaitingForRound && inMode.SecondsLeft() < 4;
     }},
    {"objective", 1.0f, ElementNamesHUD::HUDObjective},
    {"round", 14.0f, nullptr, [](const GameModeBase& inMode) { return inMode.GameState() == State::RoundOne; }},
    {"hint", 0.2f, nullptr,
     [](const GameModeBase&) {
	     const engine::SceneObject* hint = engine::FindObject("/HUD/Markers/Objectives/Hint");
	     const bool isShown = hint != nullptr && hint->Find("Root")->IsActive();
	     return isShown && hint->LocalPosition().Length() < 450.0f; // he looks at it
     }},
    {"use", 1.0f, nullptr,
     [](const GameModeBase&) { return GameManager::Instance()->TargetObject().State() == TargetState::Started; }},
    {"kill", 0.6f, ElementNamesHUD::Notification},
    {"dead", 0.6f, ElementNamesHUD::Respawn},
    {"hurt", 0.2f, "LowHealth"},
    {"flash", 0.0f, nullptr, [](const GameModeBase&) { return FlashManagerHUD::IsBlinding(); }},
    {"jammed", 1.0f, ElementNamesHUD::Jammer},
    {"ammunition", 1.0f, ElementNamesHUD::ExtraAmmo},
    {"hurry", 1.0f, "HUDHurryUp"},
    {"extra-time", 2.0f, nullptr, [](const GameModeBase& inMode) { return inMode.IsRound() && inMode.IsExtraTime(); }},
    {"pose", 2.0f, nullptr, [](const GameModeBase& inMode) { return inMode.GameState() == State::Stats; }},
    {"first-round", 2.5f, ElementNamesHUD::FirstRoundEnd},
    {"other-side", 12.0f, nullptr, [](const GameModeBase& inMode) { return inMode.GameState() == State::RoundTwo; }},
    {"second-round", 2.5f, ElementNamesHUD::SecondRoundEnd},
    {"result", 2.0f, ElementNamesHUD::FinalResult},
    {"best-players", 2.5f, ElementNamesHUD::MostValuablePlayer},
    {"end", 4.0f, ElementNamesHUD::EndScreen},
};

bool IsNow(const Moment& inMoment)
{
	if (inMoment.Element != nullptr)
	{
		return engine::UiManager::IsVisible(inMoment.Element);
	}
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return mode != nullptr && inMoment.IsIt(*mode);
}

bool Save(const std::string& inFolder, std::size_t inNumber, const char* inName)
{
	char name[64];
	std::snprintf(name, sizeof(name), "/%02zu-%s.png", inNumber + 1, inName);
	return engine::DrawDevice::Current()->SaveScreenshot(inFolder + name);
}

} // namespace

engine::Task KeepMoments(ScriptedClient&, std::string inFolder)
{
	std::filesystem::create_directories(inFolder);
	std::vector<double> begin(std::size(MOMENTS), -1.0); // -1: not now
	std::vector<bool> isDone(std::size(MOMENTS), false);
	bool isFine = true;
	// He may also be sent away before the end.
	bool wasThere = false;
	const auto isOver = [&wasThere, &isDone] {
		const bool isThere = GameManager::CurrentGameMode() != nullptr;
		wasThere = wasThere || isThere;
		return isDone.back() || (wasThere && !isThere);
	};
	while (isFine && !isOver())
	{
		co_await engine::EndOfFrame();
		for (std::size_t i = 0; i < std::size(MOMENTS) && isFine; ++i)
		{
			const double now = engine::Time::Now();
			begin[i] = !IsNow(MOMENTS[i]) ? -1.0 : begin[i] < 0.0 ? now : begin[i];
			if (!isDone[i] && begin[i] >= 0.0 && now - begin[i] >= static_cast<double>(MOMENTS[i].Seconds))
			{
				isDone[i] = true;
				isFine = Save(inFolder, i, MOMENTS[i].Name);
			}
		}
		co_await engine::NextFrame();
	}
	engine::Application::Quit(isFine ? 0 : 1);
}
