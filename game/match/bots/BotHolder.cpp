#include "game/match/bots/BotHolder.h"

#include "engine/core/SceneObject.h"
#include "game/characters/health/HumanStatus.h"
#include "game/defs/characters/Portraits.h"
#include "game/match/modes/GameModeClients.h"
#include "game/stats/feed/DeathHandling.h"

int BotHolder::Portrait() const
{
	return PlayerDefs::GetPortrait(m_ClassBuild.PlayerCharacter, m_ClassBuild.MaskID);
}

void BotHolder::WatchStatus(HumanStatus& inStatus)
{
	m_SoldierStatus = inStatus;
	inStatus.OnDamageReceived.Add(this, &BotHolder::HandleDamage);
	inStatus.OnDestruction.Add(this, &BotHolder::HandleDestruction);
}

void BotHolder::UnwatchStatus()
{
	if (m_SoldierStatus)
	{
		m_SoldierStatus->OnDamageReceived.Remove(this, &BotHolder::HandleDamage);
		m_SoldierStatus->OnDestruction.Remove(this, &BotHolder::HandleDestruction);
	}
}

void BotHolder::HandleDamage(float inDamage, float, float inHealth, DestructionDefs::DamageType, const HitInfo* inHit,
                             bool)
{
	if (inDamage > 0.0f && m_SoldierStatus && !m_SoldierStatus->IsDeath())
	{
		GameModeClients::AddAttacker(inHit, m_AttackersBrains);
		DeathHandling::CountDamage(m_SoldierStatus->Holder(), inHit, inDamage, inHealth);
	}
}

void BotHolder::HandleDestruction(float, DestructionDefs::DamageType, const HitInfo* inHit)
{
	OnDied(*this, inHit);
}
