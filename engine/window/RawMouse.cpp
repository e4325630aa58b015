#include "engine/window/RawMouse.h"

#include <SDL2/SDL_syswm.h>
#include <X11/extensions/XInput2.h>

#include <algorithm>
#include <utility>

namespace engine
{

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
	int minor = 1; // since 2.1 also while the mouse is captured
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
	m_Devices.clear();
	unsigned char reports[XIMaskLen(XI_RawMotion)] = {};
	if (inIsListening)
	{
		XISetMask(reports, XI_RawMotion);
	}
	// Master devices repeat the events of all their mice.
	XIEventMask wanted{XIAllMasterDevices, sizeof reports, reports};
	XISelectEvents(m_Display, DefaultRootWindow(m_Display), &wanted, 1);
	XSync(m_Display, True);
	SDL_EventState(SDL_MOUSEMOTION, inIsListening ? SDL_IGNORE : SDL_ENABLE);
}

Vector2 RawMouse::TakeMotion()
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
		const auto& report = *static_cast<const XIRawEvent*>(cookie.data);
		auto device = m_Devices.find(report.sourceid);
		if (device == m_Devices.end())
		{
			device = m_Devices.emplace(report.sourceid, AxesOf(report.sourceid)).first;
		}
		const double* told = report.raw_values; // only axes that moved; a wheel is one
		if (XIMaskIsSet(report.valuators.mask, 0))
		{
			way.X += device->second[0].WayTo(*told++);
		}
		if (XIMaskIsSet(report.valuators.mask, 1))
		{
			way.Y += device->second[1].WayTo(*told);
		}
		XFreeEventData(m_Display, &cookie);
	}
	return way;
}

RawMouse::Axes RawMouse::AxesOf(int inDevice) const
{
	const int screen = DefaultScreen(m_Display);
	const std::array<int, 2> pixels{DisplayWidth(m_Display, screen), DisplayHeight(m_Display, screen)};
	Axes axes;
	int count = 0;
	// Queries all devices: asking for one that was just unplugged would cause an X error, which ends the program.
	XIDeviceInfo* const devices = XIQueryDevice(m_Display, XIAllDevices, &count);
	XIDeviceInfo* const end = devices + count;
	const auto* device = std::find_if(devices, end, [&](const auto& inOne) { return inOne.deviceid == inDevice; });
	for (int i = 0; device != end && i < device->num_classes; ++i)
	{
		const auto& axis = *reinterpret_cast<const XIValuatorClassInfo*>(device->classes[i]);
		if (axis.type == XIValuatorClass && axis.mode == XIModeAbsolute && axis.max > axis.min &&
		    axis.number < static_cast<int>(axes.size()))
		{
			const auto number = static_cast<std::size_t>(axis.number);
			axes[number] = Axis(axis.max - axis.min, pixels[number]);
		}
	}
	if (devices != nullptr)
	{
		XIFreeDeviceInfo(devices);
	}
	return axes;
}

float RawMouse::Axis::WayTo(double inTold)
{
	if (!m_Scale)
	{
		return static_cast<float>(inTold);
	}
	const double before = std::exchange(m_Place, inTold).value_or(inTold);
	return static_cast<float>((inTold - before) * *m_Scale);
}

} // namespace engine
