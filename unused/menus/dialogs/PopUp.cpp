/*
 * Runs a dialog from showing it to reporting the pressed button. Show fills the elements, stores
 * the two callbacks and allows one press; a click goes through Press to HandleButton, which hides
 * the dialog, waits and then calls the callbacks. The click handlers are attached only while the
 * component is enabled.
 */
#include "unused/menus/dialogs/PopUp.h"

#include "engine/core/Fields.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"

namespace Ui::Common
{

namespace
{

const engine::Registration<PopUp> POP_UP_REGISTRATION("PopUp");

constexpr double SECONDS_TO_HIDE = 0.5;

void Show(const engine::Component* inElement, bool inIsShown)
{
	if (inElement != nullptr)
	{
		inElement->Holder().SetActive(inIsShown);
	}
}

} // namespace

void PopUp::Show(const std::string& inCaption, const std::string& inMessage, int inButtons, ButtonAction inAction,
                 InputAction inActionWithInput, const std::string& inInputText)
{
	ShowButtons(inButtons);
	SetText(inCaption, inMessage, inInputText);
	engine::UiManager::Show(POPUP_ELEMENT_NAME);
	m_ButtonPressedAction = std::move(inAction);
	m_ButtonPressedWithInputFieldFilled = std::move(inActionWithInput);
	// Set last, when both callbacks are in place for a press.
	m_AllowButtonAction = true;
}

void PopUp::ShowButtons(int inButtons)
{
	// The flags combine by bit: 5 shows OK and Retry and hides Cancel and the text field. The
	// qualified name is needed because the member Show hides the free function.
	Common::Show(m_OKButton.Get(), (inButtons & OK) != 0);
	Common::Show(m_CancelButton.Get(), (inButtons & Cancel) != 0);
	Common::Show(m_RetryButton.Get(), (inButtons & Retry) != 0);
	Common::Show(m_InputField.Get(), (inButtons & Input) != 0);
}

void PopUp::SetText(const std::string& inCaption, const std::string& inMessage, const std::string& inInputText)
{
	m_CaptionText->SetText(inCaption);
	m_MessageText->SetText(inMessage);
	m_InputField->SetText(inInputText);
}

void PopUp::HandleEnabled()
{
	m_OKButton->OnClicked.Add(this, &PopUp::OnOKButtonClicked);
	m_CancelButton->OnClicked.Add(this, &PopUp::OnCancelButtonClicked);
	m_RetryButton->OnClicked.Add(this, &PopUp::OnRetryButtonClicked);
}

void PopUp::HandleDisabled()
{
	for (const engine::Ref<engine::Button>& button : {m_OKButton, m_CancelButton, m_RetryButton})
	{
		if (button)
		{
			// Enabling adds the handlers again, so without this a click would run them twice. It
			// clears the whole event, including handlers added elsewhere.
			button->OnClicked.Clear();
		}
	}
	m_ButtonPressedAction = nullptr;
}

void PopUp::Press(Buttons inButton)
{
	if (m_AllowButtonAction)
	{
		StartTask(HandleButton(inButton));
	}
}

engine::Task PopUp::HandleButton(Buttons inButton)
{
	// Cleared before the wait, so a second click during the fade can't start another task.
	m_AllowButtonAction = false;
	engine::UiManager::Hide(POPUP_ELEMENT_NAME, true);
	co_await engine::Seconds(SECONDS_TO_HIDE);
	// Clear the actions first: they may open the next dialog, which sets its own.
	const ButtonAction action = std::exchange(m_ButtonPressedAction, nullptr);
	const InputAction actionWithInput = std::exchange(m_ButtonPressedWithInputFieldFilled, nullptr);
	// Copied before the callbacks run, since one that calls Show replaces the text in the field.
	const std::string input = m_InputField->Text();
	if (action)
	{
		action(inButton);
	}
	// Both callbacks run if both are set, the one without text first.
	if (actionWithInput)
	{
		actionWithInput(inButton, input);
	}
}

void PopUp::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_OKButton", &PopUp::m_OKButton);
	outType.Field("m_CancelButton", &PopUp::m_CancelButton);
	outType.Field("m_RetryButton", &PopUp::m_RetryButton);
	outType.Field("m_CaptionText", &PopUp::m_CaptionText);
	outType.Field("m_MessageText", &PopUp::m_MessageText);
	outType.Field("m_InputField", &PopUp::m_InputField);
}

} // namespace Ui::Common
