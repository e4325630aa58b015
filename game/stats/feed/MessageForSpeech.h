#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/DestructionDefs.h"

#include <string>

class PlayerStatus;
struct HitInfo;
struct PersonalMessageHolder;

// Lets the player at this machine speak when he has killed an enemy, the more proudly the more of them he kills in a
// row.
class MessageForSpeech final : public engine::Component
{
public:
	void ResetKillStreak() { m_KillStreak = 0; }

	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	// As soon as everybody is there to be listened to.
	engine::Task Register();
	// He gets another body when the sides are swapped.
	engine::Task FollowPlayer();
	void ListenTo(PlayerStatus* inStatus);
	void PersonalMessageReceived(const PersonalMessageHolder& inMessage);
	void GameModePropertyChanged(const std::string& inName);
	void OnDamageReceived(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                      const HitInfo* inHit, bool inIsTransferred);
	void OnPlayerReset() { ResetKillStreak(); }

	engine::Ref<PlayerStatus> m_PlayerStatus;
	int m_KillStreak = 0;
	bool m_IsDead = false;
};
