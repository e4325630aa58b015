/*
 * Toggles that can form a group with one active member, used as menu tabs. Clicks and submits pass
 * through InternalToggle to Set, which changes the state, consults the group, updates the
 * indicator and then raises the events. The group answers by calling Set on its other toggles, so
 * switching one on re-enters Set for the rest. Toggles are registered only while they run, and
 * NotifyToggleOn demands registration, so joining a group has to come first.
 */
#include "game/menus/widgets/UiToggle.h"

#include "engine/core/Fields.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiManager.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>
#include <stdexcept>

namespace
{

const engine::Registration<UiToggle> UI_TOGGLE("UiToggle");
const engine::Registration<UiToggleGroup> UI_TOGGLE_GROUP("UiToggleGroup");

} // namespace

void UiToggle::Describe(engine::TypeDescription& outType)
{
	Selectable::Describe(outType);
	outType.Field("TabId", &UiToggle::TabId);
	outType.Field("TabName", &UiToggle::TabName);
	outType.Field("toggleTransition", &UiToggle::toggleTransition);
	outType.Field("graphic", &UiToggle::graphic);
	outType.Field("toggledColor", &UiToggle::toggledColor);
	outType.Field("nonToggledColor", &UiToggle::nonToggledColor);
	outType.Field("toggledObject", &UiToggle::toggledObject);
	outType.Field("playSound", &UiToggle::playSound);
	outType.Field("DisableSoundOnFirstLoad", &UiToggle::DisableSoundOnFirstLoad);
	outType.Field("m_Group", &UiToggle::m_Group);
	outType.Field("m_IsOn", &UiToggle::m_IsOn);
}

void UiToggle::HandleEnabled()
{
	Selectable::HandleEnabled();
	// Joins the stored group again. Old and new group are the same here, so a toggle that is
	// already on doesn't notify the others.
	SetToggleGroup(m_Group.Get(), false);
	PlayEffect(true);
}

void UiToggle::HandleDisabled()
{
	// Leaves the group's list but keeps m_Group, so that HandleEnabled can join it again.
	SetToggleGroup(nullptr, false);
	Selectable::HandleDisabled();
}

void UiToggle::SetGroup(UiToggleGroup* inGroup)
{
	SetToggleGroup(inGroup, true);
	PlayEffect(true);
}

void UiToggle::SetToggleGroup(UiToggleGroup* inNewGroup, bool inSetMemberValue)
{
	// Kept because m_Group may be overwritten below, while the comparison at the end still needs
	// the previous group.
	const engine::Ref<UiToggleGroup> oldGroup = m_Group;
	if (oldGroup)
	{
		oldGroup->UnregisterToggle(*this);
	}
	if (inSetMemberValue)
	{
		m_Group = inNewGroup;
	}
	if (inNewGroup == nullptr || !IsRunning())
	{
		return;
	}
	// Must precede NotifyToggleOn, which throws for a toggle that isn't registered.
	inNewGroup->RegisterToggle(*this);
	if (oldGroup != inNewGroup && m_IsOn)
	{
		inNewGroup->NotifyToggleOn(*this);
	}
}

void UiToggle::Set(bool inValue, bool inSendCallback)
{
	if (m_IsOn == inValue)
	{
		return;
	}
	// Written before the group is notified. When B is switched on while A is on, A's Set(false)
	// must already find B on; otherwise A would take itself for the last active toggle and switch
	// back on.
	m_IsOn = inValue;
	// The last active toggle of a group stays on, and raises its events again.
	if (m_Group && IsRunning() && (m_IsOn || (!m_Group->AnyTogglesOn() && !m_Group->allowSwitchOff())))
	{
		m_IsOn = true;
		m_Group->NotifyToggleOn(*this);
	}
	PlayEffect(toggleTransition == ToggleTransition::None);
	if (inSendCallback)
	{
		onValueChanged(m_IsOn);
		if (m_IsOn && TabId >= 0)
		{
			onSelectedTab(TabId);
		}
	}
	// Tests the requested value, not the resulting one: clicking the only active tab raises its
	// events again but plays no sound.
	if (inValue)
	{
		PlaySound();
	}
}

void UiToggle::PlayEffect(bool inIsInstant)
{
	constexpr double FADE_SECONDS = 0.1;
	if (toggledObject)
	{
		// The object switches at once, even when the tint fades.
		toggledObject->SetActive(m_IsOn);
	}
	if (graphic)
	{
		graphic->FadeTint(m_IsOn ? toggledColor : nonToggledColor, inIsInstant ? 0.0 : FADE_SECONDS);
	}
}

void UiToggle::PlaySound()
{
	if (DisableSoundOnFirstLoad && _isFirstLoad)
	{
		// The first request for a sound is swallowed and uses up the flag; later ones are played.
		_isFirstLoad = false;
	}
	else if (playSound && !engine::UiManager::AreClicksDisabled())
	{
		engine::UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
	}
}

void UiToggle::InternalToggle()
{
	// Only guards input by the player. Set and SetIsOn also work while the toggle can't be
	// interacted with.
	if (CanInteract())
	{
		Set(!m_IsOn, true);
	}
}

void UiToggle::HandlePointerClick(const engine::PointerEvent& inEvent)
{
	if (inEvent.Button == engine::PointerButton::Left)
	{
		InternalToggle();
	}
}

void UiToggle::HandleAnimatedProperties()
{
	constexpr float UNSEEN = 1e-6f;
	if (!graphic)
	{
		return;
	}
	const bool isSeen = graphic->Color().A * graphic->Tint().A > UNSEEN;
	if (m_IsOn != isSeen)
	{
		m_IsOn = isSeen;
		Set(!isSeen, true);
	}
}

// --- Toggle group ---

void UiToggleGroup::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AllowSwitchOff", &UiToggleGroup::m_AllowSwitchOff);
}

// Returns a separate list, so callers can loop over it while event handlers raised by Set register
// or unregister toggles. Empty references are left out.
std::vector<UiToggle*> UiToggleGroup::Toggles() const
{
	std::vector<UiToggle*> toggles;
	for (const engine::Ref<UiToggle>& toggle : m_Toggles)
	{
		if (toggle)
		{
			toggles.push_back(toggle.Get());
		}
	}
	return toggles;
}

std::vector<UiToggle*> UiToggleGroup::ActiveToggles() const
{
	std::vector<UiToggle*> toggles = Toggles();
	std::erase_if(toggles, [](const UiToggle* inToggle) { return !inToggle->isOn(); });
	return toggles;
}

void UiToggleGroup::RegisterToggle(UiToggle& inToggle)
{
	// Registering twice has no effect, so each toggle is listed once.
	if (std::find(m_Toggles.begin(), m_Toggles.end(), &inToggle) == m_Toggles.end())
	{
		m_Toggles.emplace_back(inToggle);
	}
}

void UiToggleGroup::UnregisterToggle(UiToggle& inToggle)
{
	std::erase(m_Toggles, engine::Ref<UiToggle>(inToggle));
}

void UiToggleGroup::ValidateToggleIsInGroup(UiToggle& inToggle) const
{
	if (std::find(m_Toggles.begin(), m_Toggles.end(), &inToggle) == m_Toggles.end())
	{
		throw std::invalid_argument("Toggle " + inToggle.Holder().Name() + " is not part of ToggleGroup " +
		                            Holder().Name());
	}
}

void UiToggleGroup::NotifyToggleOn(UiToggle& inToggle)
{
	ValidateToggleIsInGroup(inToggle);
	for (UiToggle* other : Toggles())
	{
		if (other != &inToggle)
		{
			// Toggles that are already off return from Set at once and raise no events.
			other->Set(false, true);
		}
	}
}

void UiToggleGroup::SetAllTogglesOff()
{
	// Without this temporary permission, the last active toggle would switch itself on again in
	// Set.
	const bool allowedBefore = std::exchange(m_AllowSwitchOff, true);
	for (UiToggle* toggle : Toggles())
	{
		toggle->Set(false, true);
	}
	m_AllowSwitchOff = allowedBefore;
}

std::vector<UiToggle*> UiToggleGroup::Tabs() const
{
	std::vector<UiToggle*> tabs;
	// Uses the direct children rather than m_Toggles, whose order depends on when the toggles were
	// enabled.
	for (const engine::SceneObject* child : Holder().Children())
	{
		if (UiToggle* tab = child->GetComponent<UiToggle>())
		{
			tabs.push_back(tab);
		}
	}
	return tabs;
}
