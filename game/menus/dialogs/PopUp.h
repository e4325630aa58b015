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

// Asks the player something over the present screen, with up to three buttons and a line to write in. It stands beside
// the element "PopUp", not in it: its answer comes after that was hidden.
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

	// The actions hear which button it was, half a second after the element began to hide.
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
	bool m_AllowButtonAction = false; // from a Show to the first press
};

} // namespace Ui::Common
