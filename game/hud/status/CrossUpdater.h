#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <array>
#include <vector>

namespace engine
{
class Image;
class UiRect;
} // namespace engine

class AimPointUpdater;

// Crosshair (reticle): its size shows the current spread of the weapon, its colour what is under it.
class CrossUpdater final : public engine::Component
{
public:
	// Hidden while something else is shown in its place.
	static bool Hidden() { return s_IsHidden; }
	static void SetHidden(bool inIsHidden) { s_IsHidden = inIsHidden; }

	float Radius() const { return m_Radius; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleUpdate() override;

private:
	using Parts = std::array<engine::Ref<engine::SceneObject>, 4>; // left, right, up, down

	void ShootingLockedOnValueChanged(bool inIsEnabled) { m_Enabled = inIsEnabled; }
	void ComputeCrossSize(WeaponDefs::WeaponID inWeapon, float inImprecision, bool inIsAiming);
	void UpdateCrossDistance(WeaponDefs::WeaponID inWeapon, bool inIsAiming);
	void UpdateHudIcons(WeaponDefs::WeaponID inWeapon, bool inIsAiming) { UpdateHudIconsDefault(inWeapon, inIsAiming); }
	void UpdateHudIconsDefault(WeaponDefs::WeaponID inWeapon, bool inIsAiming);
	void PlaceParts(const Parts& inParts) const;
	void UpdateCrossColor(const AimPointUpdater& inAim);
	void UpdateColor(const engine::Color& inColor);

	engine::Ref<engine::SceneObject> m_TransformLeft;
	engine::Ref<engine::SceneObject> m_TransformRight;
	engine::Ref<engine::SceneObject> m_TransformUp;
	engine::Ref<engine::SceneObject> m_TransformDown;
	engine::Ref<engine::UiRect> m_CrossTransform;
	engine::Ref<engine::SceneObject> m_TransformCircleLeft; // for shotguns
	engine::Ref<engine::SceneObject> m_TransformCircleRight;
	engine::Ref<engine::SceneObject> m_TransformCircleUp;
	engine::Ref<engine::SceneObject> m_TransformCircleDown;
	engine::Ref<engine::UiRect> m_CrossCircleTransform;

	engine::Ref<engine::SceneObject> m_Cross;
	engine::Ref<engine::SceneObject> m_Circle;
	bool m_Enabled = true; // whether the player may shoot
	float m_Radius = 0.0f; // pixels
	engine::Color m_Color;
	std::vector<engine::Ref<engine::Image>> m_CrossImages;

	static inline bool s_IsHidden = false;
};
