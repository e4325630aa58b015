#include "engine/window/RawMouse.h"

#include <SDL2/SDL_syswm.h>
#include <X11/extensions/XInput2.h>

namespace engine
{

namespace
{

Vector2 WayOf(const XIRawEvent& inReport)
{
	Vector2 way;
	const double* value = inReport.raw_values; // only of the axes that have moved; a wheel is one, too
	if (XIMaskIsSet(inReport.valuators.mask, 0))
	{
		way.X = static_cast<float>(*value++);
	}
	if (XIMaskIsSet(inReport.valuators.mask, 1))
	{
		way.Y = static_cast<float>(*value);
	}
	return way;
}

} // namespace

RawMouse::RawMouse(SDL_Window& inWindow)
{
	SDL_SysWMinfo window{};
	SDL_VERSION(&window.version);
	if (SDL_GetWindowWMInfo(&inWindow, &window) == SDL_FALSE || window.subsystem != SDL_SYSWM_X11)
	{
		return;
	}
	m_Display = XOpenDisplay(DisplayString(window.info.x11.display));
	int event = 0;
	int error = 0;
	int major = 2;
	int minor = 1; // since then also while a window has caught the mouse
	if (m_Display != nullptr && (!XQueryExtension(m_Display, "XInputExtension", &m_Extension, &event, &error) ||
	                             XIQueryVersion(m_Display, &major, &minor) != Success))
	{
		XCloseDisplay(m_Display);
		m_Display = nullptr;
	}
}

RawMouse::~RawMouse()
{
	SetListening(false);
	if (m_Display != nullptr)
	{
		XCloseDisplay(m_Display);
	}
}

void RawMouse::SetListening(bool inIsListening)
{
	if (m_Display == nullptr || m_IsListening == inIsListening)
	{
		return;
	}
	m_IsListening = inIsListening;
	unsigned char reports[XIMaskLen(XI_RawMotion)] = {};
	if (inIsListening)
	{
		XISetMask(reports, XI_RawMotion);
	}
	// The masters repeat what any mouse of theirs has said.
	XIEventMask wanted{XIAllMasterDevices, sizeof reports, reports};
	XISelectEvents(m_Display, DefaultRootWindow(m_Display), &wanted, 1);
	XSync(m_Display, True);
	SDL_EventState(SDL_MOUSEMOTION, inIsListening ? SDL_IGNORE : SDL_ENABLE);
}

Vector2 RawMouse::TakeWay()
{
	Vector2 way;
	while (m_IsListening && XPending(m_Display) > 0)
	{
		XEvent event;
		XNextEvent(m_Display, &event);
		XGenericEventCookie& cookie = event.xcookie;
		if (cookie.type != GenericEvent || cookie.extension != m_Extension || !XGetEventData(m_Display, &cookie))
		{
			continue;
		}
		way += WayOf(*static_cast<const XIRawEvent*>(cookie.data));
		XFreeEventData(m_Display, &cookie);
	}
	return way;
}

} // namespace engine
