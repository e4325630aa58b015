#include "game/menus/infamy/UiInfamyButton.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/dialogs/AdvisorManager.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/infamy/InfamyTrack.h"
#include "game/menus/infamy/UiInfamyDailyPath.h"
#include "game/menus/infamy/UiInfamyUnlockScreen.h"
#include "game/menus/shell/MainMenuManager.h"

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiInfamyButton> UI_INFAMY_BUTTON("UiInfamyButton");

} // namespace

void UiInfamyButton::Describe(engine::TypeDescription& outType)
{
	outType.Field("UnlockPath", &UiInfamyButton::UnlockPath);
	outType.Field("UnlockClaim", &UiInfamyButton::UnlockClaim);
	outType.Field("Title", &UiInfamyButton::Title);
	outType.Field("InfamyUnlockScreen", &UiInfamyButton::InfamyUnlockScreen);
	outType.Field("QuestDone", &UiInfamyButton::QuestDone);
	outType.Field("IconPath", &UiInfamyButton::IconPath);
	outType.Field("NamePath", &UiInfamyButton::NamePath);
	outType.Field("IconClaim", &UiInfamyButton::IconClaim);
	outType.Field("DailyPath", &UiInfamyButton::DailyPath);
	outType.Field("DailyRewardsObject", &UiInfamyButton::DailyRewardsObject);
	outType.Operation("InfamyPressed", &UiInfamyButton::InfamyPressed);
}

void UiInfamyButton::HandleEnabled()
{
	Listen(PfPlayerData::OnAllReloaded, &UiInfamyButton::SetupInfamy);
	SetupInfamy();
}

void UiInfamyButton::SetupInfamy()
{
	UnlockPath->SetActive(false);
	UnlockClaim->SetActive(false);
	DailyRewardsObject->SetActive(false);
	if (PfPlayerData::NextLockedItem < 0)
	{
		Title->SetText(GetText(GlobalStrings::StrInfamyButtonTitlePath));
		DailyRewardsObject->SetActive(true);
		DailyPath->SetupPath();
		return;
	}
	const std::string item = InfamyTrack::NextItem();
	const std::string name = NewMenus::Utils::StrItemName(item);
	const int progress = InfamyTrack::Progress();
	if (progress >= InfamyTrack::POINTS_OF_ITEM)
	{
		UnlockClaim->SetActive(true);
		ShowItem(IconClaim, item);
		Title->SetText(GetText(GlobalStrings::StrInfamyButtonTitleClaim, name));
		return;
	}
	UnlockPath->SetActive(true);
	NamePath->SetText(name);
	ShowItem(IconPath, item);
	for (std::size_t i = 0; i < QuestDone.size(); ++i)
	{
		QuestDone[i]->SetActive(static_cast<int>(i) < progress);
	}
	Title->SetText(GetText(GlobalStrings::StrInfamyButtonTitlePath));
}

void UiInfamyButton::ShowItem(const engine::Ref<engine::RawImage>& outIcon, const std::string& inItemId)
{
	outIcon->SetColor(GlobalStrings::ColorTransparent);
	if (const CatalogItemPtr* item = PfGameData::TokensCatalogItems.Find(inItemId))
	{
		StartTask(NewMenus::Utils::LoadItemInternal(outIcon, (*item)->ItemImageUrl + "B", m_RequestHolder, false,
		                                            [outIcon] { outIcon->SetColor(GlobalStrings::WhiteFull); }));
	}
}

void UiInfamyButton::InfamyPressed()
{
	if (engine::UiManager::AreClicksDisabled())
	{
		return;
	}
	if (PfPlayerData::NextLockedItem < 0)
	{
		SetupInfamy();
		engine::UiManager::SendGameEvent("OpenInfamyDailyInfo");
	}
	else if (InfamyTrack::Progress() >= InfamyTrack::POINTS_OF_ITEM)
	{
		ClaimItem();
	}
	else
	{
		AdvisorManager::ShowAdvisor(GlobalStrings::AdvisorInfamy);
		engine::UiManager::SendGameEvent("OpenInfamyUnlockInfo");
	}
	MainMenuManager::PlayButtonSound();
}

void UiInfamyButton::ClaimItem()
{
	const std::string item = InfamyTrack::NextItem();
	PfPlayerData::GiveUnlockedItem(item);
	InfamyUnlockScreen->SetItem(item);
	PfPlayerData::ClaimInfamyUnlock();
	engine::UiManager::SendGameEvent("OpenInfamyUnlockPopup");
	SetupInfamy();
}
