#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/input/actions/ButtonHolder.h"

#include <memory>
#include <vector>

namespace InputSystem
{

// Updates the touch buttons once a frame. Those for double taps are only updated while no other button is held.
class ButtonManager final : public Singletons::ComponentSingleton<ButtonManager>
{
public:
	void RegisterHUDControll(TouchControls::ButtonBase& inButton, Settings::ActionControlType inType);

	void HandleCreated() override;
	void HandleUpdate() override;

private:
	using ButtonHolder = InputDefs::ButtonHolder;
	using Holders = std::vector<std::unique_ptr<ButtonHolder>>;

	// Returns whether any of them is pressed now.
	static bool Update(const Holders& inHolders);

	Holders m_Buttons;
	Holders m_DoubleTapButtons;
};

} // namespace InputSystem
