#pragma once

#include "engine/core/Component.h"
#include "engine/core/Subscriptions.h"
#include "game/defs/characters/DestructionDefs.h"

#include <string>

class PlayerStatus;
struct HitInfo;
struct PersonalMessageHolder;

// Plays a voice line when the local player kills an enemy, and a prouder one during a kill streak.
class MessageForSpeech final : public engine::Component
{
public:
	void ResetKillStreak() { m_KillStreak = 0; }

	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	// Waits for the message manager and the game mode.
	engine::Task Register();
	// The player gets a new character when the sides are swapped.
	engine::Task FollowPlayer();
	void ListenTo(PlayerStatus* inStatus);
	void PersonalMessageReceived(const PersonalMessageHolder& inMessage);
	void GameModePropertyChanged(const std::string& inName);
	void OnDamageReceived(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                      const HitInfo* inHit, bool inIsTransferred);
	void OnPlayerReset() { ResetKillStreak(); }

	engine::Ref<PlayerStatus> m_PlayerStatus;
	engine::Subscriptions m_PlayerSubscriptions;
	int m_KillStreak = 0;
	bool m_IsDead = false;
};
