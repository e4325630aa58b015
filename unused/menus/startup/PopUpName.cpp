#include "unused/menus/startup/PopUpName.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Unicode.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/AccountRules.h"
#include "game/backend/services/ActionResults.h"
#include "game/backend/services/BackendService.h"
#include "game/core/messages/DataConnector.h"
#include "game/defs/characters/UserInfoHolder.h"

#include <algorithm>

using engine::Log;

namespace
{

const engine::Registration<PopUpName> POP_UP_NAME("PopUpName");

constexpr std::size_t MAX_NAME_LENGTH = 13; // in UTF-16 code units

bool IsWellFormed(const std::string& inName)
{
	const std::u16string name = engine::ToUtf16(inName);
	const auto isSpace = [](char16_t inLetter) {
		return inLetter == u' ' || (inLetter >= u'\t' && inLetter <= u'\r') || inLetter == u'\x85' ||
		       inLetter == u'\xA0' || inLetter == u'\u1680' || (inLetter >= u'\u2000' && inLetter <= u'\u200A') ||
		       inLetter == u'\u2028' || inLetter == u'\u2029' || inLetter == u'\u202F' || inLetter == u'\u205F' ||
		       inLetter == u'\u3000';
	};
	return name.size() >= AccountRules::MIN_NAME_LENGTH && name.size() <= MAX_NAME_LENGTH &&
	       std::none_of(name.begin(), name.end(), isSpace);
}

} // namespace

void PopUpName::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_OKButton", &PopUpName::m_OKButton);
	outType.Field("m_InputField", &PopUpName::m_InputField);
	outType.Field("m_NicknameOK", &PopUpName::m_NicknameOK);
	outType.Field("m_NicknameWrong", &PopUpName::m_NicknameWrong);
}

void PopUpName::HandleCreated()
{
	m_InputFieldText = m_InputField->Text();
}

void PopUpName::HandleEnabled()
{
	m_OKButton->OnClicked.Add(this, &PopUpName::OnOKButtonClicked);
}

void PopUpName::HandleDisabled()
{
	if (m_OKButton)
	{
		m_OKButton->OnClicked.Clear();
	}
}

void PopUpName::OnOKButtonClicked()
{
	const std::string name = m_InputField->Text();
	if (name == m_InputFieldText)
	{
		return;
	}
	if (!IsWellFormed(name))
	{
		HandleError();
		return;
	}
	StartTask(OnButtonPress(name));
}

engine::Task PopUpName::OnButtonPress(std::string inName)
{
	m_OKButton->SetInteractable(false);
	const DisplayNameSettingResult result = co_await SetUserDisplayName(inName);
	if (!result.m_Successful || result.m_UsernameNotAvailable)
	{
		HandleError();
		co_return;
	}
	HandleSuccess(inName);
	co_await engine::Seconds(1.0);
	engine::UiManager::Hide(POPUP_ELEMENT_NAME);
	co_await engine::Seconds(1.0);
	engine::Scenes::Unload(POPUP_ELEMENT_NAME);
}

engine::TaskOf<PopUpName::DisplayNameSettingResult> PopUpName::SetUserDisplayName(std::string inName)
{
	Log::Information("Calling UpdateUserTitleDisplayName()...");
	const auto answer = std::make_shared<PlayFabActionResult<DisplayNameRecord>>();
	const PendingAction<DisplayNameRecord> action(answer);
	BackendService::Current().UpdateUserTitleDisplayName({inName}, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	DisplayNameSettingResult result;
	result.m_Successful = answer->m_IsSuccessful;
	if (result.m_Successful)
	{
		Log::Information("Display name successfully updated.");
		co_return result;
	}
	const int code = answer->m_Error->Code;
	result.m_UsernameNotAvailable =
	    code == BackendError::UsernameNotAvailable || code == BackendError::NameNotAvailable;
	Log::Error("Display name update failed.");
	co_return result;
}

void PopUpName::HandleSuccess(const std::string& inName)
{
	PfPlayerData::ApplyUserName(inName);
	ShowAnswer(true);
}

void PopUpName::HandleError()
{
	ShowAnswer(false);
	m_OKButton->SetInteractable(true);
}

void PopUpName::ShowAnswer(bool inIsAccepted)
{
	m_NicknameOK->SetActive(inIsAccepted);
	m_NicknameWrong->SetActive(!inIsAccepted);
}
