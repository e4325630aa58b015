#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/input/actions/InputLocking.h"

#include <memory>
#include <string>
#include <string_view>

namespace Settings
{
class GameControlDescriptor;
}

namespace InputSystem
{

// The one place where a match reads its input. Once a frame it turns keys, gamepads and the controls on the screen into
// a movement, a look and pressed or released actions, in this order. Register when enabled, unregister when disabled.
class InputManager : public Singletons::ComponentSingleton<InputManager>
{
public:
	using ButtonHolder = InputDefs::ButtonHolder;
	using ButtonStateChangedDelegate = engine::Callback<void(const InputDefs::ButtonStateInfo&)>;
	using DoubleAxisChangedDelegate = engine::Callback<void(const InputDefs::DoubleAxisInfo&)>;
	using TouchStateChangedDelegate = engine::Callback<void(const InputDefs::TouchStateInfo&)>;

	// With the manager's own records.
	engine::Event<const InputDefs::DoubleAxisInfo&> MoveFBLR_DoubleAxisChanged;
	engine::Event<const InputDefs::DoubleAxisInfo&> LookUDLR_DoubleAxisChanged;
	engine::Event<const InputDefs::TouchStateInfo&> TouchStateChanged;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleUpdate() override;
	void HandleDestroyed() override;

	// False when the action can't be bound to anything; the callback is never called then. `inForce` changes nothing.
	virtual bool RegisterButtonStateChanged(Settings::ActionControlType inType, ButtonStateChangedDelegate inCallback,
	                                        bool inForce = false);
	bool SafelyUnregisterButtonStateChanged(Settings::ActionControlType inType,
	                                        const ButtonStateChangedDelegate& inCallback);
	ButtonHolder* GetButton(Settings::ActionControlType inType);
	bool IsButtonPressed(Settings::ActionControlType inType);
	const InputDefs::DoubleAxisInfo& GetMoveAxisInfo() const { return m_MoveFBLR; }
	const InputDefs::DoubleAxisInfo& GetAimAxisInfo() const { return m_LookUDLR; }

	// None before the manager is created and after it is destroyed.
	InputSystem::InputLocking* InputLocking() { return m_Locking.get(); }

	// Lock or unlock a category for an owner, and let go of what was pressed or steered.
	void BlockAll(bool inBlock, engine::Component& inOwner); // but for the menu and reloading
	void BlockMoving(bool inBlock, engine::Component& inOwner);
	void BlockLooking(bool inBlock, engine::Component& inOwner);
	void BlockJump(bool inBlock, engine::Component& inOwner);
	void BlockShooting(bool inBlock, engine::Component& inOwner);
	void BlockShootingWithoutHidingButtons(bool inBlock, engine::Component& inOwner);
	void BlockExplosives(bool inBlock, engine::Component& inOwner);
	void BlockSwitchWeapon(bool inBlock, engine::Component& inOwner);
	void BlockReloadWeapon(bool inBlock, engine::Component& inOwner);
	void BlockUse(bool inBlock, engine::Component& inOwner);
	void BlockSideMenu(bool inBlock, engine::Component& inOwner);
	void BlockAbility(bool inBlock, engine::Component& inOwner);
	void EnableExitButton(bool inIsEnabled);

	void RegisterForUsingEnabledEvents(engine::Callback<void(bool)> inCallback);
	void UnregisterForUsingEnabledEvents(const engine::Callback<void(bool)>& inCallback);
	void RegisterForShootingEnabledEvents(engine::Callback<void(bool)> inCallback);
	void UnregisterForShootingEnabledEvents(const engine::Callback<void(bool)>& inCallback);

	// Called by each control on the screen when it starts. A stick comes with one of its directions.
	void RegisterHUDControll(TouchControls::ButtonBase& inButton, Settings::ActionControlType inType);
	void RegisterHUDControll(TouchControls::JoyStickBase& inJoystick, Settings::ActionControlType inType);

	void ResetInput();
	// Lays the controls on the screen out anew.
	void ResetControllers();
	// Reports the fingers to whoever listens. Nobody calls it by itself.
	void HandleTouches();

	// The control on the screen whose object has that name.
	static TouchControls::ButtonBase* GetButton(std::string_view inName);
	static TouchControls::JoyStickBase* GetJoystick(std::string_view inName);
	// A holder of one's own, with the named button unless the name is empty. None for an action without a control.
	static std::unique_ptr<ButtonHolder> ConstructButtonHolder(Settings::ActionControlType inType,
	                                                           std::string_view inButtonName);
	static std::unique_ptr<ButtonHolder> ConstructExitButtonHolder(std::string_view inButtonName);

protected:
	virtual void ResetValues() {}
	virtual void HandleMovement() = 0;
	virtual void HandleLooking() = 0;
	// May rewrite whether an action counts as pressed.
	virtual bool HandleJoystickSpecialAction(const ButtonHolder& inButton, bool inIsPressed) = 0;
	virtual void ResetJoystickSpecialAction() = 0;

	// Whether there is something to tell. A value that stops changing is told of once more, with no change.
	static bool UpdateAxis(float inValue, float inRawValue, InputDefs::AxisInfo& outAxis);
	// -1, 0 or 1 by the keys of the two controls; the negative one wins.
	static float GetVirtualAxisValue(const Settings::GameControlDescriptor& inNegative,
	                                 const Settings::GameControlDescriptor& inPositive);
	void FireMoveFBLR_Event() const { MoveFBLR_DoubleAxisChanged(m_MoveFBLR); }
	void FireLookULDREvent() const { LookUDLR_DoubleAxisChanged(m_LookUDLR); }

	engine::Ref<TouchControls::JoyStickBase> m_JoystickLeft;
	engine::Ref<TouchControls::JoyStickBase> m_JoystickRight;
	engine::Ref<TouchControls::ButtonBase> m_FireButton;
	engine::Ref<TouchControls::ButtonBase> m_Fire2Button;
	InputDefs::DoubleAxisInfo m_MoveFBLR;
	InputDefs::DoubleAxisInfo m_LookUDLR;
	InputSystem::InputLocking::Buttons m_Buttons; // one for each game control, in their order
	std::unique_ptr<InputSystem::InputLocking> m_Locking;

private:
	using Lock = void (InputSystem::InputLocking::*)(engine::Component&);
	void Block(bool inBlock, engine::Component& inOwner, Lock inLock, Lock inUnlock, void (InputManager::*inReset)());
	void ResetMovement();
	void ResetLooking();
	void ResetButtons();

	engine::Task LayOutLater();
	void HandleButton(ButtonHolder& outButton);
	void GameControlDescriptorOnChange(const Settings::GameControlDescriptor& inControl);

	bool m_FirstTouch = true;
};

} // namespace InputSystem
