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

// One currency's number, which runs up or down to its new value.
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

// What the player has to spend. A press leads to the shop that sells it.
class UiWealth final : public engine::Component
{
public:
	void OnCashPressed();
	void OnGoldPressed();

	// What still lies on the table is his, but not yet in the purse; the next value that is told shows it.
	static void SetPendingReward(std::int64_t inCash, std::int64_t inGold);

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleCash(std::int64_t inCash);
	void HandleGold(std::int64_t inGold);
	// What is told while it appears was so before: nothing is seen coming or going.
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
	static inline std::int64_t s_HeldCash = 0;
	static inline std::int64_t s_HeldGold = 0;
};
