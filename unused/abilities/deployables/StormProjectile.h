/*
 * Declares a projectile that adds switchable electric arcs to the base's flight and explosion.
 */
#pragma once

#include "game/abilities/deployables/ProjectileBase.h"

class ElectricEffectArea;

// Flies straight ahead, surrounded by electric arcs, and explodes on contact.
class StormProjectile final : public ProjectileBase
{
public:
	void ActivateMovement() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

protected:
	using ProjectileBase::Explode;
	void Explode(int inTaskID, bool inIsSynchronized) override;
	engine::Task StartProjectileEffectAfter(float inSeconds, int inTaskID) override;
	// Calls a base overload that takes one argument. The using-declaration above is needed because
	// the override would otherwise hide it.
	void HandleTriggerEnter(engine::SceneObject&) override { Explode(false); }

private:
	void ShowArcs(bool inShow);

	// May be unset; ShowArcs then does nothing.
	engine::Ref<ElectricEffectArea> m_ElectricEffectArea;
};
