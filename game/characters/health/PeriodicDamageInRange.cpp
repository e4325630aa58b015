/*
 * Registers the component by name and describes its five settings under the same names as the
 * members; the defaults come from the header, and no other behaviour is defined here.
 */
#include "game/characters/health/PeriodicDamageInRange.h"

#include "engine/core/Fields.h"

namespace
{
const engine::Registration<PeriodicDamageInRange> PERIODIC_DAMAGE_IN_RANGE_REGISTRATION("PeriodicDamageInRange");
} // namespace

void PeriodicDamageInRange::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Radius", &PeriodicDamageInRange::m_Radius);
	outType.Field("m_Period", &PeriodicDamageInRange::m_Period);
	outType.Field("m_RelativeDamage", &PeriodicDamageInRange::m_RelativeDamage);
	outType.Field("m_DamageType", &PeriodicDamageInRange::m_DamageType);
	outType.Field("m_DamageSelfAndFriends", &PeriodicDamageInRange::m_DamageSelfAndFriends);
}
