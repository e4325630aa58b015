/*
 * Switches toggles on and off and lets a group have one active toggle. Clicks and submits end in
 * SetOn, and Change does the work: it stores the state, fades the mark, switches off the others in
 * the group and then notifies. A group lists only toggles that have joined it while running; they
 * leave it when disabled.
 */
#include "engine/ui/Toggle.h"

#include "engine/core/Fields.h"
#include "engine/ui/Graphic.h"

#include <algorithm>

namespace engine
{

namespace
{
const Registration<Toggle> TOGGLE("Toggle");
const Registration<ToggleGroup> TOGGLE_GROUP("ToggleGroup");
} // namespace

Toggle* ToggleGroup::ActiveToggle() const
{
	const std::vector<Toggle*> toggles = Toggles();
	const auto found = std::find_if(toggles.begin(), toggles.end(), [](const Toggle* t) { return t->IsOn(); });
	return found != toggles.end() ? *found : nullptr;
}

// Returns a separate list without dead references, so Change can walk it while listeners add or
// remove toggles.
std::vector<Toggle*> ToggleGroup::Toggles() const
{
	std::vector<Toggle*> toggles;
	for (const Ref<Toggle>& toggle : m_Toggles)
	{
		if (toggle)
		{
			toggles.push_back(toggle.Get());
		}
	}
	return toggles;
}

void ToggleGroup::Describe(TypeDescription& outType)
{
	outType.Field("AllowsNone", &ToggleGroup::m_AllowsNone);
}

void Toggle::HandleEnabled()
{
	Selectable::HandleEnabled();
	// Joins the group that is already set. SetGroup removes an old entry first, so the toggle is
	// not listed twice.
	SetGroup(m_Group.Get());
	ShowMark(true);
}

void Toggle::HandleDisabled()
{
	if (m_Group)
	{
		// Leaves the list but keeps m_Group, so that HandleEnabled can join again.
		std::erase(m_Group->m_Toggles, Ref<Toggle>(this));
	}
	Selectable::HandleDisabled();
}

void Toggle::SetGroup(ToggleGroup* inGroup)
{
	if (m_Group)
	{
		std::erase(m_Group->m_Toggles, Ref<Toggle>(this));
	}
	m_Group = inGroup;
	if (inGroup != nullptr && IsRunning())
	{
		inGroup->m_Toggles.emplace_back(this);
	}
}

void Toggle::SetOn(bool inIsOn)
{
	Change(inIsOn, true);
}

void Toggle::Change(bool inIsOn, bool inNotifies)
{
	if (m_IsOn == inIsOn)
	{
		return;
	}
	// Stored before anyone is told, so a listener that sets the same state again returns early
	// instead of recursing.
	m_IsOn = inIsOn;
	ShowMark(false);
	if (m_Group && inIsOn)
	{
		// The others report first: if A is on and B is switched on, A sends false before B sends
		// true.
		for (Toggle* other : m_Group->Toggles())
		{
			if (other != this)
			{
				other->Change(false, inNotifies);
			}
		}
	}
	if (inNotifies)
	{
		OnValueChanged(inIsOn);
		UiAction::RunAll(m_Changed);
	}
}

void Toggle::ShowMark(bool inIsAtOnce)
{
	if (m_Mark)
	{
		m_Mark->FadeAlpha(m_IsOn ? 1.0f : 0.0f, inIsAtOnce ? 0.0 : 0.1);
	}
}

void Toggle::HandlePointerClick(const PointerEvent& inEvent)
{
	if (inEvent.Button == PointerButton::Left)
	{
		HandleSubmit();
	}
}

void Toggle::HandleSubmit()
{
	// The player can't switch off a group's last toggle, unless the group allows it.
	const bool mustStay = m_IsOn && m_Group && !m_Group->AllowsNone();
	// Only player input is held back here; SetOn from code can still switch off the last toggle.
	if (CanInteract() && !mustStay)
	{
		SetOn(!m_IsOn);
	}
}

void Toggle::Describe(TypeDescription& outType)
{
	Selectable::Describe(outType);
	outType.Field("IsOn", &Toggle::m_IsOn);
	outType.Field("Mark", &Toggle::m_Mark);
	outType.Field("Group", &Toggle::m_Group);
	outType.Field("Changed", &Toggle::m_Changed);
}

} // namespace engine
