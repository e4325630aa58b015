#include "game/menus/loadouts/builds/NewLoadoutsManager.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/dialogs/AdvisorManager.h"
#include "game/menus/loadouts/builds/UiLoadoutBuildConfig.h"
#include "game/menus/loadouts/builds/UiLoadoutWidgets.h"
#include "game/menus/loadouts/customization/UiLoadoutCustomization.h"
#include "game/menus/loadouts/inventory/UiItemInfo.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/widgets/UiToggle.h"
#include "game/menus/widgets/UiTools.h"

using engine::UiManager;

namespace
{

const engine::Registration<UiLoadoutBuildManager> BUILD_MANAGER("UiLoadoutBuildManager");
const engine::Registration<NewLoadoutsManager> LOADOUTS_MANAGER("NewLoadoutsManager");

constexpr int BUILD_TAB = 0;
constexpr int CUSTOM_TAB = 1;
constexpr double SECONDS_BEFORE_SAVING = 1.0; // debounce: the player may try several items

} // namespace

// --- A build ---

void UiLoadoutBuildManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("BuildConfig", &UiLoadoutBuildManager::BuildConfig);
	outType.Field("Customization", &UiLoadoutBuildManager::Customization);
	outType.Field("BuildConfigScreen", &UiLoadoutBuildManager::BuildConfigScreen);
	outType.Field("CustomizationScreen", &UiLoadoutBuildManager::CustomizationScreen);
	outType.Field("ItemInfo", &UiLoadoutBuildManager::ItemInfo);
	outType.Field("UnavailableBanner", &UiLoadoutBuildManager::UnavailableBanner);
	outType.Field("Tabs", &UiLoadoutBuildManager::Tabs);
	outType.Field("BuildTabImages", &UiLoadoutBuildManager::BuildTabImages);
	outType.Field("BuildTabSprites", &UiLoadoutBuildManager::BuildTabSprites);
	outType.Field("CustomTabImage", &UiLoadoutBuildManager::CustomTabImage);
	outType.Operation("ShowItemInfo", &UiLoadoutBuildManager::ShowItemInfo);
	outType.Operation("OnInitTransitionEnded", &UiLoadoutBuildManager::OnInitTransitionEnded);
	outType.Operation("CloseButton", &UiLoadoutBuildManager::CloseButton);
	outType.Operation("ForceHide3DElements", &UiLoadoutBuildManager::ForceHide3DElements);
}

void UiLoadoutBuildManager::HandleEnabled()
{
	Listen(BuildConfig->OnBuildChanged, &UiLoadoutBuildManager::SaveSoon);
	for (int i = 0; i < static_cast<int>(Tabs.size()); ++i)
	{
		UiToggle& tab = *Tabs[static_cast<std::size_t>(i)];
		tab.TabId = i;
		Listen(tab.onSelectedTab, &UiLoadoutBuildManager::TabSelected);
		tab.SetIsOn(i == BUILD_TAB);
	}
}

// Saves soon after a change, so that the build isn't lost if the player quits the game on this screen.
void UiLoadoutBuildManager::SaveSoon()
{
	m_Saving.Stop();
	m_Saving = StartTask(SaveAfterChanges());
}

engine::Task UiLoadoutBuildManager::SaveAfterChanges()
{
	co_await engine::RealSeconds(SECONDS_BEFORE_SAVING);
	BuildConfig->SaveLoadout();
}

void UiLoadoutBuildManager::OnStart(const std::string& inCharacterId)
{
	_charAvailable = PfPlayerData::LoadoutBuilds.Contains(inCharacterId);
	SetTabIcon(PfGameData::FindToken(inCharacterId)->Group == Group::Heister, _charAvailable);
	UnavailableBanner->SetActive(!_charAvailable);
	StartTask(LoadBuildConfig(inCharacterId, _charAvailable));
	CustomizationScreen->SetActive(false);
}

void UiLoadoutBuildManager::SetTabIcon(bool inIsHeister, bool inIsAvailable)
{
	Tabs.at(CUSTOM_TAB)->SetInteractable(inIsAvailable);
	CustomTabImage->SetColor(inIsAvailable ? GlobalStrings::WhiteFull : GlobalStrings::StatsDeltaNegative);
	for (const engine::Ref<engine::Image>& image : BuildTabImages)
	{
		image->SetSprite(BuildTabSprites.at(inIsHeister ? 0 : 1));
		image->SetNativeSize();
	}
}

engine::Task UiLoadoutBuildManager::LoadBuildConfig(std::string inCharacterId, bool inIsAvailable)
{
	BuildConfigScreen->SetActive(true);
	co_await engine::EndOfFrame();
	BuildConfig->LoadBuild(inCharacterId, inIsAvailable);
}

engine::Task UiLoadoutBuildManager::LoadCustomization()
{
	CustomizationScreen->SetActive(true);
	co_await engine::EndOfFrame();
	Customization->LoadBuildCustom(*BuildConfig);
}

void UiLoadoutBuildManager::TabSelected(int inTabId)
{
	if (inTabId == _selectedTab)
	{
		return;
	}
	if (inTabId == CUSTOM_TAB)
	{
		StartTask(LoadCustomization());
		BuildConfig->TabChange(false);
		BuildConfigScreen->SetActive(false);
	}
	else
	{
		StartTask(LoadBuildConfig(BuildConfig->CurrentBuild().Character, _charAvailable));
		Customization->Exit();
		BuildConfig->TabChange(true);
	}
	MainMenuManager::PlayButtonSound();
	_selectedTab = inTabId;
}

void UiLoadoutBuildManager::ShowItemInfo()
{
	MainMenuManager::PlayButtonSound();
	BuildConfig->ItemInfoSelected();
	ItemInfo->LoadItemInfo(BuildConfig->GetCurrentSelected(), nullptr, [self = engine::Ref(this)] {
		if (self)
		{
			self->CloseItemInfo();
		}
	});
}

void UiLoadoutBuildManager::CloseItemInfo()
{
	UiManager::SendGameEvent("OpenLoadoutBuildConfig");
	StartTask(LoadBuildConfig(BuildConfig->CurrentBuild().Character, _charAvailable));
}

void UiLoadoutBuildManager::OnInitTransitionEnded()
{
	for (const engine::Ref<UiToggle>& tab : Tabs)
	{
		if (auto* graphic = tab->GetComponent<engine::Image>())
		{
			graphic->SetPointerTarget(true);
		}
	}
}

bool UiLoadoutBuildManager::TryClose()
{
	if (_selectedTab == CUSTOM_TAB)
	{
		if (!Customization->TryClose())
		{
			return false;
		}
		Tabs.at(BUILD_TAB)->SetIsOn(true);
	}
	BuildConfig->Close();
	return true;
}

void UiLoadoutBuildManager::ForceHide3DElements()
{
	if (_selectedTab == CUSTOM_TAB)
	{
		Customization->ForceFullClose();
	}
	else
	{
		BuildConfig->ForceHide3D();
	}
}

// --- The characters ---

void NewLoadoutsManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("HeisterContainer", &NewLoadoutsManager::HeisterContainer);
	outType.Field("CopContainer", &NewLoadoutsManager::CopContainer);
	outType.Field("CharacterTemplate", &NewLoadoutsManager::CharacterTemplate);
	outType.Field("BuildManager", &NewLoadoutsManager::BuildManager);
	outType.Operation("LoadLoadout", &NewLoadoutsManager::LoadLoadout);
	outType.Operation("OnExitLoadouts", &NewLoadoutsManager::OnExitLoadouts);
	outType.Operation("CloseBuildManager", &NewLoadoutsManager::CloseBuildManager);
}

void NewLoadoutsManager::LoadLoadout()
{
	LoadCharacters();
	AdvisorManager::ShowAdvisor(GlobalStrings::AdvisorLoadouts);
}

void NewLoadoutsManager::LoadCharacters()
{
	ClearCharacters();
	for (const auto& [id, token] : PfGameData::TokensData)
	{
		if (token->Category != Category::Character)
		{
			continue;
		}
		const engine::Ref<engine::SceneObject>& column =
		    token->Group == Group::Heister ? HeisterContainer : CopContainer;
		CharacterTemplate.Instantiate(column.Get())
		    ->GetComponent<UiLoadoutCharacterButton>()
		    ->LoadItem(token, [this](const std::string& inId) { OnCharacterSelected(inId); });
	}
}

void NewLoadoutsManager::ClearCharacters()
{
	for (const engine::Ref<engine::SceneObject>& column : {HeisterContainer, CopContainer})
	{
		Ui::Common::UiTools::EmptyList(*column);
	}
}

void NewLoadoutsManager::OnCharacterSelected(const std::string& inCharacterId)
{
	StartTask(OpenBuildScreen(inCharacterId));
}

engine::Task NewLoadoutsManager::OpenBuildScreen(std::string inCharacterId)
{
	UiManager::SendGameEvent("OpenLoadoutBuildConfig");
	co_await engine::EndOfFrame();
	BuildManager->OnStart(inCharacterId);
}

void NewLoadoutsManager::CloseBuildManager()
{
	if (BuildManager->TryClose())
	{
		MainMenuManager::Instance()->OnGameEvent("OpenLoadoutMain");
	}
}
