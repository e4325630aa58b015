#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiAction.h"
#include "engine/ui/UiColor.h"

#include <vector>

namespace engine
{

class Graphic;

// Tints of a UI element's states.
struct StateColors
{
	UiColor Normal;
	UiColor Highlighted; // under the pointer, or selected by keys
	UiColor Pressed;
	UiColor Disabled;
	float Multiplier = 1.0f;
	float FadeSeconds = 0.1f;

	static void Describe(RecordDescription<StateColors>& outRecord);
};

enum class NavigationMode
{
	Automatic, // the named element, otherwise the nearest
	Explicit,
	None
};

class Selectable;

// Focus navigation: where the arrow keys and the gamepad lead from here.
struct KeyDirections
{
	NavigationMode Mode = NavigationMode::Automatic;
	Ref<Selectable> Up;
	Ref<Selectable> Down;
	Ref<Selectable> Left;
	Ref<Selectable> Right;
	// Whether a gamepad may select it automatically. Off for elements that close their screen: players who still jump
	// or fire when it opens would press them.
	bool IsBeginning = true;
	// Whether it leads out of the page. Left and right reach it only within its own row.
	bool IsWayOut = false;

	static void Describe(RecordDescription<KeyDirections>& outRecord);
};

// Base of UI elements that can be pressed, and selected by keys: buttons, sliders and the like.
class Selectable : public Component, public PressTarget, public HoverTarget
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	static const std::vector<Selectable*>& AllRunning();

	bool IsInteractable() const { return m_IsInteractable; }
	void SetInteractable(bool inIsInteractable);
	// Whether it reacts: it is interactable and enabled, no group above it disables it, and it is not closing.
	bool CanInteract() const;
	// In pixels.
	Rect ScreenArea() const;
	// Whether a press at its centre would reach it: it may be covered, scrolled out of view or outside the screen.
	bool IsClickable() const;

	// The graphic that shows the state; the one on the same object unless it is set.
	Graphic* TargetGraphic() const;
	const StateColors& Colors() const { return m_Colors; }
	void SetColors(const StateColors& inColors);
	const KeyDirections& Navigation() const { return m_Navigation; }
	void SetNavigation(KeyDirections inNavigation) { m_Navigation = std::move(inNavigation); }

	void Select();
	bool IsSelected() const;
	bool IsPressed() const { return m_IsPressed; }

	void HandlePointerDown(const PointerEvent& inEvent) override;
	void HandlePointerUp(const PointerEvent& inEvent) override;
	void HandlePointerEntered(const PointerEvent& inEvent) override;
	void HandlePointerLeft(const PointerEvent& inEvent) override;

	// Input from keys or the gamepad while it is selected: confirm, and a direction. HandleMove returns true if the
	// element uses the direction itself.
	virtual void HandleSubmit() {}
	virtual bool HandleMove(Vector2) { return false; }
	virtual void HandleSelected() {}
	virtual void HandleDeselected() {}

	static void Describe(TypeDescription& outType);

protected:
	// Shows the current state. `inIsAtOnce` skips the fade.
	void UpdateState(bool inIsAtOnce = false);

private:
	friend class CanvasGroup;
	friend class EventSystem;

	bool m_IsInteractable = true;
	bool m_IsPressed = false;
	bool m_IsUnderPointer = false;
	Ref<Graphic> m_TargetGraphic;
	Ref<Graphic> m_Dimmed; // faded while the element is disabled
	StateColors m_Colors;
	KeyDirections m_Navigation;
};

// Runs its actions when it is clicked, or confirmed by a key while it is selected.
class Button : public Selectable, public ClickTarget
{
public:
	Event<> OnClicked;

	// Like a click. Does nothing while the button is disabled.
	void Click();

	void HandlePointerClick(const PointerEvent& inEvent) override;
	void HandleSubmit() override { Click(); }

	static void Describe(TypeDescription& outType);

protected:
	virtual void Press();

private:
	std::vector<UiAction> m_Clicked;
};

} // namespace engine
