#include "apps/dev/ScriptedPlaythrough.h"

#include "apps/dev/PlaythroughLog.h"
#include "apps/dev/ScriptedMenus.h"
#include "apps/heist/MatchReporter.h"
#include "apps/heist/Terminal.h"
#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/KeyCode.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/GameManager.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/builds/UiLoadoutGridItemNew.h"
#include "game/menus/loadouts/builds/UiLoadoutWidgets.h"
#include "game/menus/loadouts/inventory/UiGridInventoryItem.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/server/host/ServerSettingsData.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <vector>

using engine::SceneObject;
using NewMenus::Utils::StrItemName;

namespace
{

const engine::Registration<ScriptedPlaythrough> SCRIPTED_PLAYTHROUGH_REGISTRATION("ScriptedPlaythrough");

// Timeouts in game time, long enough for unlucky runs.
constexpr double SECONDS_FOR_MENUS = 120.0;
constexpr double SECONDS_FOR_LESSON = 900.0;
constexpr double SECONDS_FOR_MATCH = 1200.0;
constexpr double SECONDS_TO_SETTLE = 1.0;

constexpr const char* CASUAL = "Casual Button";
constexpr const char* RANKED = "Ranked Button";

// Describes the name, the builds and the item levels, which must be the same after a restart.
std::string DescribeAccount()
{
	std::string text = PfPlayerData::AccountInfo.TitleInfo.DisplayName;
	for (const auto& [character, build] : PfPlayerData::LoadoutBuilds)
	{
		text += "; " + build.ToString();
	}
	for (const auto& [id, item] : PfPlayerData::TokensInventory)
	{
		text += "; " + id + " " + std::to_string(item.Level);
	}
	return text;
}

bool IsUpgradable(const SceneObject& inObject)
{
	const SceneObject* sign = inObject.Name() == "InventoryCell" ? inObject.Find("Upgradable") : nullptr;
	return sign != nullptr && sign->IsActive();
}

bool IsSpare(const SceneObject& inObject)
{
	const auto* cell = inObject.GetComponent<UiLoadoutGridItemNew>();
	return cell != nullptr && !cell->IsDisabled() && !cell->IsEquipped;
}

ScriptedClient::Wanted IsOwnCharacterOf(const std::string& inSide)
{
	return [inSide](const SceneObject& inObject) {
		const auto* button = inObject.GetComponent<UiLoadoutCharacterButton>();
		return button != nullptr && PfPlayerData::TokensInventory.Contains(button->ItemId()) &&
		       inObject.Parent()->Parent()->Name() == inSide;
	};
}

// Returns the first item of the build that the player does not have in the match, or an empty string.
std::string MissingFrom(const PlayerToken& inActual, const LoadoutBuildData& inWanted)
{
	const auto hasWeapon = [&](const std::string& inName) {
		return std::any_of(inActual.WeaponData.begin(), inActual.WeaponData.end(),
		                   [&](const WeaponDataHolder& inWeapon) { return engine::EnumName(inWeapon.m_ID) == inName; });
	};
	for (const std::string& weapon : {inWanted.Primary, inWanted.Secondary, inWanted.Throw})
	{
		if (!hasWeapon(weapon))
		{
			return weapon;
		}
	}
	return engine::EnumName(inActual.Armor) != inWanted.Armor ? inWanted.Armor : "";
}

} // namespace

std::optional<ScriptedPlaythrough::Stage> ScriptedPlaythrough::StageNamed(const std::string& inName)
{
	constexpr std::pair<const char*, Stage> STAGES[] = {
	    {"newcomer", Stage::Newcomer}, {"return", Stage::Return}, {"whole", Stage::Whole}};
	const auto* found = std::find_if(std::begin(STAGES), std::end(STAGES),
	                                 [&](const auto& inStage) { return inStage.first == inName; });
	return found != std::end(STAGES) ? std::optional(found->second) : std::nullopt;
}

void ScriptedPlaythrough::Begin(Stage inStage, const std::string& inName, ScriptedClient& outPlayer,
                                MatchReporter& outReporter)
{
	m_Player = outPlayer;
	m_Reporter = outReporter;
	StartTask(Walk(inStage, inName));
}

// --- Checks ---

void ScriptedPlaythrough::BeginStep(const std::string& inStep, double inSeconds)
{
	m_Step = inStep;
	m_StepEnd = engine::Time::Now() + inSeconds;
	engine::Log::Information("Next step: " + inStep);
}

void ScriptedPlaythrough::Fail(const std::string& inReason)
{
	engine::Log::Error("The playthrough failed at the step '" + m_Step + "'. Buttons:" + WhatCanBePressed());
	Terminal::Tell("The playthrough failed: " + inReason);
	engine::Application::Quit(1);
}

void ScriptedPlaythrough::HandleUpdate()
{
	if (engine::Application::IsQuitting())
	{
		return;
	}
	if (engine::Time::Now() > m_StepEnd)
	{
		Fail("could not " + m_Step);
		return;
	}
	if (m_IsChecking)
	{
		CheckBuild();
	}
}

void ScriptedPlaythrough::CheckBuild()
{
	const PlayerToken* actual = m_Player->Build();
	if (actual == nullptr)
	{
		return;
	}
	const std::string character(engine::EnumName(actual->PlayerCharacter));
	const LoadoutBuildData* wanted = PfPlayerData::LoadoutBuilds.Find(character);
	if (wanted == nullptr || !m_Builds.insert(character).second)
	{
		return;
	}
	if (const std::string missing = MissingFrom(*actual, *wanted); !missing.empty())
	{
		Fail(character + " has no " + missing + " in the match");
		return;
	}
	engine::Log::Information("In the match " + character + " has " + wanted->Primary + ", " + wanted->Secondary + ", " +
	                         wanted->Throw + " and " + wanted->Armor);
}

// --- Steps ---

engine::Task ScriptedPlaythrough::Walk(Stage inStage, std::string inName)
{
	if (inStage == Stage::Newcomer)
	{
		co_await WalkAsNewcomer(std::move(inName));
	}
	else
	{
		// The player has a name and has finished the tutorial.
		BeginStep("return to the menu", SECONDS_FOR_MENUS);
		co_await ReachMenu(m_Player);
		LogAccount();
		if (DescribeAccount() != PlaythroughLog::LeftAccount())
		{
			engine::Log::Error("The account was " + PlaythroughLog::LeftAccount() + ", now it is " + DescribeAccount());
			Fail("the account has changed since the last start");
			co_return;
		}
		Terminal::Tell("Restarted: the account is unchanged");
	}
	if (inStage == Stage::Whole)
	{
		co_await PlayAllMaps();
	}
	else
	{
		co_await PlayMatch(CASUAL);
	}
	co_await Quit();
}

engine::Task ScriptedPlaythrough::WalkAsNewcomer(std::string inName)
{
	BeginStep("reach the menu and finish the tutorial", SECONDS_FOR_LESSON);
	engine::Task toMenu = ReachMenu(m_Player, {.Name = inName, .Learns = true});
	co_await std::move(toMenu);
	LogAccount();
	if (m_Reporter->Matches().empty() || !m_Reporter->Matches().front().IsWon)
	{
		Fail("the tutorial was not completed");
		co_return;
	}
	PlaythroughLog::Note("Played", "the tutorial");
	co_await OpenFirstSafes();
	co_await UpgradeItem();
	for (const char* side : {"Heisters", "Police"})
	{
		co_await ChangeBuild(side);
	}
}

engine::Task ScriptedPlaythrough::GoTo(std::string inPlace, std::string inScreen)
{
	while (true)
	{
		co_await engine::Seconds(SECONDS_TO_SETTLE);
		co_await PressOnTheWay(m_Player, "Places/" + inPlace);
		co_await engine::Seconds(SECONDS_TO_SETTLE);
		if (engine::UiManager::IsVisible(inScreen))
		{
			co_return;
		}
		engine::Log::Warning("Pressing " + inPlace + " had no effect");
	}
}

engine::Task ScriptedPlaythrough::OpenFirstSafes()
{
	BeginStep("open the first safes", SECONDS_FOR_MENUS);
	const std::int64_t cash = PfPlayerData::BalanceOf("CA");
	co_await HandleSafes(m_Player);
	const auto brought = [cash] { return PfPlayerData::BalanceOf("CA") - cash; };
	engine::Until isPaid([brought] { return brought() > 0; });
	co_await isPaid;
	co_await ReachMenu(m_Player);
	PlaythroughLog::Note("Opened", "a safe with " + std::to_string(brought()) + " cash and cards");
	Terminal::Tell("The first safe is open");
	LogAccount();
}

engine::Task ScriptedPlaythrough::UpgradeItem()
{
	BeginStep("upgrade an item", SECONDS_FOR_MENUS);
	co_await GoTo("Inventory", "InventoryMain");
	for (const char* tab : {"Primary", "Secondary", "Armor", "Throw", "Ability", "Character"})
	{
		co_await PressOnTheWay(m_Player, "InventoryMain/Tabs/" + std::string(tab));
		co_await engine::Seconds(SECONDS_TO_SETTLE);
		if (ScriptedClient::CanPress(&IsUpgradable))
		{
			break;
		}
	}
	engine::Task item = PressOnTheWay(m_Player, {"an item to upgrade", &IsUpgradable});
	co_await std::move(item);
	co_await PressOnTheWay(m_Player, "Menu/Info");
	const auto levels = [] {
		std::map<std::string, int> all;
		for (const auto& [id, owned] : PfPlayerData::TokensInventory)
		{
			all[id] = owned.Level;
		}
		return all;
	};
	const std::map<std::string, int> before = levels();
	co_await PressOnTheWay(m_Player, "Area/Pay");
	engine::Until isBetter([before, levels] { return levels() != before; });
	co_await isBetter;
	for (const auto& [id, level] : levels())
	{
		if (before.at(id) != level)
		{
			PlaythroughLog::Note("Upgraded", StrItemName(id) + " to level " + std::to_string(level));
			Terminal::Tell(StrItemName(id) + " upgraded to level " + std::to_string(level));
		}
	}
	co_await PressOnTheWay(m_Player, "Heading/Back");
	co_await GoTo("Home", "MainMenu");
}

engine::Task ScriptedPlaythrough::ChangeBuild(std::string inSide)
{
	BeginStep("change a build of the " + inSide, SECONDS_FOR_MENUS);
	co_await GoTo("Loadouts", "LoadoutMain");
	engine::Task character = PressOnTheWay(m_Player, {"a character", IsOwnCharacterOf(inSide)});
	co_await std::move(character);
	for (const char* slot : {"Primary", "Secondary", "Throw", "Armor"})
	{
		co_await PressOnTheWay(m_Player, "Build/Slots/" + std::string(slot));
		co_await engine::Seconds(SECONDS_TO_SETTLE);
		if (ScriptedClient::CanPress(&IsSpare))
		{
			break;
		}
	}
	const auto outfits = [] {
		std::map<std::string, std::vector<std::string>> all;
		for (const auto& [character, build] : PfPlayerData::LoadoutBuilds)
		{
			all[character] = build.GetAllIds();
		}
		return all;
	};
	const auto before = outfits();
	engine::Task item = PressOnTheWay(m_Player, {"another item", &IsSpare});
	co_await std::move(item);
	co_await PressOnTheWay(m_Player, "Equip");
	engine::Until isChanged([before, outfits] { return outfits() != before; });
	co_await isChanged;
	for (const auto& [character, items] : outfits())
	{
		const std::vector<std::string>& old = before.at(character);
		const auto changed = std::mismatch(items.begin(), items.end(), old.begin(), old.end());
		if (changed.first != items.end())
		{
			PlaythroughLog::Note("Changed", StrItemName(character) + " has " + StrItemName(*changed.first) +
			                                    " in place of " + StrItemName(*changed.second));
			Terminal::Tell(StrItemName(character) + " now has " + StrItemName(*changed.first));
		}
	}
	co_await PressOnTheWay(m_Player, "Heading/Back");
	co_await GoTo("Home", "MainMenu");
}

engine::Task ScriptedPlaythrough::PlayMatch(std::string inMode)
{
	BeginStep("find a match", SECONDS_FOR_MENUS);
	const std::size_t before = m_Reporter->Matches().size();
	m_Builds.clear();
	engine::Task enter = EnterMatch(m_Player, {}, inMode);
	co_await std::move(enter);
	BeginStep("play a match", SECONDS_FOR_MATCH);
	m_IsChecking = true;
	engine::Until isBack([] { return MainMenuManager::Instance() != nullptr; });
	co_await isBack;
	m_IsChecking = false;
	if (m_Reporter->Matches().size() != before + 1 || !m_Reporter->Matches().back().IsOver || m_Builds.empty())
	{
		Fail("back in the menu before the match was over");
		co_return;
	}
	const MatchReporter::Match& match = m_Reporter->Matches().back();
	PlaythroughLog::Note("Played",
	                     match.Map + (inMode == RANKED ? ", ranked" : "") + (match.IsWon ? " (won)" : " (lost)"));
	BeginStep("return to the menu", SECONDS_FOR_MENUS);
	co_await ReachMenu(m_Player);
	LogAccount();
}

engine::Task ScriptedPlaythrough::PlayAllMaps()
{
	constexpr int MAX_MATCHES = 20;
	std::set<std::string> maps;
	bool hasRanked = false;
	for (int i = 0; i < MAX_MATCHES && (maps.size() < ServerSettingsData::MapNames.size() || !hasRanked); ++i)
	{
		const bool isRanked = !hasRanked && ScriptedClient::CanPress(RANKED);
		engine::Task match = PlayMatch(isRanked ? RANKED : CASUAL);
		co_await std::move(match);
		maps.insert(m_Reporter->Matches().back().Map);
		hasRanked = hasRanked || isRanked;
	}
}

engine::Task ScriptedPlaythrough::Quit()
{
	BeginStep("quit", SECONDS_FOR_MENUS);
	PlaythroughLog::LeaveAccount(DescribeAccount());
	co_await engine::Seconds(5.0); // a page that just opened needs time
	m_Player->Hold(engine::KeyCode::Escape);
	co_await engine::Seconds(0.1);
	m_Player->Release(engine::KeyCode::Escape);
	co_await m_Player->Press("Accept - Button");
}
