#include "game/menus/shell/TutorialManager.h"

#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Unicode.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/NamedButton.h"
#include "engine/ui/UiManager.h"
#include "game/assets/bundles/ResourceLoaders.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/protocol/BackendRecords.h"
#include "game/backend/rules/AccountRules.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>

using engine::UiManager;
using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<TutorialManager> TUTORIAL_MANAGER("TutorialManager");
const engine::Registration<UiTutorialScreens> UI_TUTORIAL_SCREENS("UiTutorialScreens");

constexpr const char* TUTORIAL_SCENE = "TutorialMenu";
constexpr const char* ALL_PAGES = "Tutorial_Steps";
constexpr std::int64_t BETWEEN_TAPS = 1000; // milliseconds
constexpr std::size_t MAX_NAME_LENGTH = 20;

bool IsBotName(const std::string& inName, const std::string& inNames)
{
	return (";" + inNames + ";").find(";" + inName + ";") != std::string::npos;
}

} // namespace

void TutorialManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("OkButton", &TutorialManager::OkButton);
	outType.Field("OkText", &TutorialManager::OkText);
	outType.Field("FeedbackText", &TutorialManager::FeedbackText);
	outType.Field("InputText", &TutorialManager::InputText);
	outType.Field("Botnames", &TutorialManager::Botnames);
}

void TutorialManager::HandleEnabled()
{
	Messenger<bool, int>::Listen(this, Messages::UserNameChanged, &TutorialManager::UserNameChanged);
	Messenger<bool>::Listen(this, Messages::MenuTutorialIsActive, &TutorialManager::MenuTutorialIsActive);
	Listen(MainMenuManager::OnScreenOpened, &TutorialManager::HandleScreenOpened);
	Listen(InputText->OnValueChanged, &TutorialManager::InputBoxChanged);
	Listen(InputText->OnEndEdit, &TutorialManager::HandleEndEdit);
	Listen(InputText->OnSubmitted, &TutorialManager::HandleSubmitted);
	Listen(OkButton->OnClicked, &TutorialManager::SendNewName);
}

void TutorialManager::HandleStarted()
{
	OkText->SetText(GetText(GlobalStrings::StrNameOk));
	FeedbackText->SetText({});
}

// --- Player name ---

void TutorialManager::InputBoxChanged(const std::string& inText)
{
	if (inText == _name)
	{
		return;
	}
	_name = inText;
	if (engine::Label* label = InputText->TextLabel())
	{
		const std::u16string missing = engine::ToUtf16(label->FindMissing(_name));
		std::u16string drawn = engine::ToUtf16(_name);
		std::erase_if(drawn, [&missing](char16_t c) { return missing.find(c) != std::u16string::npos; });
		_name = engine::ToUtf8(drawn);
		if (InputText->Text() != _name)
		{
			InputText->SetText(_name);
		}
	}
	FeedbackText->SetText({});
}

// With a gamepad, editing continues even after the back key, so that the next press suggests or accepts a name.
void TutorialManager::HandleEndEdit(const std::string& inText)
{
	const bool isKept = !inText.empty() && engine::EventSystem::IsSubmitPressed();
	if (!isKept && engine::Input::UsesGamepad() && engine::EventSystem::Selected() == &InputText->Holder())
	{
		InputText->ResumeEditing();
	}
}

void TutorialManager::HandleSubmitted(const std::string&)
{
	SendNewName();
}

void TutorialManager::SendNewName()
{
	_name = DataParsing::Trim(_name);
	if (_name.empty() && engine::Input::UsesGamepad())
	{
		SuggestName();
		return;
	}
	const std::size_t length = engine::ToUtf16(_name).size();
	if (length < AccountRules::MIN_NAME_LENGTH || length > MAX_NAME_LENGTH)
	{
		FeedbackText->SetText(GetText(GlobalStrings::StrNameShort));
		InputText->ResumeEditing();
		return;
	}
	SetIsWaitingForBackend(true);
	if (IsBotName(_name, engine::Resources::Text(Botnames).value_or("")))
	{
		UserNameChanged(false, BackendError::NameNotAvailable);
		return;
	}
	PfPlayerData::UpdateUserName(_name);
}

void TutorialManager::SetIsWaitingForBackend(bool inIsAsking)
{
	OkButton->SetInteractable(!inIsAsking);
	OkText->SetText(GetText(inIsAsking ? GlobalStrings::StrNameChecking : GlobalStrings::StrNameOk));
	InputText->SetReadOnly(inIsAsking);
}

void TutorialManager::UserNameChanged(bool inIsChanged, int inErrorCode)
{
	if (inIsChanged)
	{
		Metrics::TutorialStep(11, "Player created - user name chosen");
		UiManager::SendGameEvent("OpenWelcomeScreen");
		return;
	}
	const bool isOffline = inErrorCode == BackendError::NoResponse || inErrorCode == BackendError::BadResponse;
	const bool isProfane = inErrorCode == BackendError::ProfaneDisplayName;
	FeedbackText->SetText(GetText(isOffline   ? GlobalStrings::ErrorSyncTitle
	                              : isProfane ? GlobalStrings::StrNameProfanity
	                                          : GlobalStrings::StrNameNotAvailable));
	SetIsWaitingForBackend(false);
	if (!isOffline && !_name.empty() && _name == m_Offered)
	{
		SuggestName();
		return;
	}
	InputText->ResumeEditing();
}

void TutorialManager::SuggestName()
{
	m_Offered = "Player" + std::to_string(engine::Random::Range(10'000, 100'000));
	InputText->SetText(m_Offered);
	InputText->ResumeEditing();
}

// --- First safe ---

void TutorialManager::OpenWelcomeReward()
{
	constexpr int WELCOME_SAFE = 1;
	constexpr int START_GOODS = 100;
	Messenger<int>::Broadcast(Messages::SetSafeReward, WELCOME_SAFE);
	UiManager::SendGameEvent("OpenSafeReward");
	OpenedSafeData safe;
	for (const std::string& id : PfGameData::InitialItems)
	{
		const TokenDataPtr* token = PfGameData::TokensData.Find(id);
		const Category category = token != nullptr ? (*token)->Category : Category::Mask;
		if (category != Category::Armor && category != Category::Character && category != Category::Mask)
		{
			safe.ReceivedCards.push_back({id, 1, 0});
		}
	}
	safe.NumCards = static_cast<int>(safe.ReceivedCards.size());
	safe.NumCash = START_GOODS;
	safe.NumGold = START_GOODS;
	Messenger<OpenedSafeData>::Broadcast(Messages::OpenSafeRewardReceived, safe);
	Metrics::TutorialStep(27, "Safe opened");
}

// --- Tutorial pages ---

void TutorialManager::ShowMenuTutorial(std::function<void()> inOnCloseCallback)
{
	_onCloseCallback = std::move(inOnCloseCallback);
	m_Loading = StartTask(LoadTutorialScene());
	_tutorialShowFull = true;
}

void TutorialManager::ShowSingleStep(const std::string& inElementName, std::function<void()> inOnCloseCallback)
{
	_onCloseCallback = std::move(inOnCloseCallback);
	_tutorialShowFull = false;
	_singleElementToShow = inElementName;
	m_Loading = StartTask(LoadTutorialScene());
}

engine::Task TutorialManager::LoadTutorialScene()
{
	return MainMenuManager::LoadScene(TUTORIAL_SCENE);
}

void TutorialManager::MenuTutorialIsActive(bool inIsActive)
{
	if (inIsActive)
	{
		TutorialIsActive = true;
		StartTutorialScreens();
	}
	else
	{
		CloseTutorialScreens();
	}
}

engine::Task TutorialManager::ShowScreens()
{
	// By then, the pages have registered their listeners.
	co_await engine::EndOfFrame();
	UiManager::Show(ALL_PAGES, true);
	UiManager::Show(_tutorialShowFull ? "Tutorial_Step_1" : _singleElementToShow);
	Messenger<bool>::Broadcast(Messages::TutorialShowFull, _tutorialShowFull);
}

void TutorialManager::CloseTutorialScreens()
{
	if (const std::function<void()> onClose = std::exchange(_onCloseCallback, nullptr))
	{
		onClose();
	}
	else if (_tutorialShowFull)
	{
		// New players have only looked at the controls, and still choose whether to play the tutorial.
		UiManager::SendGameEvent(PfPlayerData::TutorialPlayed ? "OpenMainMenu" : "OpenWelcomeScreen");
	}
	RemoveScreens();
}

void TutorialManager::RemoveScreens()
{
	// The scene may still be loading.
	m_Loading.Stop();
	TutorialIsActive = false;
	engine::Scenes::Unload(TUTORIAL_SCENE);
}

// The pages lie over the screen that has opened them. Closes them when the player goes elsewhere.
void TutorialManager::HandleScreenOpened(const std::string& inName)
{
	if (inName == "TutorialSteps" || inName == "SettingsMenu")
	{
		return;
	}
	RemoveScreens();
	if (std::exchange(_onCloseCallback, nullptr))
	{
		// The settings have disabled the back key and taps outside while the pages were open.
		Messenger<bool>::Broadcast(Messages::VoidTouchEnable, true);
	}
}

// --- Tutorial scene ---

namespace
{

// Elements that a tap hides and shows.
struct Turn
{
	std::vector<const char*> Hidden;
	std::vector<const char*> Shown;
	int Next;
};

// By current step. iOS has one more firing mode.
const std::vector<Turn>& Turns()
{
	static const bool isIos = engine::Device::Facts().Platform == engine::Platform::Ios;
	static const std::vector<Turn> TURNS = {
	    {{"Tutorial_Step_1"}, {"Tutorial_Step_1_2"}, 1},
	    {{"Tutorial_Step_1_2"}, {"Tutorial_Step_1_3"}, 2},
	    {{"Tutorial_Step_1_3"}, {"Tutorial_Step_2", "Tutorial_Banner_Fire_Mode"}, 3},
	    {{"Tutorial_Step_2"}, {"Tutorial_Step_2_2"}, isIos ? 4 : 5},
	    {{"Tutorial_Step_2_2"}, {"Tutorial_Step_2_3"}, 5},
	    {{isIos ? "Tutorial_Step_2_3" : "Tutorial_Step_2_2", "Tutorial_Banner_Fire_Mode"}, {"Tutorial_Step_2_4"}, 6},
	    {{"Tutorial_Step_2_4"}, {"Tutorial_Step_3"}, 7},
	};
	return TURNS;
}
constexpr int LAST_STEP = 7;
constexpr int AFTER_THE_END = 98;

template <class Loader>
bool IsReady(const engine::Ref<Loader>& inLoader)
{
	return !inLoader || !inLoader->Holder().IsActive() || inLoader->IsAllLoaded();
}

} // namespace

void UiTutorialScreens::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ResourceLoaderImageSprites", &UiTutorialScreens::m_ResourceLoaderImageSprites);
	outType.Field("m_ResourceLoaderSpriteRenderers", &UiTutorialScreens::m_ResourceLoaderSpriteRenderers);
	outType.Operation("TutorialTap", &UiTutorialScreens::TutorialTap);
	outType.Operation("OnInitTransitionEnded", &UiTutorialScreens::OnInitTransitionEnded);
	outType.Operation("OnHideFinished", &UiTutorialScreens::OnHideFinished);
}

engine::Task UiTutorialScreens::ShowWhenLoaded()
{
	for (const engine::Ref<ResourceLoader_ImageSprite>& loader : m_ResourceLoaderImageSprites)
	{
		engine::Until isReady([loader] { return IsReady(loader); });
		co_await isReady;
	}
	for (const engine::Ref<ResourceLoader_SpriteRenderer>& loader : m_ResourceLoaderSpriteRenderers)
	{
		engine::Until isReady([loader] { return IsReady(loader); });
		co_await isReady;
	}
	Messenger<bool>::Broadcast(Messages::MenuTutorialIsActive, true);
	Messenger<bool>::AddListener(Messages::TutorialShowFull, {this, &UiTutorialScreens::IsFullTutorial});
	_tutoStep = 0;
	_tutTime = ServerTime::LocalTimeMs();
}

void UiTutorialScreens::HandleDisabled()
{
	Messenger<bool>::RemoveListener(Messages::TutorialShowFull, {this, &UiTutorialScreens::IsFullTutorial});
}

void UiTutorialScreens::HandleUpdate()
{
	if (Ui::Common::UiTools::IsSpacePressed() && UiManager::IsVisible(ALL_PAGES) && !UiManager::AreClicksDisabled())
	{
		TutorialTap();
	}
}

void UiTutorialScreens::TutorialTap()
{
	const std::int64_t now = ServerTime::LocalTimeMs();
	if (now - _tutTime < BETWEEN_TAPS)
	{
		return;
	}
	if (!_showFullTutorial)
	{
		ForceCloseTutorial();
		return;
	}
	_tutTime = now;
	if (_tutoStep == LAST_STEP)
	{
		_tutoStep = AFTER_THE_END;
		ForceCloseTutorial();
		return;
	}
	if (_tutoStep > LAST_STEP)
	{
		++_tutoStep;
	}
	else
	{
		const Turn& turn = Turns()[static_cast<std::size_t>(_tutoStep)];
		std::for_each(turn.Hidden.begin(), turn.Hidden.end(), [](const char* inName) { UiManager::Hide(inName); });
		std::for_each(turn.Shown.begin(), turn.Shown.end(), [](const char* inName) { UiManager::Show(inName); });
		_tutoStep = turn.Next;
	}
	MainMenuManager::PlayButtonSound();
}

void UiTutorialScreens::ForceCloseTutorial()
{
	_showFullTutorial = true;
	UiManager::Hide(ALL_PAGES);
	MainMenuManager::PlayButtonSound();
}

void UiTutorialScreens::OnInitTransitionEnded()
{
	Messenger<bool>::Broadcast(Messages::VoidTouchEnable, true);
}

void UiTutorialScreens::OnHideFinished()
{
	Messenger<bool>::Broadcast(Messages::MenuTutorialIsActive, false);
}
