#pragma once

#include "game/player/shooters/ThrowingShooters.h"

// Places trip mines on the surface in front of the player.
class TripMineShooter final : public ThrowableShooter
{
public:
	// Whether there is a surface within reach.
	bool CanBeWeaponUsed() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	float ComputeSecondaryDamage() const override;
	int GetStartingPoolSize() const override { return 2; }
	void Release() override;
	engine::SceneObject* InHand() const override { return m_TripMineTransform.Get(); }

private:
	bool FindSurface();
	engine::Quaternion MineRotation(const engine::Vector3& inNormal) const;

	engine::Ref<engine::SceneObject> m_TripMineTransform;
	// The last valid position and the normal of its surface; zero if there is none.
	engine::Vector3 m_LastPosition;
	engine::Vector3 m_LastDirection;
};
