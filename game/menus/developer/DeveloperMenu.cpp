/*
 * Lets a developer choose side, level, scaling and cheats, and then start a match or go back to
 * the main menu. HandleCreated fills the controls from the shared DeveloperMenuHolder. Launching
 * and exiting both write them back through OnMenuLeave, so the choices are there when the menu
 * opens again. The rest of the code loads this menu in development builds and shows or hides cheat
 * buttons.
 */
#include "game/menus/developer/DeveloperMenu.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/render/Screen.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"
#include "game/backend/account/PlayFabTitleIds.h"
#include "game/backend/services/BackendService.h"
#include "game/core/scene/BuildInformation.h"
#include "game/defs/match/DeveloperMenuHolder.h"
#include "game/defs/match/GameMode.h"
#include "game/fx/audio/MusicManager.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/settings/options/SettingsManager.h"

#include <algorithm>
#include <iterator>

using engine::UiManager;
using Settings::VideoSettings;

namespace
{

const engine::Registration<DeveloperMenu> DEVELOPER_MENU("DeveloperMenu");
const engine::Registration<DeveloperMenuLoadingManager> DEVELOPER_MENU_LOADING("DeveloperMenuLoadingManager");
const engine::Registration<CheatButtonsActivator> CHEAT_BUTTONS("CheatButtonsActivator");

constexpr const char* DEVELOPER_SCENE = "DeveloperMenu";

struct Level
{
	const char* Name;
	const char* Mode; // empty: `TEST`, which plays HarborBank
};
// The order is that of the dropdown, whose value is used as an index here. The holder keeps the
// name instead, so reordering the rows doesn't change a stored choice. ButtonLaunchOnClick
// compares the name "Tutorial", so renaming that row means changing it there too.
constexpr Level LEVELS[] = {{"Harbor Bank", ""},
                            {"Meridian Bank", "MRB"},
                            {"Strip Mall", "SML"},
                            {"Gem Vault", "GMV"},
                            {"Tutorial", "Tutorial"}};

// Ties a toggle in the scene to a flag of the holder. ReadHolder and SetHolder both loop over
// these rows, so a new flag needs just one row to be copied in both directions.
struct Option
{
	const char* Toggle;
	bool DeveloperMenuHolder::*Value;
};
constexpr Option OPTIONS[] = {{"ToggleTime", &DeveloperMenuHolder::InfiniteTime},
                              {"ToggleAmmo", &DeveloperMenuHolder::InfiniteAmmo},
                              {"ToggleGod", &DeveloperMenuHolder::GodMode},
                              {"ToggleBots", &DeveloperMenuHolder::DisableBots},
                              {"ToggleSingleShooting", &DeveloperMenuHolder::SingleShooting},
                              {"ToggleStaticAi", &DeveloperMenuHolder::StaticAi},
                              {"ToggleForcedMatchMaking", &DeveloperMenuHolder::ForcedMatchMaking},
                              {"ToggleInactivityTimeout", &DeveloperMenuHolder::InactivityTimeout}};

// The scene must have an object of this name with this control, because the result is dereferenced
// without a check.
template <class Control>
Control& Get(const char* inName)
{
	return *engine::FindObject(inName)->GetComponent<Control>();
}

// Names of all members, in their order.
template <class Enumeration>
std::vector<std::string> NamesOf()
{
	std::vector<std::string> names;
	// Stops at the first value without a name, so the members have to count up from 0 without
	// gaps. Only then is a dropdown's index also the enum's value, which ReadHolder relies on when
	// it casts back.
	for (int i = 0; !engine::EnumName(static_cast<Enumeration>(i)).empty(); ++i)
	{
		names.emplace_back(engine::EnumName(static_cast<Enumeration>(i)));
	}
	return names;
}

std::string ResolutionText()
{
	return std::to_string(engine::Screen::Width()) + " x " + std::to_string(engine::Screen::Height());
}

std::string GameResolutionText(DeveloperMenuHolder::ScalingMode inMode)
{
	switch (inMode)
	{
	case DeveloperMenuHolder::ScalingMode::RenderTexture360:
		return "360";
	case DeveloperMenuHolder::ScalingMode::RenderTexture720:
		return "720";
	case DeveloperMenuHolder::ScalingMode::RenderTexture1080:
		return "1080";
	// Modes without a fixed height show the size of the screen.
	default:
		return ResolutionText();
	}
}

} // namespace

void DeveloperMenu::HandleCreated()
{
	Get<engine::Dropdown>("DropdownSide").SetOptions(NamesOf<MultiplayerDefs::Side>());
	std::vector<std::string> levels;
	std::transform(std::begin(LEVELS), std::end(LEVELS), std::back_inserter(levels),
	               [](const Level& inLevel) { return inLevel.Name; });
	Get<engine::Dropdown>("DropdownLevel").SetOptions(std::move(levels));
	Get<engine::Dropdown>("DropdownAutoscalingMode").SetOptions(NamesOf<DeveloperMenuHolder::ScalingMode>());
	Get<engine::Label>("TextGameRes")
	    .SetText("Game resolution: " + GameResolutionText(DeveloperMenuHolder::Instance().Scaling));
	Get<engine::Label>("TextHudRes").SetText("HUD resolution: " + ResolutionText());
	// Comes after all the SetOptions calls, because the values it sets are positions in those
	// lists.
	SetHolder(DeveloperMenuHolder::Instance());
	Get<engine::Button>("ButtonLaunch").OnClicked.Add(this, &DeveloperMenu::ButtonLaunchOnClick);
	Get<engine::Button>("ButtonExit").OnClicked.Add(this, &DeveloperMenu::ButtonExitOnClick);
	AssignRevisionAndPlayFabString();
	MainMenuManager::EnableBackButton(false); // it would ask whether to quit the game
	UiManager::OnBackPressed.Add(this, &DeveloperMenu::HandleBack);
}

void DeveloperMenu::HandleDestroyed()
{
	// Undoes the change from HandleCreated, whichever way the menu is closed.
	MainMenuManager::EnableBackButton(true);
}

// The lobby handles the key first, and may already be closing. It stays active until it has faded out.
void DeveloperMenu::HandleBack()
{
	const std::vector<engine::UiElement*> lobby = UiManager::Find("Lobby");
	// Also true if no lobby was found at all, and then the key closes this menu.
	if (std::none_of(lobby.begin(), lobby.end(), [](const auto* inElement) { return inElement->Holder().IsActive(); }))
	{
		ButtonExitOnClick();
	}
}

DeveloperMenuHolder DeveloperMenu::ReadHolder() const
{
	// Starts from a new holder, so a field that has no control here gets its default and not its
	// earlier value.
	DeveloperMenuHolder holder;
	holder.Side = static_cast<MultiplayerDefs::Side>(Get<engine::Dropdown>("DropdownSide").Value());
	holder.LevelName = LEVELS[Get<engine::Dropdown>("DropdownLevel").Value()].Name;
	holder.Scaling =
	    static_cast<DeveloperMenuHolder::ScalingMode>(Get<engine::Dropdown>("DropdownAutoscalingMode").Value());
	for (const Option& option : OPTIONS)
	{
		holder.*option.Value = Get<engine::Toggle>(option.Toggle).IsOn();
	}
	// This setting isn't part of the holder. Reading the controls therefore also changes the video
	// settings and saves them.
	VideoSettings::m_ReplayKit.SetValue(Get<engine::Toggle>("ToggleReplayKit").IsOn());
	Settings::SettingsManager::Save();
	return holder;
}

void DeveloperMenu::SetHolder(const DeveloperMenuHolder& inHolder)
{
	Get<engine::Dropdown>("DropdownSide").SetValue(static_cast<int>(inHolder.Side));
	const auto level = std::find_if(std::begin(LEVELS), std::end(LEVELS),
	                                [&inHolder](const Level& inLevel) { return inLevel.Name == inHolder.LevelName; });
	// Turns the name back into a position, for example "Gem Vault" into 3. An unknown name selects
	// the first level.
	Get<engine::Dropdown>("DropdownLevel")
	    .SetValue(level != std::end(LEVELS) ? static_cast<int>(level - std::begin(LEVELS)) : 0);
	Get<engine::Dropdown>("DropdownAutoscalingMode").SetValue(static_cast<int>(inHolder.Scaling));
	for (const Option& option : OPTIONS)
	{
		Get<engine::Toggle>(option.Toggle).SetOn(inHolder.*option.Value);
	}
	Get<engine::Toggle>("ToggleReplayKit").SetOn(VideoSettings::m_ReplayKit.Value());
}

void DeveloperMenu::OnMenuLeave()
{
	DeveloperMenuHolder::Instance() = ReadHolder();
}

void DeveloperMenu::ButtonLaunchOnClick()
{
	// Must come first, because the level is read from the shared holder below.
	OnMenuLeave();
	MusicManager::ForcePlayBattleMusic(true);
	const std::string& level = DeveloperMenuHolder::Instance().LevelName;
	const auto found = std::find_if(std::begin(LEVELS), std::end(LEVELS),
	                                [&level](const Level& inLevel) { return inLevel.Name == level; });
	// The search always finds a row, since ReadHolder has just taken the name from the same table.
	// "Strip Mall" gives "SML".
	LobbyManager::OverrideGameMode = found->Mode;
	// Also clears the flag, which a tutorial that the player left may have set.
	const bool isTutorial = level == "Tutorial";
	GameDefs::GameMode::SetIsTutorial(isTutorial);
	UiManager::Show(isTutorial ? "LobbyLoading" : "Lobby"); // no scene has "LobbyLoading"
	if (LobbyManager* lobby = LobbyManager::Instance())
	{
		lobby->HandleConnectToServer();
	}
}

void DeveloperMenu::ButtonExitOnClick()
{
	// Leaving without a launch keeps the choices too.
	OnMenuLeave();
	for (const char* element : {"MainMenu", "MainMenuBar", "MainMenuWealth"})
	{
		UiManager::Show(element);
	}
	// The menu was loaded additively, so unloading it leaves the other scenes in place.
	engine::Scenes::Unload(DEVELOPER_SCENE);
}

void DeveloperMenu::AssignRevisionAndPlayFabString()
{
	engine::SceneObject* object = engine::FindObject("RevisionLabel");
	// The label is optional, unlike the controls fetched with Get, so a missing object or
	// component only skips the text.
	auto* label = object != nullptr ? object->GetComponent<engine::Label>() : nullptr;
	if (label == nullptr)
	{
		return;
	}
	const std::string& title = BackendService::Current().TitleId();
	std::string titleName;
	for (const PlayFabTitleIds::Name& entry : PlayFabTitleIds::TitleIdMapping)
	{
		// Keeps the name found so far if the entry doesn't match. An unknown title leaves it
		// empty, and with duplicates the last entry wins.
		titleName = entry.TitleId == title ? std::string(entry.Environment) : titleName;
	}
	label->SetText("Revision: " + SvnRevisionLoader::LoadRevisionFromResource() + ", Playfab title ID: " + title +
	               ", Playfab title name: " + titleName + ", bundle version: " + SharedAssembylInfo::Version);
}

// --- Loading the developer menu ---

void DeveloperMenuLoadingManager::Describe(engine::TypeDescription& outType)
{
	outType.Operation("ShowDeveloperMenu", &DeveloperMenuLoadingManager::ShowDeveloperMenu);
}

void DeveloperMenuLoadingManager::HandleCreated()
{
	if (!BuildKind::IsDevelopment)
	{
		Holder().SetActive(false);
	}
}

void DeveloperMenuLoadingManager::ShowDeveloperMenu()
{
	// ShowDeveloperMenu is registered as an operation by name, so it checks the build itself
	// instead of relying on the object being disabled.
	if (BuildKind::IsDevelopment)
	{
		engine::Scenes::Load(DEVELOPER_SCENE, engine::SceneLoad::Additive);
	}
}

void CheatButtonsActivator::Describe(engine::TypeDescription& outType)
{
	outType.Field("CheatsToHide", &CheatButtonsActivator::CheatsToHide);
	outType.Field("maxTime", &CheatButtonsActivator::maxTime);
	outType.Operation("SetActive", &CheatButtonsActivator::SetActive);
	outType.Operation("Tap", &CheatButtonsActivator::Tap);
}

// Applies the stored state first and flips it afterwards, so areActive holds what the next call
// will do, and repeated calls alternate between showing and hiding. The tap count and the timer
// start afresh each time.
void CheatButtonsActivator::SetActive()
{
	for (const engine::Ref<engine::SceneObject>& cheat : CheatsToHide)
	{
		// Entries left empty in the scene are skipped.
		if (cheat)
		{
			cheat->SetActive(areActive);
		}
	}
	taps = 0;
	timeCounter = 0.0f;
	isCounting = false;
	areActive = !areActive;
}

void CheatButtonsActivator::Tap()
{
	// Only counts and marks the counting as running. SetActive resets both.
	++taps;
	isCounting = true;
}
