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

// The tints of the states.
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
	Automatic, // to the nearest in that direction
	Explicit,
	None
};

class Selectable;

// Where the arrow keys and the gamepad go from here.
struct KeyDirections
{
	NavigationMode Mode = NavigationMode::Automatic;
	Ref<Selectable> Up;
	Ref<Selectable> Down;
	Ref<Selectable> Left;
	Ref<Selectable> Right;
	// Whether a gamepad begins here by itself. Whoever still jumps or fires when a screen comes must not leave by it.
	bool IsBeginning = true;
	// Whether it leads away from what the page shows. Left and right find it only within its own row.
	bool IsWayOut = false;

	static void Describe(RecordDescription<KeyDirections>& outRecord);
};

// What can be pressed, and selected by keys: the base of buttons, sliders and the like.
class Selectable : public Component, public PressTarget, public HoverTarget
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	static const std::vector<Selectable*>& AllRunning();

	bool IsInteractable() const { return m_IsInteractable; }
	void SetInteractable(bool inIsInteractable);
	// And no group above it says otherwise, nor is it going away.
	bool CanInteract() const;
	// In pixels.
	Rect ScreenArea() const;
	// Whether a press in its middle would reach it: it may be covered, or scrolled away.
	bool IsClickable() const;

	// What shows the state; the graphic beside it unless it is set.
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

	// From keys or the gamepad while it is selected: confirm, and a direction, which it may use itself.
	virtual void HandleSubmit() {}
	virtual bool HandleMove(Vector2) { return false; }
	virtual void HandleSelected() {}
	virtual void HandleDeselected() {}

	static void Describe(TypeDescription& outType);

protected:
	// Shows the present state.
	void UpdateState(bool inIsAtOnce = false);

private:
	friend class CanvasGroup;
	friend class EventSystem;

	bool m_IsInteractable = true;
	bool m_IsPressed = false;
	bool m_IsUnderPointer = false;
	Ref<Graphic> m_TargetGraphic;
	Ref<Graphic> m_Dimmed; // fades while it cannot be used
	StateColors m_Colors;
	KeyDirections m_Navigation;
};

// Does something when it is clicked, or confirmed by a key while it is selected.
class Button : public Selectable, public ClickTarget
{
public:
	Event<> OnClicked;

	// As a click; nothing while it cannot be used.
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
