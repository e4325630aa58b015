#pragma once

#include "engine/maths/Quaternion.h"
#include "game/ai/controllers/AIController.h"

class ObjectStatus;
class QuickShotShooter3PV;

namespace Fetchwell::AssetLoading::AssetLoaders
{
class Weapon3PVManipulatorBaked;
}

// Turns a sentry gun towards whom its brain has chosen, and fires as soon as the barrel points that way. Without
// ammunition the barrel sinks.
class SentryGunController final : public AIController
{
public:
	const std::vector<engine::Ref<engine::SceneObject>>& GunHolders() const { return m_GunHolders; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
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
	float m_StepKoef = 40.0f; // degrees a second

	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorBaked> m_Weapon;
	engine::Ref<QuickShotShooter3PV> m_Shooter;
	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Vector3 m_Direction;       // of the barrel
	engine::Quaternion m_LastVertical; // the latest tilt that it may take
	bool m_OutOfAmmo = false;
};
