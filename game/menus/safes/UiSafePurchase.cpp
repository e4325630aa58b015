#include "game/menus/safes/UiSafePurchase.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/Prices.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/messages/Messenger.h"
#include "game/menus/format/MenuPrices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/shell/MainMenuManager.h"

namespace
{

const engine::Registration<UiSafePurchase> UI_SAFE_PURCHASE("UiSafePurchase");

std::string TimesText(int inCount)
{
	return "x" + std::to_string(inCount);
}

} // namespace

void UiSafePurchase::Describe(engine::TypeDescription& outType)
{
	outType.Field("SafeImage", &UiSafePurchase::SafeImage);
	outType.Field("SafeName", &UiSafePurchase::SafeName);
	outType.Field("GoldPrice", &UiSafePurchase::GoldPrice);
	outType.Field("RankName", &UiSafePurchase::RankName);
	outType.Field("NormaldCardsNum", &UiSafePurchase::NormaldCardsNum);
	outType.Field("RareCardsNum", &UiSafePurchase::RareCardsNum);
	outType.Field("EpicCardsNum", &UiSafePurchase::EpicCardsNum);
	outType.Field("LegendCardsNum", &UiSafePurchase::LegendCardsNum);
	outType.Field("Rare", &UiSafePurchase::Rare);
	outType.Field("Epic", &UiSafePurchase::Epic);
	outType.Field("Legend", &UiSafePurchase::Legend);
	outType.Operation("SafePurchasePressed", &UiSafePurchase::SafePurchasePressed);
}

void UiSafePurchase::HandleEnabled()
{
	Listen(PfPlayerData::OnMoneyChanged, &UiSafePurchase::ShowPrice);
	ShowPrice();
}

void UiSafePurchase::SetSafe(const CatalogItem& inCatalog)
{
	const auto price = JsonRecord::Parse<ShopSafePrice>(inCatalog.CustomData);
	_safeId = price.SafeID;
	const SafeData& safe = PfGameData::SafesData.at(static_cast<std::size_t>(_safeId));
	// The card may still be inactive, so another component runs the task.
	AssetBundlesManager::Instance().StartTask(SpriteLoader::LoadSafeSprite(SafeImage, m_RequestHolder, _safeId));
	SafeName->SetText(NewMenus::Utils::StrGetSafeName(_safeId));
	_rankId = PfPlayerData::RankPoints.CurrentRankId;
	_gold = Prices::ShopSafe(price.Start, price.Extra, _rankId);
	ShowPrice();
	RankName->SetText(NewMenus::Utils::StrGetRankName(_rankId));

	// Rounds down. The safe may hold one more.
	const int cards = safe.RankStart + safe.RankExtra * _rankId / 100;
	const int rare = safe.Kr > 0 ? cards / safe.Kr : 0;
	const int epic = safe.Ke > 0 ? cards / safe.Ke : 0;
	NormaldCardsNum->SetText(TimesText(cards));
	RareCardsNum->SetText(TimesText(rare));
	EpicCardsNum->SetText(TimesText(epic));
	Rare->SetActive(rare > 0);
	Epic->SetActive(epic > 0);
	Legend->SetActive(false);
}

void UiSafePurchase::ShowPrice()
{
	if (_gold > 0)
	{
		GoldPrice->SetText(NewMenus::Utils::StrGetGoldInColor(_gold, true));
	}
}

void UiSafePurchase::SafePurchasePressed()
{
	if (!engine::UiManager::AreClicksDisabled())
	{
		MainMenuManager::PlayButtonSound();
		Messenger<int, int, int>::Broadcast(Messages::OpenPurchaseSafeScreen, _safeId, _rankId, _gold);
	}
}
