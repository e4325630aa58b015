#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Button;
class InputField;
} // namespace engine

// Dialog that asks for the player's display name, over any screen. Its scene is unloaded once the name is accepted.
class PopUpName final : public engine::Component
{
public:
	static constexpr const char* POPUP_ELEMENT_NAME = "PopUp_Name"; // also the name of its scene

	struct DisplayNameSettingResult
	{
		bool m_Successful = false;
		bool m_UsernameNotAvailable = false;
	};

	void OnOKButtonClicked();
	engine::Task OnButtonPress(std::string inName);
	// Ends when the backend has responded.
	static engine::TaskOf<DisplayNameSettingResult> SetUserDisplayName(std::string inName);
	void HandleSuccess(const std::string& inName);
	void HandleError();

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowAnswer(bool inIsAccepted);

	engine::Ref<engine::Button> m_OKButton;
	engine::Ref<engine::InputField> m_InputField;
	engine::Ref<engine::SceneObject> m_NicknameOK;
	engine::Ref<engine::SceneObject> m_NicknameWrong;
	std::string m_InputFieldText; // initial text, which the player has to change
};
