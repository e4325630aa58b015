/*
 * Moves the projectile forward on each update once movement is activated, and switches the
 * electric arcs around it. The arcs start hidden, are shown by the delayed effect task, and are
 * hidden again by an explosion or by disabling.
 */
#include "unused/abilities/deployables/StormProjectile.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "unused/fx/weapons/ElectricArc.h"

namespace
{
const engine::Registration<StormProjectile> STORM_PROJECTILE_REGISTRATION("StormProjectile");
} // namespace

void StormProjectile::Describe(engine::TypeDescription& outType)
{
	ProjectileBase::Describe(outType);
	outType.Field("m_ElectricEffectArea", &StormProjectile::m_ElectricEffectArea);
}

void StormProjectile::ShowArcs(bool inShow)
{
	if (m_ElectricEffectArea)
	{
		m_ElectricEffectArea->SetEnabled(inShow);
	}
}

void StormProjectile::HandleCreated()
{
	ProjectileBase::HandleCreated();
	ShowArcs(false);
}

void StormProjectile::HandleDisabled()
{
	ProjectileBase::HandleDisabled();
	ShowArcs(false);
}

void StormProjectile::ActivateMovement()
{
	m_WantMove = true;
	if (m_Collider)
	{
		m_Collider->SetEnabled(true);
	}
}

void StormProjectile::HandleUpdate()
{
	if (m_WantMove)
	{
		Holder().SetPosition(Holder().Position() + Holder().Forward() * (m_Speed * engine::Time::Delta()));
	}
}

engine::Task StormProjectile::StartProjectileEffectAfter(float inSeconds, int inTaskID)
{
	co_await engine::Seconds(inSeconds);
	// The projectile's task ID can change during the wait. Comparing it afterwards keeps an
	// outdated task from showing the arcs.
	if (inTaskID == m_ProjectileTaskID)
	{
		ShowArcs(true);
	}
}

void StormProjectile::Explode(int inTaskID, bool inIsSynchronized)
{
	ProjectileBase::Explode(inTaskID, inIsSynchronized);
	// While IsNonOwnerAndSynchronized() holds, a call without inIsSynchronized leaves the arcs as
	// they are.
	if (!IsNonOwnerAndSynchronized() || inIsSynchronized)
	{
		ShowArcs(false);
	}
}
