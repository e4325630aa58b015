#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/menus/safes/UiSafe.h"

// Screen of one safe, with its contents and the one possible action: start its drill, open it now for gold, open it
// when it is drilled, or buy it. On the same object as MainMenuManager.
class OpenSafeSlotManager final : public engine::Component
{
public:
	// A drilled safe is opened immediately, without the screen.
	void OpenSlotSafe(int inSlotId);
	// Opens the screen for a safe from the shop.
	void OpenPurchaseSafe(int inSafeId, int inRankId, int inGoldPurchase);
	void OpenScreen(int inSafeId, int inRankId, int inGoldPurchaseSafe);
	void ActionButtonClicked();
	// Returns to the main menu, or to the shop unless a safe is being bought.
	void ForceClose();
	static void NoGold();

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowHeading(int inGoldPurchaseSafe);
	void ShowContents(int inRankId);
	void ShowActions();
	// Also shows the remaining drill time.
	void ShowPrice();
	// Gold for opening the slot's safe now; 0 if it is drilled.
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
	float _openDelay = 0.5f; // seconds from the request to the opening scene
	bool _actionButtonReady = true;
	SpriteLoader::RequestHolder m_RequestHolder;
};
