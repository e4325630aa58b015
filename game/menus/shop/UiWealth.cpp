#include "game/menus/shop/UiWealth.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/core/messages/DataConnector.h"
#include "game/core/text/NumberText.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shop/ShopManager.h"

#include <algorithm>

namespace
{

const engine::Registration<UiWealth> UI_WEALTH("UiWealth");
const engine::Registration<UiWealthItem> UI_WEALTH_ITEM("UiWealthItem");

constexpr double SECONDS_OF_COUNTING = 0.4;
constexpr double SECONDS_BEFORE_COUNTING = 0.05;
constexpr double SECONDS_TO_APPEAR = 0.5;

} // namespace

// --- One currency ---

void UiWealthItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("animator", &UiWealthItem::animator);
	outType.Field("amount", &UiWealthItem::amount);
	outType.Field("text", &UiWealthItem::text);
}

void UiWealthItem::SetAmount(int inAmount)
{
	amount->SetText(FormatNumber(inAmount, 0));
}

void UiWealthItem::PlayAnimation(int inStartValue, int inFinalValue, const std::string& inAnimTrigger)
{
	if (animator)
	{
		animator->SetTrigger(inAnimTrigger);
	}
	m_Counting.Stop();
	m_Counting = engine::Tween::Whole(inStartValue, inFinalValue, SECONDS_OF_COUNTING,
	                                  [this](int inValue) { SetAmount(inValue); });
	m_Counting.SetDelay(SECONDS_BEFORE_COUNTING).SetTarget(*this).OnCompleted([this, inFinalValue] {
		SetAmount(inFinalValue);
	});
}

void UiWealthItem::Restart()
{
	amount->SetColor(GlobalStrings::WhiteFull);
	text->SetColor(GlobalStrings::WhiteFull);
}

// --- Both currencies ---

void UiWealth::Describe(engine::TypeDescription& outType)
{
	outType.Field("GoldItem", &UiWealth::GoldItem);
	outType.Field("CashItem", &UiWealth::CashItem);
	outType.Operation("OnCashPressed", &UiWealth::OnCashPressed);
	outType.Operation("OnGoldPressed", &UiWealth::OnGoldPressed);
}

void UiWealth::HandleEnabled()
{
	_goldFirstSetup = true;
	_cashFirstSetup = true;
	m_ShownAt = engine::Time::UnscaledNow();
	DataConnector::AddListener<std::int64_t>(Messages::Cash, {this, &UiWealth::HandleCash});
	DataConnector::AddListener<std::int64_t>(Messages::Gold, {this, &UiWealth::HandleGold});
}

void UiWealth::HandleDisabled()
{
	DataConnector::RemoveListener<std::int64_t>(Messages::Cash, {this, &UiWealth::HandleCash});
	DataConnector::RemoveListener<std::int64_t>(Messages::Gold, {this, &UiWealth::HandleGold});
}

bool UiWealth::IsJustShown() const
{
	return engine::Time::UnscaledNow() - m_ShownAt < SECONDS_TO_APPEAR;
}

void UiWealth::SetPendingReward(std::int64_t inCash, std::int64_t inGold)
{
	s_PendingCash = inCash;
	s_PendingGold = inGold;
}

void UiWealth::HandleCash(std::int64_t inCash)
{
	_cashFirstSetup = _cashFirstSetup || IsJustShown();
	Show(*CashItem, std::max<std::int64_t>(inCash - s_PendingCash, 0), _currentCash, _cashFirstSetup, "Cash");
}

void UiWealth::HandleGold(std::int64_t inGold)
{
	_goldFirstSetup = _goldFirstSetup || IsJustShown();
	Show(*GoldItem, std::max<std::int64_t>(inGold - s_PendingGold, 0), _currentGold, _goldFirstSetup, "Gold");
}

void UiWealth::Show(UiWealthItem& outItem, std::int64_t inValue, std::int64_t& ioCurrent, bool& ioIsFirst,
                    const char* inName)
{
	if (std::exchange(ioIsFirst, false))
	{
		outItem.SetAmount(static_cast<int>(inValue));
	}
	else if (inValue != ioCurrent)
	{
		outItem.PlayAnimation(static_cast<int>(ioCurrent), static_cast<int>(inValue),
		                      (inValue > ioCurrent ? "receive" : "spend") + std::string(inName));
	}
	ioCurrent = inValue;
}

void UiWealth::OnCashPressed()
{
	if (!engine::UiManager::AreClicksDisabled())
	{
		MainMenuManager::PlayButtonSound();
		ShopManager::OpenShop_Cash();
	}
}

void UiWealth::OnGoldPressed()
{
	if (!engine::UiManager::AreClicksDisabled())
	{
		MainMenuManager::PlayButtonSound();
		ShopManager::OpenShop_Gold();
	}
}
