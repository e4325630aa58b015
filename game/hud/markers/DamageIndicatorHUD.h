#pragma once

#include "game/hud/markers/IndicatorHUDBase.h"

namespace engine
{
class Label;
}

// Floating damage number (floating combat text) for a hit by the local player. Springs off the hit and fades.
class DamageIndicatorHUD final : public IndicatorHUDBase
{
public:
	void SetTarget(engine::SceneObject& inTarget, const engine::Vector3& inHitPoint, float inDamage,
	               const engine::Vector3& inNormal, const engine::Vector3& inOffset);

	static void Describe(engine::TypeDescription& outType);
	// Returns to its pool, whatever has disabled it.
	void HandleDisabled() override;

protected:
	void IconUpdate(const engine::Vector3& inPosition, const engine::Camera& inCamera) override;

private:
	void SetDamageTextFont(float inDamage);
	void MoveIcon(const engine::Vector3& inNormal);
	engine::Task FadeIcon();

	engine::Ref<engine::SceneObject> m_Root;
	engine::Ref<engine::Label> m_DamageText;

	float m_DynamicOffsetX = 0.0f;
	float m_DynamicOffsetY = 0.0f;
	engine::Vector2 m_RandomCircleOffset;
	engine::Vector3 m_OriginalPosition; // world position of the hit
};
