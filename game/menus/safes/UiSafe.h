#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/player/PlayerRecords.h"

#include <cstdint>
#include <string>

namespace engine
{
class Image;
class Label;
} // namespace engine

// One of the player's four safe slots in the menu. Matches fill them. One safe at a time is drilled, and can then be
// opened.
class UiSafe final : public engine::Component
{
public:
	enum class SafeState : int
	{
		Empty = 0,
		OnCountDown = 1, // it is being drilled
		Ready = 2,
		Locked = 3, // another one is being drilled
		TapToDrill = 4,
		ReadyDirty = 5, // time is over; the backend hasn't confirmed yet
		PurchaseSafe = 6
	};

	static SafeState CalculateState(int inSlotId);
	// Makes a slot broadcast `Messages::SafesRecalculate` in the next frame, which updates all slots.
	static void SetDirty() { _isDirty = true; }
	// Shows the remaining time of the running drill, and sets outCost to the gold for opening the safe now. Returns
	// whether the time is over.
	static bool SetDrillTime(engine::Label& outText, int inSafeId, int& outCost);
	static std::string TimeText(std::int64_t inMilliseconds);

	void SetSafe();
	void Clicked();

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	void SetEmpty();
	void SetDrilled();
	void SetTapToDrill();
	void SetLocked();
	void SetCountdown();
	void SetActives();
	void SetSafeImage();
	void SetDrillTime();

	engine::Ref<engine::SceneObject> CowntDown;
	engine::Ref<engine::SceneObject> Ready;
	engine::Ref<engine::SceneObject> LockedBg;
	engine::Ref<engine::SceneObject> Locked;
	engine::Ref<engine::SceneObject> Empty;
	engine::Ref<engine::SceneObject> TapToDrill;
	engine::Ref<engine::SceneObject> TapToDrillBg;
	int SlotId = 0;
	engine::Ref<engine::Image> SafeImage;
	engine::Ref<engine::Label> TapToDrillRank;
	engine::Ref<engine::Label> TapToDrillTime;
	engine::Ref<engine::Label> CountGoldAmount;
	engine::Ref<engine::Label> CountTimer;
	engine::Ref<engine::Label> LockDrillTime;
	engine::Ref<engine::Label> LockRank;

	SafeSlot _slot;
	SafeState _state = SafeState::Empty;
	SpriteLoader::RequestHolder m_RequestHolder;

	static inline bool _isDirty = false;
};
