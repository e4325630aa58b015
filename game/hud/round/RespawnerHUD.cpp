#include "game/hud/round/RespawnerHUD.h"

#include "engine/core/ClockOverrides.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/text/NumberText.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/stats/feed/MessageManager.h"

#include <algorithm>

using SpriteLoader::ItemType;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<RespawnerHUD> RESPAWNER_REGISTRATION("RespawnerHUD");

constexpr int WEAPON_PRIORITY = 1500;
constexpr float SECONDS_BETWEEN_CHECKS = 0.1f;
constexpr float SECONDS_TO_FADE = 1.0f;

// The icons are stored by the slot of a build.
ItemType IconOf(WeaponID inWeapon)
{
	switch (WeaponDefs::GetWeaponSlot(inWeapon))
	{
	case WeaponDefs::WeaponSlot::Big:
		return ItemType::PrimaryWeapon;
	case WeaponDefs::WeaponSlot::Explosive:
		return ItemType::Throwable;
	default:
		return WeaponDefs::GetWeaponClass(inWeapon) == WeaponDefs::WeaponClass::Ability ? ItemType::Ability
		                                                                                : ItemType::SecondaryWeapon;
	}
}

std::string Tenths(float inSeconds)
{
	return FormatNumber(static_cast<double>(inSeconds > 0.0f ? inSeconds : 0.0f), 1);
}

} // namespace

void RespawnerHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_KillerNameText", &RespawnerHUD::m_KillerNameText);
	outType.Field("m_ActionText", &RespawnerHUD::m_ActionText);
	outType.Field("m_WeaponNameText", &RespawnerHUD::m_WeaponNameText);
	outType.Field("m_WeaponLvlText", &RespawnerHUD::m_WeaponLvlText);
	outType.Field("m_RespawnTimeText", &RespawnerHUD::m_RespawnTimeText);
	outType.Field("m_KillerSprite", &RespawnerHUD::m_KillerSprite);
	outType.Field("m_Weapon", &RespawnerHUD::m_Weapon);
}

// --- Events ---

void RespawnerHUD::HandleEnabled()
{
	HUDBase::HandleEnabled();
	StartTask(Register());
}

engine::Task RespawnerHUD::Register()
{
	if (!engine::Network::IsRunning())
	{
		co_return;
	}
	while (!MessageManager::ListenForMessage(this, &RespawnerHUD::PersonalMessageReceived))
	{
		co_await engine::NextFrame();
	}
}

void RespawnerHUD::HandleDisabled()
{
	HUDBase::HandleDisabled();
	m_KillerNameText->SetText("");
	m_RequestHolderItem.CleanUpAndAssign(nullptr);
	m_RequestHolder.CleanUpAndAssign(nullptr);
	m_PlayerSubscription.End();
	// Disabling also ends the tasks that would reset this. Otherwise the next death would not be shown.
	m_IsRespawnRunning = false;
	++m_TaskID;
}

void RespawnerHUD::InitCurrentClientPlayerGameData()
{
	m_PlayerSubscription.End();
	m_PlayerSubscription.Add(PlayerGameData::CurrentClient()->PlayerState()->OnReset, this, &RespawnerHUD::OnReset);
}

// --- Death message ---

void RespawnerHUD::PersonalMessageReceived(const PersonalMessageHolder& inMessage)
{
	// The player's own kills arrive in the same type of message.
	const bool isOwnKill = inMessage.IsNameVictim && inMessage.Name != MessageManager::YOURSELF;
	if (isOwnKill)
	{
		return;
	}
	if (!m_IsRespawnRunning)
	{
		StartTask(ShowDeath(inMessage));
	}
}

engine::Task RespawnerHUD::ShowDeath(PersonalMessageHolder inMessage)
{
	m_IsRespawnRunning = true;
	const bool isSuicide = inMessage.IsNameVictim;
	const bool hasWeapon = inMessage.WeaponId != WeaponID::Error; // none if the player fell into water
	m_KillerNameText->SetText(isSuicide ? HUDTexts::Get("HUD_YOU") : HUDTexts::Name(inMessage.Name, inMessage.Side));
	m_ActionText->SetText(HUDTexts::Get(!hasWeapon  ? "HUD_DIED"
	                                    : isSuicide ? "HUD_KILLED_YOURSELF_WITH"
	                                                : "HUD_KILLED_YOU_WITH"));
	m_WeaponNameText->SetText(hasWeapon ? WeaponDefs::GetName(inMessage.WeaponId) : "");
	m_Weapon->Holder().SetActive(hasWeapon);
	m_WeaponLvlText->SetText(
	    inMessage.WeaponLevel != 0 ? HUDTexts::Get("HUD_LEVEL_SHORT") + std::to_string(inMessage.WeaponLevel) : "");
	const double messageTime = engine::Time::Now();
	if (hasWeapon)
	{
		co_await LoadWeapon(inMessage.WeaponId);
	}
	StartTask(SpriteLoader::LoadNextPlayerIcon(m_KillerSprite, m_RequestHolder, inMessage.SpriteIndex));
	StartTask(CountDown(inMessage.SecondsOfRespawn, messageTime));
}

engine::Task RespawnerHUD::LoadWeapon(WeaponID inWeapon)
{
	return SpriteLoader::LoadItem(m_Weapon, IconOf(inWeapon), AbilityDefs::GetIconName(inWeapon), m_RequestHolderItem,
	                              WEAPON_PRIORITY);
}

engine::Task RespawnerHUD::CountDown(float inDelay, double inMessageTime)
{
	while (PlayerData::CurrentClient() == nullptr)
	{
		co_await engine::NextFrame();
	}
	const int taskID = ++m_TaskID;
	const double end = inMessageTime + static_cast<double>(inDelay);
	// At a low frame rate, game time falls behind real time, but the server doesn't.
	const double realStart = engine::Time::Real() - (engine::Time::Now() - inMessageTime);
	const auto left = [=] {
		const double real = (engine::Time::Real() - realStart) * engine::ClockOverrides::PlaybackSpeed();
		return static_cast<float>(end - std::max(engine::Time::Now(), inMessageTime + real));
	};
	m_RespawnTimeText->SetText(Tenths(left()));
	// Not if the round has ended meanwhile.
	if (engine::UiManager::IsVisible(ElementNamesHUD::HUD))
	{
		engine::UiManager::Show(ElementNamesHUD::Respawn);
	}
	while (left() > 0.0f && taskID == m_TaskID)
	{
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
		m_RespawnTimeText->SetText(Tenths(left()));
	}
	if (taskID == m_TaskID)
	{
		StartTask(HideAndClean(taskID));
	}
}

engine::Task RespawnerHUD::HideAndClean(int inTaskID)
{
	ElementNamesHUD::Hide(ElementNamesHUD::Respawn, m_RespawnTimeText.Get());
	m_RespawnTimeText->SetText("");
	m_IsRespawnRunning = false;
	co_await engine::Seconds(SECONDS_TO_FADE);
	if (inTaskID == m_TaskID)
	{
		m_RequestHolder.CleanUpAndAssign(nullptr);
		m_RequestHolderItem.CleanUpAndAssign(nullptr);
	}
}
