#pragma once

#include "game/hud/touch/WeaponButtons.h"

#include <memory>

namespace engine
{
class Image;
class Sprite;
} // namespace engine

namespace InputSystem::TouchControls
{

// Touch button that aims. Shown only for weapons that can aim or have a secondary fire mode.
class AimButton final : public WeaponButton
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	void OnCurrentWeaponChanged(WeaponDefs::WeaponID inWeapon) override;

private:
	std::shared_ptr<engine::Sprite> m_SecondaryButtonSprite; // for weapons with a secondary fire mode
	std::shared_ptr<engine::Sprite> m_OriginalSprite;
	engine::Ref<engine::Image> m_Image;
};

} // namespace InputSystem::TouchControls
