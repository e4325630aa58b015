#pragma once

#include "engine/core/Component.h"
#include "game/defs/match/MultiplayerDefs.h"

namespace engine
{
class Camera;
struct Ray;
} // namespace engine

class BasicBrain;

// On a player's camera: casts a ray to find the point and the character under the crosshair. Weapons shoot at that
// point; the aim assist and the crosshair use it as well. On the server it holds what the player's commands say.
class AimPointUpdater final : public engine::Component
{
public:
	static constexpr float MAX_DISTANCE = 60.0f;

	const engine::Vector3& HitPosition() const { return m_HitPosition; }
	void SetHitPosition(const engine::Vector3& inPosition) { m_HitPosition = inPosition; }
	// In metres from the camera.
	float Distance() const { return m_Distance; }
	void SetDistance(float inDistance) { m_Distance = inDistance; }

	// Whether a character or a deployable is under the crosshair. That includes teammates, so callers have to compare
	// the sides. IsAimingNearEnemy is never set.
	bool IsAimingAtEnemy() const { return m_IsAimingAtEnemy; }
	bool IsAimingNearEnemy() const { return m_IsAimingNearEnemy; }
	// The character that was under the crosshair within the last 0.2 s, teammates included; otherwise nullptr.
	BasicBrain* EnemyInCrosshair() const;
	// The body part that was under the crosshair within the last 0.15 s; otherwise nullptr.
	engine::SceneObject* GetLastShootAtTransform() const;

	// The side of the deployable under the crosshair; NoSide if there is none.
	MultiplayerDefs::Side SpecialTargetSide() const { return m_SpecialTargetSide; }
	// Registers an object and all its children as a deployable of that side. Call it once per object.
	static void AddSpecialTarget(engine::SceneObject* inObject, MultiplayerDefs::Side inSide);
	static void RemoveSpecialTarget(engine::SceneObject* inObject);

	// The weapon in the player's hands is rendered with a field of view of its own. Returns where a point of it has to
	// be in the world to appear in the same place on the screen.
	engine::Vector3 ConvertWeaponPositionToScenePosition(const engine::Vector3& inPosition);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleUpdate() override;

private:
	void CastAimRay(const engine::Ray& inRay, float inLength, bool inIsFirst);
	void NoticeEnemy(engine::SceneObject& inHit);
	void HandleShootingEnabled(bool inIsEnabled) { m_CanAim = inIsEnabled; }

	engine::Ref<engine::Camera> m_SceneCamera;
	engine::Ref<engine::Camera> m_FakeWeaponCamera; // has the field of view of the weapon
	float m_LastFieldOfView = -1.0f;
	bool m_CanAim = true;

	engine::Vector3 m_HitPosition;
	float m_Distance = 0.0f;
	bool m_IsAimingAtEnemy = false;
	bool m_IsAimingNearEnemy = false;
	MultiplayerDefs::Side m_SpecialTargetSide = MultiplayerDefs::Side::NoSide;
	engine::Ref<BasicBrain> m_AimingNearEnemy;
	double m_AimingNearEnemyTimestamp = 0.0;
	engine::Ref<engine::SceneObject> m_LastHitTransform;
	double m_LastHitTimestamp = 0.0;
};
