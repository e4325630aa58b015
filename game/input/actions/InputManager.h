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

// Input mapping, the source of all input in matches. One manager serves all matches. Once a frame it converts keys,
// gamepads and on-screen controls to events: movement, then looking, then pressed and released actions.
class InputManager : public Singletons::ComponentSingleton<InputManager>
{
public:
	using ButtonHolder = InputDefs::ButtonHolder;
	using ButtonStateChangedDelegate = engine::Callback<void(const InputDefs::ButtonStateInfo&)>;
	using DoubleAxisChangedDelegate = engine::Callback<void(const InputDefs::DoubleAxisInfo&)>;
	using TouchStateChangedDelegate = engine::Callback<void(const InputDefs::TouchStateInfo&)>;

	// The axis events pass references to the manager's own state.
	engine::Event<const InputDefs::DoubleAxisInfo&> MoveFBLR_DoubleAxisChanged;
	engine::Event<const InputDefs::DoubleAxisInfo&> LookUDLR_DoubleAxisChanged;
	engine::Event<const InputDefs::TouchStateInfo&> TouchStateChanged;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleUpdate() override;
	void HandleDestroyed() override;

	// Returns false if the action can't be bound to any input; then the callback is never called. `inForce` has no
	// effect.
	virtual bool RegisterButtonStateChanged(Settings::ActionControlType inType, ButtonStateChangedDelegate inCallback,
	                                        bool inForce = false);
	bool SafelyUnregisterButtonStateChanged(Settings::ActionControlType inType,
	                                        const ButtonStateChangedDelegate& inCallback);
	// Calls a component's member function at each change of the action's button until the component is next disabled.
	// Does nothing without a manager: on the server, commands control the players.
	template <class Object>
	static void ListenToButton(Object* inComponent, Settings::ActionControlType inType,
	                           void (Object::*inHandler)(const InputDefs::ButtonStateInfo&))
	{
		if (Instance() == nullptr)
		{
			return;
		}
		const ButtonStateChangedDelegate listener(inComponent, inHandler);
		Instance()->RegisterButtonStateChanged(inType, listener);
		inComponent->CallWhenDisabled([inType, listener] {
			if (Instance() != nullptr)
			{
				Instance()->SafelyUnregisterButtonStateChanged(inType, listener);
			}
		});
	}
	ButtonHolder* GetButton(Settings::ActionControlType inType);
	bool IsButtonPressed(Settings::ActionControlType inType);

	// nullptr before the manager is created and after it is destroyed.
	InputSystem::InputLocking* InputLocking() { return m_Locking.get(); }

	// Lock or unlock a category for an owner, and reset the buttons or axes.
	void BlockAll(bool inBlock, engine::Component& inOwner); // except for the menu and reloading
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
	void RegisterForShootingEnabledEvents(engine::Callback<void(bool)> inCallback);

	// Called by each on-screen control when it starts. A stick registers with one of its directions.
	void RegisterHUDControll(TouchControls::ButtonBase& inButton, Settings::ActionControlType inType);
	void RegisterHUDControll(TouchControls::JoyStickBase& inJoystick, Settings::ActionControlType inType);

	// Updates the layout of the on-screen controls.
	void ResetControllers();

	// Returns the on-screen button whose object has that name, or nullptr.
	static TouchControls::ButtonBase* GetButton(std::string_view inName);

	// --- Not called yet ---
	const InputDefs::DoubleAxisInfo& GetMoveAxisInfo() const { return m_MoveFBLR; }
	const InputDefs::DoubleAxisInfo& GetAimAxisInfo() const { return m_LookUDLR; }
	void UnregisterForUsingEnabledEvents(const engine::Callback<void(bool)>& inCallback);
	void UnregisterForShootingEnabledEvents(const engine::Callback<void(bool)>& inCallback);
	void ResetInput();
	// Reports touches to the listeners.
	void HandleTouches();
	// Returns the on-screen stick whose object has that name, or nullptr.
	static TouchControls::JoyStickBase* GetJoystick(std::string_view inName);
	// Creates a separate ButtonHolder, with the named on-screen button unless the name is empty. Returns nullptr if the
	// action has no control.
	static std::unique_ptr<ButtonHolder> ConstructButtonHolder(Settings::ActionControlType inType,
	                                                           std::string_view inButtonName);
	static std::unique_ptr<ButtonHolder> ConstructExitButtonHolder(std::string_view inButtonName);

protected:
	virtual void ResetValues() {}
	virtual void HandleMovement() = 0;
	virtual void HandleLooking() = 0;
	// Can override whether an action counts as pressed.
	virtual bool HandleJoystickSpecialAction(const ButtonHolder& inButton, bool inIsPressed) = 0;
	virtual void ResetJoystickSpecialAction() = 0;

	// Returns whether to raise an event. A value that stops changing is reported once more, with a delta of 0.
	static bool UpdateAxis(float inValue, float inRawValue, InputDefs::AxisInfo& outAxis);
	// Returns -1, 0 or 1 by the keys of the two controls; the negative one takes precedence.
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
	InputSystem::InputLocking::Buttons m_Buttons; // one per game control, in the same order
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
