#include "game/weapons/bullets/ThrowingKnifeManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"

#include <algorithm>

namespace
{

const engine::Registration<ThrowingKnifeManager> KNIFE_MANAGER_REGISTRATION("ThrowingKnifeManager");

constexpr double PAUSE_BETWEEN_THROWS = 0.2;

} // namespace

bool ThrowingKnifeManager::CanThrow(const engine::NetEntity& inThrower)
{
	const double now = engine::Time::Now();
	std::erase_if(m_KnifeHolders, [&](const KnifeHolder& inEach) { return inEach.m_NextThrow < now; });
	const bool isTired = std::any_of(m_KnifeHolders.begin(), m_KnifeHolders.end(),
	                                 [&](const KnifeHolder& inEach) { return inEach.m_Thrower.Get() == &inThrower; });
	if (!isTired)
	{
		m_KnifeHolders.push_back({inThrower, now + PAUSE_BETWEEN_THROWS});
	}
	return !isTired;
}
