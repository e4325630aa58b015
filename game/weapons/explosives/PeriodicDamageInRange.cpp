#include "game/weapons/explosives/PeriodicDamageInRange.h"

#include "engine/core/Fields.h"
#include "game/characters/records/BasicBrain.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/weapons/explosives/ExplosiveObject.h"

namespace
{

const engine::Registration<PeriodicDamageInRange> PERIODIC_DAMAGE_IN_RANGE_REGISTRATION("PeriodicDamageInRange");

constexpr float FULL_HEALTH = 100.0f;

} // namespace

PeriodicDamageInRange::PeriodicDamageInRange() = default;
PeriodicDamageInRange::~PeriodicDamageInRange() = default;

void PeriodicDamageInRange::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Radius", &PeriodicDamageInRange::m_Radius);
	outType.Field("m_Period", &PeriodicDamageInRange::m_Period);
	outType.Field("m_RelativeDamage", &PeriodicDamageInRange::m_RelativeDamage);
	outType.Field("m_DamageType", &PeriodicDamageInRange::m_DamageType);
	outType.Field("m_DamageSelfAndFriends", &PeriodicDamageInRange::m_DamageSelfAndFriends);
}

void PeriodicDamageInRange::SetOwnerBrain(BasicBrain* inBrain)
{
	m_OwnerBrain = inBrain;
}

void PeriodicDamageInRange::HandleEnabled()
{
	StartTask(DealPeriodicDamage(++m_TaskID));
}

engine::Task PeriodicDamageInRange::DealPeriodicDamage(int inTaskID)
{
	while (true)
	{
		co_await engine::Seconds(m_Period);
		if (inTaskID != m_TaskID)
		{
			co_return;
		}
		if (m_OwnerBrain)
		{
			const ExplosionProperties explosion{m_Radius, m_RelativeDamage * FULL_HEALTH, m_DamageType, 0.0f};
			ExplosiveObject::DamageSurroundings(m_OwnerBrain.Get(), Holder(), explosion, m_DamageSelfAndFriends,
			                                    m_DamageSelfAndFriends, WeaponDefs::WeaponID::Error);
		}
	}
}
