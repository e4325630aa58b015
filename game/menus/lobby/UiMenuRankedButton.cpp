#include "game/menus/lobby/UiMenuRankedButton.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"

namespace
{

const engine::Registration<UiMenuRankedButton> UI_MENU_RANKED_BUTTON("UiMenuRankedButton");

constexpr engine::Color GREY{0.5f, 0.5f, 0.5f, 1.0f};

} // namespace

void UiMenuRankedButton::Describe(engine::TypeDescription& outType)
{
	outType.Field("RankedButton", &UiMenuRankedButton::RankedButton);
	outType.Field("ButtonImages", &UiMenuRankedButton::ButtonImages);
	outType.Field("RankedBgOutline", &UiMenuRankedButton::RankedBgOutline);
	outType.Field("GreyscaleMaterial", &UiMenuRankedButton::GreyscaleMaterial);
	outType.Field("RankBadge", &UiMenuRankedButton::RankBadge);
	outType.Field("SeasonLabel", &UiMenuRankedButton::SeasonLabel);
	outType.Field("DisabledRankedLabel", &UiMenuRankedButton::DisabledRankedLabel);
	outType.Field("EnabledRankedLabel", &UiMenuRankedButton::EnabledRankedLabel);
	outType.Field("SeasonInfoText", &UiMenuRankedButton::SeasonInfoText);
	outType.Field("VictoriesLeftText", &UiMenuRankedButton::VictoriesLeftText);
	outType.Field("DurationText", &UiMenuRankedButton::DurationText);
	outType.Field("RoundsText", &UiMenuRankedButton::RoundsText);
}

std::string UiMenuRankedButton::VictoriesLeft()
{
	return NewMenus::Utils::GetText(GlobalStrings::StrRankedButtonVictoriesLeft,
	                                std::to_string(PfPlayerData::VictoriesGlobalCounter),
	                                std::to_string(PfGameData::RankedUnlockVictories));
}

void UiMenuRankedButton::HandleEnabled()
{
	if (!PfPlayerData::UserDataReceived || PfPlayerData::IsRankedUnlocked())
	{
		ShowUnlocked();
	}
	else
	{
		ShowLocked();
	}
}

void UiMenuRankedButton::ShowUnlocked()
{
	SeasonInfoText->SetActive(true);
	EnabledRankedLabel->SetActive(true);
	VictoriesLeftText->Holder().SetActive(false);
	DisabledRankedLabel->SetActive(false);
}

void UiMenuRankedButton::ShowLocked()
{
	RankedButton->SetInteractable(false);
	for (const engine::Ref<engine::Image>& image : ButtonImages)
	{
		image->SetMaterial(GreyscaleMaterial);
	}
	RankedBgOutline->SetColor(GREY);
	for (const engine::Ref<engine::SceneObject>& part : {RankBadge, EnabledRankedLabel, SeasonLabel, SeasonInfoText})
	{
		part->SetActive(false);
	}
	DisabledRankedLabel->SetActive(true);
	VictoriesLeftText->Holder().SetActive(true);
	VictoriesLeftText->SetText(VictoriesLeft());
	DurationText->SetColor(GlobalStrings::White_HalfOpacity);
	RoundsText->SetColor(GlobalStrings::White_HalfOpacity);
}
