#include "game/hud/markers/IndicatorManagerHUD.h"

#include "engine/core/Fields.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/hud/markers/DamageIndicatorHUD.h"
#include "game/hud/markers/GrenadeIndicatorHUD.h"
#include "game/hud/markers/PlayerIndicatorHUD.h"

#include <algorithm>

using engine::SceneObject;
using engine::Vector3;

namespace
{

const engine::Registration<IndicatorManagerHUD> INDICATOR_MANAGER_HUD_REGISTRATION("IndicatorManagerHUD");

constexpr int DAMAGE_INDICATOR_COUNT = 12;
constexpr int PLAYER_INDICATOR_COUNT = 8;
constexpr int GRENADE_INDICATOR_COUNT = 4;
constexpr Vector3 ABOVE_GRENADE{0.0f, 0.5f, 0.0f};

} // namespace

void IndicatorManagerHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TrackedObjectParent", &IndicatorManagerHUD::m_TrackedObjectParent);
	outType.Field("m_PlayerIndicatorParent", &IndicatorManagerHUD::m_PlayerIndicatorParent);
	outType.Field("m_GrenadeIndicator", &IndicatorManagerHUD::m_GrenadeIndicator);
	outType.Field("m_PlayerIndicator", &IndicatorManagerHUD::m_PlayerIndicator);
	outType.Field("m_DamageIndicator", &IndicatorManagerHUD::m_DamageIndicator);
}

// --- Object pools ---

void IndicatorManagerHUD::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	m_DamageIndicatorPool = CreatePool(m_DamageIndicator, m_TrackedObjectParent.Get(), DAMAGE_INDICATOR_COUNT);
	m_PlayerIndicatorPool = CreatePool(m_PlayerIndicator, m_PlayerIndicatorParent.Get(), PLAYER_INDICATOR_COUNT);
	m_GrenadeIndicatorPool = CreatePool(m_GrenadeIndicator, m_TrackedObjectParent.Get(), GRENADE_INDICATOR_COUNT);
}

void IndicatorManagerHUD::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	for (const Pool& pool : {m_DamageIndicatorPool, m_PlayerIndicatorPool, m_GrenadeIndicatorPool})
	{
		if (pool != nullptr)
		{
			pool->DestroyPool();
		}
	}
}

IndicatorManagerHUD::Pool IndicatorManagerHUD::CreatePool(const engine::Template& inTemplate, SceneObject* inContainer,
                                                          int inSize)
{
	if (!inTemplate)
	{
		return nullptr;
	}
	const Pool pool = SceneObjectPool<IndicatorHUDBase>::CreatePool(inSize, {inTemplate}, inContainer);
	std::vector<IndicatorHUDBase*> woken;
	for (int i = 0; i < inSize; ++i)
	{
		if (IndicatorHUDBase* indicator = pool->Acquire())
		{
			indicator->Activate();
			woken.push_back(indicator);
		}
	}
	for (IndicatorHUDBase* indicator : woken)
	{
		indicator->Deactivate(true);
	}
	return pool;
}

template <class Indicator>
Indicator* IndicatorManagerHUD::Acquire(const Pool& inPool)
{
	auto* indicator = inPool != nullptr ? dynamic_cast<Indicator*>(inPool->Acquire()) : nullptr;
	if (indicator != nullptr)
	{
		indicator->Holder().SetLocalScale(Vector3::One());
		indicator->Activate();
	}
	return indicator;
}

// --- Markers ---

void IndicatorManagerHUD::CreatePlayerIndicator(SceneObject& inTarget, const std::string& inName,
                                                MultiplayerDefs::Side inSide, ObjectStatus& inStatus, float inOffset)
{
	if (auto* indicator = Acquire<PlayerIndicatorHUD>(m_PlayerIndicatorPool))
	{
		indicator->SetTarget(inTarget, inName, inSide, inStatus, {0.0f, inOffset, 0.0f});
		m_IndicatorHolders.push_back({&inTarget, indicator});
	}
}

void IndicatorManagerHUD::CreateDamageIndicator(SceneObject& inTarget, const Vector3& inHitPoint, float inDamage,
                                                const Vector3& inNormal, float inOffset)
{
	if (auto* indicator = Acquire<DamageIndicatorHUD>(m_DamageIndicatorPool))
	{
		indicator->SetTarget(inTarget, inHitPoint, inDamage, inNormal, {0.0f, inOffset, 0.0f});
	}
}

void IndicatorManagerHUD::CreateGrenadeIndicator(SceneObject& inTarget, float inExplosionRadius,
                                                 WeaponDefs::WeaponID inWeapon)
{
	if (auto* indicator = Acquire<GrenadeIndicatorHUD>(m_GrenadeIndicatorPool))
	{
		indicator->SetTarget(inTarget, inExplosionRadius, inWeapon);
		indicator->SetOffset(ABOVE_GRENADE);
		m_IndicatorHolders.push_back({&inTarget, indicator});
	}
}

void IndicatorManagerHUD::DestroyIndicator(const SceneObject& inTarget)
{
	const auto found = std::find_if(m_IndicatorHolders.begin(), m_IndicatorHolders.end(),
	                                [&](const IndicatorHolder& inHolder) { return inHolder.m_Transform == &inTarget; });
	if (found == m_IndicatorHolders.end())
	{
		return;
	}
	const engine::Ref<IndicatorHUDBase> indicator = found->m_IndicatorHud;
	m_IndicatorHolders.erase(found);
	if (indicator)
	{
		indicator->CleanUp();
		indicator->Deactivate(true);
	}
}
