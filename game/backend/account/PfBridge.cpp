#include "game/backend/account/PfBridge.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/shell/MainMenuManager.h"

using TextLocalization::TextBase;

namespace
{

std::string TextOr(const std::string& inText, const char* inKey)
{
	return !inText.empty() ? inText : TextBase::GetRaw(inKey).value_or("");
}

} // namespace

void PfBridge::PerformError(const std::string& inMessage, const std::string& inTitle, const std::string& inTemplate)
{
	engine::Log::Warning("error");
	engine::NoticeRequest notice;
	notice.Title = TextOr(inTitle, GlobalStrings::ErrorSyncTitle);
	notice.Message = TextOr(inMessage, GlobalStrings::ErrorSyncMessage);
	notice.Template = inTemplate.empty() ? DefaultErrorMessageTemplate : inTemplate;
	notice.OnHidden = HandleHidden;
	LoadingScreen::ActivateCamera();
	s_Notification = engine::UiManager::ShowNotice(notice);
}

void PfBridge::HandleHidden()
{
	s_Notification = nullptr;
	if (!s_IsManualHide)
	{
		MainMenuManager::RestarApp();
	}
	s_IsManualHide = false;
}

void PfBridge::HideNotification()
{
	if (const engine::Ref<engine::UiNotice> notification = s_Notification)
	{
		s_IsManualHide = true;
		notification->Hide();
		notification->Holder().Destroy();
	}
}
