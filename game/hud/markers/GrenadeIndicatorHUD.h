#pragma once

#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/hud/markers/IndicatorHUDBase.h"

// Grenade indicator: warns of a grenade or knife that is near enough to hurt, also if it is off-screen.
class GrenadeIndicatorHUD final : public IndicatorHUDBase
{
public:
	void SetTarget(engine::SceneObject& inTarget, float inExplosionRadius, WeaponDefs::WeaponID inWeapon);

	static void Describe(engine::TypeDescription& outType);
	void HandleDestroyed() override;

protected:
	void IconUpdate(const engine::Vector3& inPosition, const engine::Camera& inCamera) override;

private:
	engine::Task LoadPicture(WeaponDefs::WeaponID inWeapon);
	void SetArrow(const engine::Vector3& inDirection);

	engine::Ref<engine::SceneObject> m_Root;
	float m_RadiusOffset = 15.0f; // metres added to the explosion's radius
	engine::Ref<engine::Image> m_Image;

	float m_ExplosionRadius = 0.0f; // distance within which it warns
	SpriteLoader::RequestHolder m_RequestHolder;
	bool m_IsLoading = false; // hidden until the icon is loaded
};
