#pragma once

#include "engine/maths/Quaternion.h"
#include "game/ai/controllers/AIController.h"

class ObjectStatus;
class QuickShotShooter3PV;

namespace Fetchwell::AssetLoading::AssetLoaders
{
class Weapon3PVManipulatorBaked;
}

// AI controller of a sentry gun: turns it towards the target of its brain, and fires once the barrel roughly points
// there. The barrel sinks when the gun is out of ammo or destroyed.
class SentryGunController final : public AIController
{
public:
	const std::vector<engine::Ref<engine::SceneObject>>& GunHolders() const { return m_GunHolders; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleLateUpdate() override;

protected:
	void SetupBrainMemory() override;
	void SetupMoveHandlers() override {}

private:
	engine::Vector3 WantedDirection() const;
	void RotateWithGunHolder(engine::SceneObject& outHolder, const engine::Vector3& inDirection);
	void RotateDown(engine::SceneObject& outHolder) const;
	engine::Quaternion TurnTowards(const engine::SceneObject& inHolder, const engine::Vector3& inDirection) const;
	void Fire();
	void HandleCanReloadChanged(bool inCanReload);
	void HandleAttackShootChanged(bool inIsShooting);

	std::vector<engine::Ref<engine::SceneObject>> m_GunHolders;
	float m_StepKoef = 40.0f; // degrees per second

	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorBaked> m_Weapon;
	engine::Ref<QuickShotShooter3PV> m_Shooter;
	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Vector3 m_Direction;       // of the barrel
	engine::Quaternion m_LastVertical; // last tilt within MAX_TILT
	bool m_OutOfAmmo = false;
	double m_StandsFrom = 0.0; // game time
};
