#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/menus/safes/UiSafe.h"

// The screen of one safe: what it holds, and the one thing that can be done with it: start its drill, open it at once
// for gold, open it when it is drilled, or buy it. Beside the MainMenuManager.
class OpenSafeSlotManager final : public engine::Component
{
public:
	// A drilled one is opened at once, without the screen.
	void OpenSlotSafe(int inSlotId);
	// One of the shop's.
	void OpenPurchaseSafe(int inSafeId, int inRankId, int inGoldPurchase);
	void OpenScreen(int inSafeId, int inRankId, int inGoldPurchaseSafe);
	void ActionButtonClicked();
	// Back to where it was opened; while a safe of the shop is being bought it stays.
	void ForceClose();
	static void NoGold();

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowHeading(int inGoldPurchaseSafe);
	void ShowContents(int inRankId);
	void ShowActions();
	// And how long the drill still takes.
	void ShowPrice();
	// Of opening a safe of the slots now.
	int OpenNowCost() const;
	bool CanPay(int inGold);
	engine::Task PurchaseSafeSlot();
	engine::Task PurchaseSafe();
	engine::Task ShowReward();

	engine::Ref<engine::Label> TopTitle;
	engine::Ref<engine::Label> TopSubtitle;
	engine::Ref<engine::Image> SafeImage;
	engine::Ref<engine::Label> SafeName;
	engine::Ref<engine::Label> CardsNum;
	engine::Ref<engine::Label> CashNum;
	engine::Ref<engine::Label> Ranking;
	engine::Ref<engine::SceneObject> ContainsObject;
	engine::Ref<engine::Label> RareText;
	engine::Ref<engine::Label> EpicText;
	engine::Ref<engine::SceneObject> AnotherDrilling;
	engine::Ref<engine::Label> OpenNowGold;
	engine::Ref<engine::SceneObject> Unlocking;
	engine::Ref<engine::Label> UnlockingTime;
	engine::Ref<engine::SceneObject> ButtonOpenNow;
	engine::Ref<engine::SceneObject> ButtonStartDrill;
	engine::Ref<engine::SceneObject> DrillSuccess;
	engine::Ref<engine::Label> StarDrillTime;
	engine::Ref<engine::SceneObject> TapToStart;
	engine::Ref<engine::SceneObject> PurchasedSafe;
	engine::Ref<engine::SceneObject> ButtonPurchase;
	engine::Ref<engine::Label> PurchaseGold;

	SafeSlot _slot;
	int _slotId = 0;
	int _cost = 0;         // gold that opens it now
	int _costPurchase = 0; // the shop's price
	int _safeId = 0;
	UiSafe::SafeState _state = UiSafe::SafeState::Empty;
	float _openDelay = 0.5f; // seconds from the request to the scene in which it opens
	bool _actionButtonReady = true;
	SpriteLoader::RequestHolder m_RequestHolder;
};
