#include "game/net/entities/player/NetPlayerBody.h"

#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/player/shooters/ReloaderBase.h"
#include "game/player/viewmodel/WeaponController.h"

#include <algorithm>

namespace
{
// Fraction of a reload during which this class prevents shots.
constexpr double BLOCKED_FRACTION = 0.5;
} // namespace

void WeaponHolder::Take(::WeaponController* inController)
{
	m_ReloaderSubscription.End();
	m_WeaponController = inController;
	m_Reloader = inController != nullptr ? inController->GetComponent<::ReloaderBase>() : nullptr;
	if (m_Reloader && m_OwnerEntity && m_OwnerEntity->IsControlled())
	{
		m_ReloaderSubscription.Add(m_Reloader->OnReloadingBegun, this, &WeaponHolder::OnReloadingBegun);
	}
}

bool WeaponHolder::IsReloading() const
{
	return m_Reloader && engine::Time::Now() < ReloadEnd(m_WeaponController->m_WeaponID);
}

double WeaponHolder::ReloadEnd(WeaponDefs::WeaponID inWeapon) const
{
	const auto end = m_ReloadEnds.find(inWeapon);
	return end != m_ReloadEnds.end() ? end->second : 0.0;
}

void WeaponHolder::ExtendReload(WeaponDefs::WeaponID inWeapon, double inEnd)
{
	m_ReloadEnds[inWeapon] = std::max(ReloadEnd(inWeapon), inEnd);
}

void WeaponHolder::OnReloadingBegun(bool inWantReload, int inAmount, float inDuration)
{
	m_ReloadEnds[m_WeaponController->m_WeaponID] = engine::Time::Now() + inDuration * BLOCKED_FRACTION;
	if (!m_OwnerEntity || !m_OwnerEntity->IsController())
	{
		return;
	}
	const auto request = Player_ReloadRequest::Create(m_OwnerEntity.Get(), engine::EventTargets::EntityOnlyOwner);
	request->SetAmmoAmount(inWantReload ? inAmount : -1);
	// Reliable, and in order with the shots: without this request the server's magazine would stay empty.
	request->SetReliability(engine::Reliability::ReliableOrdered);
	engine::Network::Send(request);
}

void NetPlayerRole::SetInvulnerability(bool inIsActive)
{
	m_Owner.OutlineInvulnerability(inIsActive);
}

engine::NetEntity& NetPlayerRole::Entity() const
{
	return m_Owner.Entity();
}

IB_PlayerState& NetPlayerRole::State() const
{
	return *m_Owner.State();
}

NetPlayerBody& NetPlayerRole::Body() const
{
	return m_Owner.Body();
}
