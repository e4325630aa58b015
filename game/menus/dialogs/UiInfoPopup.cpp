#include "game/menus/dialogs/UiInfoPopup.h"

#include "engine/core/Fields.h"
#include "engine/ui/UiManager.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"

using engine::UiManager;

namespace
{

const engine::Registration<UiInfoPopup> UI_INFO_POPUP("UiInfoPopup");

} // namespace

void UiInfoPopup::Describe(engine::TypeDescription& outType)
{
	outType.Field("InfoTextID", &UiInfoPopup::InfoTextID);
	outType.Operation("ShowInfoPopup", &UiInfoPopup::ShowInfoPopup);
}

void UiInfoPopup::ShowInfoPopup()
{
	std::string text;
	for (std::size_t i = 0; i < InfoTextID.size(); ++i)
	{
		text += i > 0 ? GlobalStrings::DoubleBreakLine : "";
		text += TextLocalization::TextBase::GetRaw(InfoTextID[i]).value_or("");
	}
	UiManager::ShowNotice({.Template = TemplateName, .Title = text});
}
