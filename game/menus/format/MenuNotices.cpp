#include "game/menus/format/MenuNotices.h"

#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/ui/UiManager.h"
#include "game/menus/format/MenuTexts.h"

namespace NewMenus::Utils
{

void ShowNotification(const std::string& inTextId, const std::optional<std::string>& inValue0)
{
	engine::NoticeRequest notice;
	notice.Template = "MainMenu_Notification";
	notice.Seconds = 5.0f;
	notice.IsQueued = true;
	notice.Title = GetText(inTextId, inValue0);
	engine::UiManager::ShowNotice(notice);
}

void OpenPage(const std::string& inAddress)
{
	if (!engine::Device::OpenPage(inAddress))
	{
		const bool isFile = !engine::Device::IsWebAddress(inAddress);
		const std::string place = isFile ? engine::Resources::DataFolder() + "/" + inAddress : inAddress;
		engine::UiManager::ShowNotice({.Template = "Info Notification", .Title = GetText("Error_No_Browser", place)});
	}
}

void OpenStoreLink()
{
	engine::Log::Information("This game has no store page");
}

} // namespace NewMenus::Utils
