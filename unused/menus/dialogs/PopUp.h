#pragma once

#include "game/core/scene/ComponentSingleton.h"

#include <functional>
#include <string>

namespace engine
{
class Button;
class InputField;
class Label;
} // namespace engine

namespace Ui::Common
{

// Modal dialog with up to three buttons and a text field. Not on the object of the element "PopUp", because it calls
// the actions after that was hidden.
class PopUp final : public Singletons::ComponentSingleton<PopUp>
{
public:
	static constexpr const char* POPUP_ELEMENT_NAME = "PopUp";

	// Flags.
	enum Buttons : int
	{
		OK = 1,
		Cancel = 2,
		Retry = 4,
		Input = 8
	};

	using ButtonAction = std::function<void(Buttons)>;
	using InputAction = std::function<void(Buttons, const std::string&)>;

	// Shows the dialog. The actions get the pressed button after the dialog has faded out (0.5 s).
	void Show(const std::string& inCaption, const std::string& inMessage, int inButtons, ButtonAction inAction,
	          InputAction inActionWithInput = {}, const std::string& inInputText = {});
	void ShowButtons(int inButtons);
	void SetText(const std::string& inCaption, const std::string& inMessage, const std::string& inInputText);

	void OnOKButtonClicked() { Press(OK); }
	void OnCancelButtonClicked() { Press(Cancel); }
	void OnRetryButtonClicked() { Press(Retry); }

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void Press(Buttons inButton);
	engine::Task HandleButton(Buttons inButton);

	engine::Ref<engine::Button> m_OKButton;
	engine::Ref<engine::Button> m_CancelButton;
	engine::Ref<engine::Button> m_RetryButton;
	engine::Ref<engine::Label> m_CaptionText;
	engine::Ref<engine::Label> m_MessageText;
	engine::Ref<engine::InputField> m_InputField;

	ButtonAction m_ButtonPressedAction;
	InputAction m_ButtonPressedWithInputFieldFilled;
	bool m_AllowButtonAction = false; // true from Show to the first press
};

} // namespace Ui::Common
