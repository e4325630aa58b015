#pragma once

#include "engine/core/Subscriptions.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/hud/status/HUDBase.h"
#include "game/stats/feed/MessageHolders.h"

namespace engine
{
class Label;
}

// Death screen: who has killed the player and with what, and the respawn timer.
class RespawnerHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override;

private:
	engine::Task Register();
	void PersonalMessageReceived(const PersonalMessageHolder& inMessage);
	engine::Task ShowDeath(PersonalMessageHolder inMessage);
	engine::Task LoadWeapon(WeaponDefs::WeaponID inWeapon);
	engine::Task CountDown(float inDelay, double inMessageTime);
	// The player has respawned, whatever the countdown says.
	void OnReset() { StartTask(HideAndClean(++m_TaskID)); }
	engine::Task HideAndClean(int inTaskID);

	engine::Ref<engine::Label> m_KillerNameText;
	engine::Ref<engine::Label> m_ActionText;
	engine::Ref<engine::Label> m_WeaponNameText;
	engine::Ref<engine::Label> m_WeaponLvlText;
	engine::Ref<engine::Label> m_RespawnTimeText;
	engine::Ref<engine::RawImage> m_KillerSprite;
	engine::Ref<engine::RawImage> m_Weapon;

	bool m_IsRespawnRunning = false; // further deaths are not shown
	engine::Subscriptions m_PlayerSubscription;
	int m_TaskID = 0; // latest countdown; older ones end
	SpriteLoader::RequestHolder m_RequestHolderItem;
	SpriteLoader::RequestHolder m_RequestHolder;
};
