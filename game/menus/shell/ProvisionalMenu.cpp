#include "game/menus/shell/ProvisionalMenu.h"

#include "engine/core/Fields.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/messages/DataConnector.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GameMode.h"
#include "game/menus/format/GUIConversions.h"
#include "game/menus/format/MenuUtils.h"
#include "game/menus/startup/GameController.h"
#include "game/stats/analytics/Metrics.h"

using engine::UiManager;
using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<ProvisionalMenu> PROVISIONAL_MENU("ProvisionalMenu");

constexpr const char* MENU_SCREEN = "MainMenu";
constexpr const char* NAME_SCREEN = "SetNameScreen";

bool HasChosenName()
{
	const UserAccountInfo& account = PfPlayerData::AccountInfo;
	return !account.TitleInfo.DisplayName.empty() && account.TitleInfo.DisplayName != account.PlayFabId;
}

} // namespace

void ProvisionalMenu::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Gold", &ProvisionalMenu::m_Gold);
	outType.Field("m_Cash", &ProvisionalMenu::m_Cash);
	outType.Field("m_Victories", &ProvisionalMenu::m_Victories);
	outType.Field("m_NameProblem", &ProvisionalMenu::m_NameProblem);
	outType.Field("m_NameField", &ProvisionalMenu::m_NameField);
	outType.Operation("StartNewMatch", &ProvisionalMenu::StartNewMatch);
	outType.Operation("ChooseName", &ProvisionalMenu::ChooseName);
}

void ProvisionalMenu::HandleCreated()
{
	Metrics::MainMenuLoading();
	ClearAlreadyLoading();
	MainMenuManager::HandleCreated();
	if (!GameController::IsDataLoaded)
	{
		RestarApp();
	}
	LoadingScreen::ActivateCamera();
}

void ProvisionalMenu::HandleStarted()
{
	DataConnector::AddListener<std::int64_t>(Messages::Gold, {this, &ProvisionalMenu::ShowGold});
	DataConnector::AddListener<std::int64_t>(Messages::Cash, {this, &ProvisionalMenu::ShowCash});
	Messenger<bool, int>::AddListener(Messages::UserNameChanged, {this, &ProvisionalMenu::HandleNameChanged});
	m_Victories->SetText(std::to_string(PfPlayerData::VictoriesGlobalCounter));
	StarScreen(HasChosenName() ? MENU_SCREEN : NAME_SCREEN);
}

void ProvisionalMenu::HandleDestroyed()
{
	MainMenuManager::HandleDestroyed();
	DataConnector::RemoveListener<std::int64_t>(Messages::Gold, {this, &ProvisionalMenu::ShowGold});
	DataConnector::RemoveListener<std::int64_t>(Messages::Cash, {this, &ProvisionalMenu::ShowCash});
	Messenger<bool, int>::RemoveListener(Messages::UserNameChanged, {this, &ProvisionalMenu::HandleNameChanged});
}

void ProvisionalMenu::StarScreen(std::string_view inName)
{
	for (const char* screen : {MENU_SCREEN, NAME_SCREEN})
	{
		UiManager::Hide(screen);
	}
	if (inName != "None")
	{
		UiManager::Show(inName == NAME_SCREEN ? NAME_SCREEN : MENU_SCREEN);
	}
}

void ProvisionalMenu::StartNewMatch()
{
	GameDefs::GameMode::SetIsCasual(true);
	StartTask(StartNewMatchTask());
}

void ProvisionalMenu::ChooseName()
{
	m_NameProblem->SetText({});
	PfPlayerData::UpdateUserName(m_NameField->Text());
}

void ProvisionalMenu::HandleNameChanged(bool inIsAccepted, int)
{
	if (inIsAccepted)
	{
		StarScreen(MENU_SCREEN);
	}
	else
	{
		m_NameProblem->SetText(GetText("Name_NotAvailable"));
	}
}

void ProvisionalMenu::ShowGold(std::int64_t inGold)
{
	m_Gold->SetText(std::to_string(inGold));
}

void ProvisionalMenu::ShowCash(std::int64_t inCash)
{
	m_Cash->SetText(std::to_string(inCash));
}
