#pragma once

#include "engine/core/Component.h"
#include "game/defs/match/MultiplayerDefs.h"

namespace engine
{
class Camera;
struct Ray;
} // namespace engine

class BasicBrain;

// On a player's camera: what stands under the crosshair, and who. Weapons shoot at that point, and the aim assist and
// the crosshair look here. On the server it holds what the player's commands say.
class AimPointUpdater final : public engine::Component
{
public:
	static constexpr float MAX_DISTANCE = 60.0f;

	const engine::Vector3& HitPosition() const { return m_HitPosition; }
	void SetHitPosition(const engine::Vector3& inPosition) { m_HitPosition = inPosition; }
	// From the camera.
	float Distance() const { return m_Distance; }
	void SetDistance(float inDistance) { m_Distance = inDistance; }

	// Also at a friend: whoever asks looks at the sides himself.
	bool IsAimingAtEnemy() const { return m_IsAimingAtEnemy; }
	bool IsAimingNearEnemy() const { return m_IsAimingNearEnemy; }
	// Whoever was under the crosshair a moment ago, or none.
	BasicBrain* EnemyInCrosshair() const;
	// The part of a body that was, for a still shorter moment.
	engine::SceneObject* GetLastShootAtTransform() const;

	// Of the deployed thing under the crosshair.
	MultiplayerDefs::Side SpecialTargetSide() const { return m_SpecialTargetSide; }
	// Makes an object with all that is below it a thing of that side. Once for each object.
	static void AddSpecialTarget(engine::SceneObject* inObject, MultiplayerDefs::Side inSide);
	static void RemoveSpecialTarget(engine::SceneObject* inObject);

	// The weapon in hand is drawn with a field of view of its own: where the world must have a point of it, so that it
	// is seen in the same place.
	engine::Vector3 ConvertWeaponPositionToScenePosition(const engine::Vector3& inPosition);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

private:
	void CastAimRay(const engine::Ray& inRay, float inLength, bool inIsFirst);
	void NoticeEnemy(engine::SceneObject& inHit);
	void HandleShootingEnabled(bool inIsEnabled) { m_CanAim = inIsEnabled; }

	engine::Ref<engine::Camera> m_SceneCamera;
	engine::Ref<engine::Camera> m_FakeWeaponCamera; // sees what the weapon's camera would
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
