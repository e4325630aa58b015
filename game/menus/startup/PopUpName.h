#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <string>

namespace engine
{
class Button;
class InputField;
} // namespace engine

// Asks the player for the name that others see, over whatever screen there is. Its scene goes once he has one.
class PopUpName final : public engine::Component
{
public:
	static constexpr const char* POPUP_ELEMENT_NAME = "PopUp_Name"; // and its scene's

	struct DisplayNameSettingResult
	{
		bool m_Successful = false;
		bool m_UsernameNotAvailable = false;
	};

	void OnOKButtonClicked();
	engine::Task OnButtonPress(std::string inName);
	// Ends with the backend's answer.
	static engine::Task SetUserDisplayName(std::string inName, std::shared_ptr<DisplayNameSettingResult> outResult);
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
	std::string m_InputFieldText; // which has to be changed
};
