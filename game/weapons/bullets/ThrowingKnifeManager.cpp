#include "game/weapons/bullets/ThrowingKnifeManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "game/server/roster/ClientManager.h"

#include <algorithm>

namespace
{

const engine::Registration<ThrowingKnifeManager> KNIFE_MANAGER_REGISTRATION("ThrowingKnifeManager");

constexpr double PAUSE_BETWEEN_THROWS = 0.2;

} // namespace

void ThrowingKnifeManager::HandleStarted()
{
	if (ClientManager* roster = ClientManager::Instance())
	{
		for (ClientHolder* client : roster->GetAllClients())
		{
			OnClientJoined(*client);
		}
		roster->OnClientJoined.Add(this, &ThrowingKnifeManager::OnClientJoined);
		roster->OnClientLeaved.Add(this, &ThrowingKnifeManager::OnClientLeaved);
	}
}

void ThrowingKnifeManager::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->OnClientJoined.Remove(this, &ThrowingKnifeManager::OnClientJoined);
		roster->OnClientLeaved.Remove(this, &ThrowingKnifeManager::OnClientLeaved);
	}
}

void ThrowingKnifeManager::OnClientJoined(ClientHolder& inClient)
{
	m_KnifeHolders.push_back({inClient, 0.0});
}

void ThrowingKnifeManager::OnClientLeaved(ClientHolder& inClient)
{
	std::erase_if(m_KnifeHolders, [&](const KnifeHolder& inEach) {
		return !inEach.m_ClientHolder || inEach.m_ClientHolder.Get() == &inClient;
	});
}

bool ThrowingKnifeManager::CanThrow(const engine::NetEntity* inThrower)
{
	const auto holder = std::find_if(m_KnifeHolders.begin(), m_KnifeHolders.end(), [&](const KnifeHolder& inEach) {
		return inThrower != nullptr && inEach.m_ClientHolder && inEach.m_ClientHolder->m_Player.Get() == inThrower;
	});
	if (holder == m_KnifeHolders.end() || holder->m_Timestamp >= engine::Time::Now())
	{
		return false;
	}
	holder->m_Timestamp = engine::Time::Now() + PAUSE_BETWEEN_THROWS;
	return true;
}
