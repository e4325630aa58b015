/*
 * Adds a sound, a name and game events to a button press, all sent through the UiManager. The
 * sound comes first, then the button's own listeners, the name and finally the events in their
 * listed order.
 */
#include "engine/ui/NamedButton.h"

#include "engine/core/Fields.h"
#include "engine/ui/UiManager.h"

namespace engine
{

namespace
{
const Registration<NamedButton> NAMED_BUTTON_REGISTRATION("NamedButton");
} // namespace

const std::string& NamedButton::ButtonName() const
{
	return m_ButtonName.empty() ? Holder().Name() : m_ButtonName;
}

void NamedButton::Press()
{
	if (UiManager::AreClicksDisabled())
	{
		return;
	}
	if (!m_Sound.empty())
	{
		UiManager::PlaySound(m_Sound);
	}
	// Copied, because the listeners may destroy the button.
	const std::string name = ButtonName();
	const std::vector<std::string> events = m_GameEvents;
	// From here on, use only the local copies and no members.
	Button::Press();
	UiManager::OnButtonPressed(name);
	for (const std::string& event : events)
	{
		UiManager::SendGameEvent(event);
	}
}

void NamedButton::Describe(TypeDescription& outType)
{
	Button::Describe(outType);
	outType.Field("ButtonName", &NamedButton::m_ButtonName);
	outType.Field("GameEvents", &NamedButton::m_GameEvents);
	outType.Field("Sound", &NamedButton::m_Sound);
}

} // namespace engine
