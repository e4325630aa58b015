#pragma once

#include "engine/core/Component.h"
#include "engine/tween/Tween.h"

#include <cstdint>
#include <string>

namespace engine
{
class Animator;
class Label;
} // namespace engine

// Displays the balance of one currency, and counts up or down to new values.
class UiWealthItem final : public engine::Component
{
public:
	void SetAmount(int inAmount);
	void PlayAnimation(int inStartValue, int inFinalValue, const std::string& inAnimTrigger);
	void Restart();

	void HandleDisabled() override { Restart(); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Animator> animator; // may be missing
	engine::Ref<engine::Label> amount;
	engine::Ref<engine::Label> text;
	engine::Tween m_Counting;
};

// Displays the player's cash and gold. A press opens the shop's tab for it.
class UiWealth final : public engine::Component
{
public:
	void OnCashPressed();
	void OnGoldPressed();

	// Leaves a reward that is still being presented out of the displayed balance, from the next update on.
	static void SetPendingReward(std::int64_t inCash, std::int64_t inGold);

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleCash(std::int64_t inCash);
	void HandleGold(std::int64_t inGold);
	// Values that arrive while the display appears are shown without counting.
	bool IsJustShown() const;
	static void Show(UiWealthItem& outItem, std::int64_t inValue, std::int64_t& ioCurrent, bool& ioIsFirst,
	                 const char* inName);

	engine::Ref<UiWealthItem> GoldItem;
	engine::Ref<UiWealthItem> CashItem;
	std::int64_t _currentCash = 0;
	std::int64_t _currentGold = 0;
	bool _goldFirstSetup = true;
	bool _cashFirstSetup = true;
	double m_ShownAt = 0.0;
	static inline std::int64_t s_PendingCash = 0;
	static inline std::int64_t s_PendingGold = 0;
};
