#include "engine/core/Fields.h"
#include "game/hud/touch/Button.h"

// Crouching, pausing and switching weapons: these touch buttons only press the action that is set in their scene.

namespace InputSystem::TouchControls
{

class CrouchButton final : public Button
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
};

class PauseButton final : public Button
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
};

} // namespace InputSystem::TouchControls

class WeaponLeftButton final : public InputSystem::TouchControls::Button
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
};

namespace
{

const engine::Registration<InputSystem::TouchControls::CrouchButton> CROUCH_BUTTON_REGISTRATION("CrouchButton");
const engine::Registration<InputSystem::TouchControls::PauseButton> PAUSE_BUTTON_REGISTRATION("PauseButton");
const engine::Registration<WeaponLeftButton> WEAPON_LEFT_BUTTON_REGISTRATION("WeaponLeftButton");

} // namespace
