#pragma once

#include "engine/ui/Selectable.h"

#include <string>
#include <vector>

class UiToggleGroup;

// The menus' tab: a switch with a number, a name, an indicator in the colour of its state and a sound. A screen numbers
// its tabs, follows `onSelectedTab`, and shows the page that the selected one names.
class UiToggle final : public engine::Selectable, public engine::ClickTarget
{
public:
	enum class ToggleTransition
	{
		None = 0, // the indicator changes its colour at once
		Fade = 1
	};

	using ToggleEvent = engine::Event<bool>;
	using SelectedTabEvent = engine::Event<int>;

	int TabId = -1; // tabs count from 0; others tell nobody which they are
	std::string TabName;

	ToggleEvent onValueChanged;
	SelectedTabEvent onSelectedTab; // only when it turns on

	bool isOn() const { return m_IsOn; }
	void SetIsOn(bool inIsOn) { Set(inIsOn, true); }
	UiToggleGroup* group() const { return m_Group.Get(); }
	void SetGroup(UiToggleGroup* inGroup);

	void Set(bool inValue, bool inSendCallback);
	void SetToggleGroup(UiToggleGroup* inNewGroup, bool inSetMemberValue);
	void PlayEffect(bool inIsInstant);
	void PlaySound();
	void InternalToggle();
	// After a clip has changed the indicator: the state follows what is seen.
	void HandleAnimatedProperties();

	void HandleEnabled() override;
	void HandleStarted() override { PlayEffect(true); }
	void HandleDisabled() override;
	void HandlePointerClick(const engine::PointerEvent& inEvent) override;
	void HandleSubmit() override { InternalToggle(); }

	static void Describe(engine::TypeDescription& outType);

private:
	ToggleTransition toggleTransition = ToggleTransition::Fade;
	engine::Ref<engine::Graphic> graphic;
	engine::UiColor toggledColor = engine::Color{0.0f, 0.0f, 0.0f, 0.0f};
	engine::UiColor nonToggledColor = engine::Color{0.0f, 0.0f, 0.0f, 0.0f};
	engine::Ref<engine::SceneObject> toggledObject; // active while it is on
	bool playSound = true;
	bool _isFirstLoad = true;
	bool DisableSoundOnFirstLoad = false; // the tab that a screen opens with is silent
	engine::Ref<UiToggleGroup> m_Group;
	bool m_IsOn = false;
};

// Toggles of which at most one is on.
class UiToggleGroup final : public engine::Component
{
public:
	// Whether all may be off.
	bool allowSwitchOff() const { return m_AllowSwitchOff; }
	void SetAllowSwitchOff(bool inAllows) { m_AllowSwitchOff = inAllows; }

	void RegisterToggle(UiToggle& inToggle);
	void UnregisterToggle(UiToggle& inToggle);
	// Switches the others off. Throws std::invalid_argument for a toggle of somebody else's.
	void NotifyToggleOn(UiToggle& inToggle);
	void ValidateToggleIsInGroup(UiToggle& inToggle) const;
	bool AnyTogglesOn() const { return !ActiveToggles().empty(); }
	std::vector<UiToggle*> ActiveToggles() const;
	void SetAllTogglesOff();

	// The tabs of a screen are the children, in their order.
	std::vector<UiToggle*> Tabs() const;
	// Numbers them, and tells the screen which one is selected.
	template <class Screen>
	void FollowTabs(Screen& inScreen, void (Screen::*inHandler)(int))
	{
		int id = 0;
		for (UiToggle* tab : Tabs())
		{
			tab->TabId = id++;
			tab->onSelectedTab.Add(&inScreen, inHandler);
		}
	}
	template <class Screen>
	void ForgetTabs(Screen& inScreen, void (Screen::*inHandler)(int))
	{
		for (UiToggle* tab : Tabs())
		{
			tab->onSelectedTab.Remove(&inScreen, inHandler);
		}
	}

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<UiToggle*> Toggles() const;

	bool m_AllowSwitchOff = false;
	std::vector<engine::Ref<UiToggle>> m_Toggles;
};

// Marks a grid of choices.
class UiSelectionGrid final : public engine::Component
{
};

// Marks one of them.
class UiSelectionItem final : public engine::Component
{
};
