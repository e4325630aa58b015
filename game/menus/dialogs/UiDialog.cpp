/*
 * Runs paged dialogs and creates them from templates. UiDialogManager::ShowPopup instantiates a
 * template under a shared container, then calls SetData, which shows page one, and SetCallbacks.
 * The frame and the content are shown and hidden through UiManager under two names that belong to
 * this dialog, with timed waits between the steps. ShowNext turns pages until none is left and
 * then closes; m_IsBusy blocks further presses during both. Close runs the skip callback and
 * destroys the dialog.
 */
#include "game/menus/dialogs/UiDialog.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/menus/shell/MainMenuManager.h"

#include <algorithm>

using engine::UiManager;

namespace
{

const engine::Registration<UiDialog> UI_DIALOG("UiDialog");

using Elements = std::vector<engine::Ref<engine::UiElement>>;

// Gives a whole group one name, so that a single UiManager call shows or hides it.
// Self-registration is turned off because RegisterToUiManager does it.
void Name(const Elements& inElements, const std::string& inName)
{
	for (const engine::Ref<engine::UiElement>& element : inElements)
	{
		element->SetElementName(inName);
		element->SetRegistersItself(false);
	}
}

// Picks the wait for an animation. A given 0.5 is used as it is, and -0.5 becomes 0. At -1 the
// first element's animation decides, so a longer one further down the list isn't waited for. An
// empty list with -1 gives 0.
float SecondsOf(float inGiven, const Elements& inElements, engine::UiAnimations& (engine::UiElement::*inWay)())
{
	if (inGiven > -1.0f || inElements.empty())
	{
		return std::max(inGiven, 0.0f);
	}
	return (inElements.front().Get()->*inWay)().TotalSeconds();
}

} // namespace

void UiDialog::Describe(engine::TypeDescription& outType)
{
	outType.Field("_title", &UiDialog::_title);
	outType.Field("_message", &UiDialog::_message);
	outType.Field("_icon", &UiDialog::_icon);
	outType.Field("_skipButton", &UiDialog::_skipButton);
	outType.Field("_continueButton", &UiDialog::_continueButton);
	outType.Field("_extraButtons", &UiDialog::_extraButtons);
	outType.Field("_animatedInBetween", &UiDialog::_animatedInBetween);
	outType.Field("_animatedOnShowAndHide", &UiDialog::_animatedOnShowAndHide);
	outType.Field("OpeningTime", &UiDialog::OpeningTime);
	outType.Field("ClosingTime", &UiDialog::ClosingTime);
	outType.Field("InBetweenTime", &UiDialog::InBetweenTime);
}

// Names the elements before they can register themselves.
void UiDialog::HandleCreated()
{
	if (auto* canvas = GetComponent<engine::Canvas>())
	{
		canvas->SetOverridesSorting(true);
	}
	// The instance ID keeps dialogs apart: ID 42 gives "Popup_42" for the frame and "Popup_42_"
	// for the content.
	_popupEventName = ELEMENT_PREFIX + std::to_string(Holder().InstanceId());
	_popupInbetweenEventName = _popupEventName + "_";
	Name(_animatedOnShowAndHide, _popupEventName);
	Name(_animatedInBetween, _popupInbetweenEventName);
}

void UiDialog::HandleEnabled()
{
	RegisterToUiManager();
	Listen(UiManager::OnBackPressed, &UiDialog::HandleBack);
}

void UiDialog::HandleDisabled()
{
	UnregisterFromUiManager();
}

void UiDialog::RegisterToUiManager()
{
	for (const Elements* elements : {&_animatedOnShowAndHide, &_animatedInBetween})
	{
		for (const engine::Ref<engine::UiElement>& element : *elements)
		{
			UiManager::Register(*element);
		}
	}
}

void UiDialog::UnregisterFromUiManager()
{
	for (const Elements* elements : {&_animatedOnShowAndHide, &_animatedInBetween})
	{
		for (const engine::Ref<engine::UiElement>& element : *elements)
		{
			if (element)
			{
				UiManager::Unregister(*element);
			}
		}
	}
}

void UiDialog::SetCallbacks(const Action& inContinueCallback, const Action& inSkipCallback,
                            const std::vector<Action>& inCallbacks)
{
	if (inContinueCallback)
	{
		_continueCallback.Add(inContinueCallback);
	}
	if (inSkipCallback)
	{
		_skipCallback.Add(inSkipCallback);
	}
	if (inCallbacks.empty())
	{
		return;
	}
	// A wrong count connects none of the extra buttons, but the continue and skip callbacks above
	// have already been added.
	if (inCallbacks.size() != _extraButtons.size())
	{
		engine::Log::Warning("[UiPopup] - The number of buttons and Callbacks needs to be the same!");
		return;
	}
	for (std::size_t i = 0; i < inCallbacks.size(); ++i)
	{
		_extraButtons[i]->OnClicked.Add(inCallbacks[i]);
	}
}

// --- Pages ---

void UiDialog::SetData(std::vector<PopupData> inPages)
{
	_allData = std::move(inPages);
	_currentIteration = 0;
	Show();
}

// Adds the button listeners, so SetData should be called once per dialog.
void UiDialog::Show()
{
	ShowPage(0);
	if (_skipButton)
	{
		_skipButton->OnClicked.Add(this, &UiDialog::CloseDialog);
	}
	if (_continueButton)
	{
		_continueButton->OnClicked.Add(this, &UiDialog::ShowNext);
	}
	if (!_skipButton && !_continueButton)
	{
		engine::Log::Warning("EITHER CONTINUE OR SKIP BUTTON NEED TO BE ASSIGNED");
	}
	// The number of pages shown is also the index of the next page, which ShowNext and TurnPage
	// rely on.
	_currentIteration = 1;
	UiManager::Show(_popupEventName);
	StartTask(ShowContent());
	MainMenuManager::EnableBackButton(false);
}

void UiDialog::ShowPage(std::size_t inPage)
{
	// With an empty page list, the texts of the template stay as they are.
	if (inPage >= _allData.size())
	{
		return;
	}
	const PopupData& page = _allData[inPage];
	if (_title)
	{
		_title->SetText(page.Title);
	}
	if (_message)
	{
		_message->SetText(page.Message);
	}
	// A page without an icon keeps the sprite that is already showing.
	if (_icon && page.Icon != nullptr)
	{
		_icon->SetSprite(page.Icon);
	}
}

engine::Task UiDialog::ShowContent()
{
	// Lets the frame finish its opening animation before the content appears inside it.
	co_await engine::RealSeconds(static_cast<double>(GetInAnimationsTimeAndDelay()));
	UiManager::Show(_popupInbetweenEventName);
	if (_continueButton)
	{
		_continueButton->Select(); // for keyboard and gamepad
	}
}

void UiDialog::ShowNext()
{
	if (m_IsBusy)
	{
		return;
	}
	// With three pages the count starts at 1. Two presses show the pages with index 1 and 2 and
	// raise it to 3; the third press finds 3 < 3 false and closes.
	if (_currentIteration < _allData.size())
	{
		StartTask(TurnPage());
		return;
	}
	// A single page never reaches TurnPage, so its continue callback has to run here. With more
	// pages, the last press only closes.
	if (_allData.size() == 1)
	{
		_continueCallback();
	}
	CloseDialog();
}

engine::Task UiDialog::TurnPage()
{
	m_IsBusy = true;
	UiManager::Hide(_popupInbetweenEventName);
	co_await engine::RealSeconds(static_cast<double>(GetInBetweenAnimationsTimeAndDelay()));
	// The texts change while the content is hidden. This needs the old count as the index, so the
	// increment comes later.
	ShowPage(_currentIteration);
	_continueCallback();
	++_currentIteration;
	UiManager::Show(_popupInbetweenEventName);
	m_IsBusy = false;
}

// --- Closing ---

// Without a skip button, the player has to read the dialog.
void UiDialog::HandleBack()
{
	if (_skipButton)
	{
		MainMenuManager::PlayBackSound();
		CloseDialog();
	}
}

void UiDialog::CloseDialog()
{
	// A request during a page turn is dropped, not queued. Once closing has begun, the flag stays
	// set until the dialog is destroyed, so Close can't start twice.
	if (!m_IsBusy)
	{
		m_IsBusy = true;
		StartTask(Close());
	}
}

engine::Task UiDialog::Close()
{
	UiManager::Hide(_popupEventName, false, false);
	co_await engine::RealSeconds(static_cast<double>(GetOutAnimationsTimeAndDelay()));
	UiManager::EnableClicks();
	// Before the callback, which may open something that disables the key again.
	MainMenuManager::EnableBackButton(true);
	// Runs while the dialog still exists, whether it was closed by the skip button, the back key
	// or the last continue press.
	_skipCallback();
	Holder().Destroy();
}

float UiDialog::GetInAnimationsTimeAndDelay() const
{
	return SecondsOf(OpeningTime, _animatedOnShowAndHide, &engine::UiElement::In);
}

float UiDialog::GetOutAnimationsTimeAndDelay() const
{
	return SecondsOf(ClosingTime, _animatedOnShowAndHide, &engine::UiElement::Out);
}

float UiDialog::GetInBetweenAnimationsTimeAndDelay() const
{
	// Uses the Out animation, because the wait in TurnPage lasts until the old content has gone.
	return SecondsOf(InBetweenTime, _animatedInBetween, &engine::UiElement::Out);
}

// --- Creating dialogs ---

void UiDialogManager::ShowPopup(const std::string& inTemplate, const std::string& inTitle, const std::string& inMessage,
                                const Action& inContinueCallback, const Action& inCloseButtonCallback,
                                const std::vector<Action>& inCallbacks)
{
	ShowPopup(inTemplate, std::vector{inTitle}, std::vector{inMessage}, inContinueCallback, inCloseButtonCallback,
	          inCallbacks);
}

void UiDialogManager::ShowPopup(const std::string& inTemplate, const std::string& inTitle,
                                const std::vector<std::string>& inMessages, const Action& inContinueCallback,
                                const Action& inCloseButtonCallback, const std::vector<Action>& inCallbacks)
{
	ShowPopup(inTemplate, std::vector(inMessages.size(), inTitle), inMessages, inContinueCallback,
	          inCloseButtonCallback, inCallbacks);
}

void UiDialogManager::ShowPopup(const std::string& inTemplate, const std::vector<std::string>& inTitles,
                                const std::vector<std::string>& inMessages, const Action& inContinueCallback,
                                const Action& inCloseButtonCallback, const std::vector<Action>& inCallbacks)
{
	const engine::Template dialog = engine::Template::Load("UI/Dialogs/" + inTemplate);
	// If the template can't be loaded, no dialog opens and none of the callbacks run.
	if (!dialog)
	{
		return;
	}
	// Created on first use and again after DestroyAll. The anchors from 0 to 1 with no extra size
	// stretch it over the whole UI container.
	if (!_popupContainer)
	{
		_popupContainer = engine::SceneObject::Create("Dialogs", &UiManager::Container());
		_popupContainer->SetLayer(UiManager::Container().Layer());
		engine::UiRect& area = engine::UiRect::Get(*_popupContainer);
		area.SetAnchors({0.0f, 0.0f}, {1.0f, 1.0f});
		area.SetSizeDelta({});
	}
	_currentPopup = dialog.Instantiate(_popupContainer.Get())->GetComponent<UiDialog>();
	std::vector<PopupData> pages(std::max(inTitles.size(), inMessages.size()));
	for (std::size_t i = 0; i < pages.size(); ++i)
	{
		// One title with three messages gives three pages, the last two with an empty title.
		pages[i] = {i < inTitles.size() ? inTitles[i] : std::string(),
		            i < inMessages.size() ? inMessages[i] : std::string()};
	}
	const engine::Ref<UiDialog> shown = _currentPopup;
	shown->SetData(std::move(pages));
	// Can follow SetData, because the callbacks wait for a press or for the end of Close.
	shown->SetCallbacks(
	    inContinueCallback,
	    [inCloseButtonCallback] {
		    if (inCloseButtonCallback)
		    {
			    inCloseButtonCallback();
		    }
		    OnPopupClose();
	    },
	    inCallbacks);
}

void UiDialogManager::DestroyAll()
{
	if (_popupContainer)
	{
		_popupContainer->Destroy();
		// Lets the next ShowPopup create a new container.
		_popupContainer = nullptr;
	}
}
