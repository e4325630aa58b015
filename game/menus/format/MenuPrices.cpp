#include "game/menus/format/MenuPrices.h"

#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/text/NumberText.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/shop/ShopManager.h"

#include <stdexcept>

namespace NewMenus::Utils
{

namespace
{

std::string AmountInColor(std::int64_t inAmount, const char* inCurrency, const std::string& inIcon)
{
	const std::int64_t* balance = PfPlayerData::VirtualCurrency.Find(inCurrency);
	if (balance == nullptr)
	{
		throw std::out_of_range(std::string("There is no currency '") + inCurrency + "'");
	}
	return GetText(*balance < inAmount ? GlobalStrings::StrGoldNoOk : GlobalStrings::StrGoldOk,
	               FormatNumber(static_cast<double>(inAmount), 0)) +
	       inIcon;
}

void ShowCantAfford(const char* inTitle, const char* inMessage, void (*inAction)())
{
	engine::NoticeRequest notice;
	notice.Template = "No Gold Notification";
	notice.Title = GetText(inTitle);
	notice.Message = GetText(inMessage);
	notice.Buttons = {{.Name = "Close - Button", .Label = GetText(GlobalStrings::NoGoldButton), .Action = inAction},
	                  {.Name = "Cancel - Button"}};
	engine::UiManager::ShowNotice(notice);
}

} // namespace

std::string GetStrGoldIcon()
{
	return GlobalStrings::IconGold;
}

std::string GetStrCashIcon()
{
	return GlobalStrings::IconCash;
}

std::string StrGetGoldInColor(std::int64_t inAmount, bool inAppendIcon)
{
	return AmountInColor(inAmount, GlobalStrings::GoldCode, inAppendIcon ? GetStrGoldIcon() : "");
}

std::string StrGetCashInColor(std::int64_t inAmount, bool inAppendIcon)
{
	return AmountInColor(inAmount, GlobalStrings::CashCode, inAppendIcon ? GetStrCashIcon() : "");
}

void NoGoldPopup()
{
	ShowCantAfford(GlobalStrings::NoGoldTitle, GlobalStrings::NoGoldMessage, NoGold);
}

void NoCashPopup()
{
	ShowCantAfford(GlobalStrings::NoCashTitle, GlobalStrings::NoCashMessage2, NoCash);
}

void NoGold()
{
	ShopManager::OpenShop_Gold();
}

void NoCash()
{
	ShopManager::OpenShop_Cash();
}

} // namespace NewMenus::Utils
