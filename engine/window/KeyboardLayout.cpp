#include "engine/window/KeyboardLayout.h"

#include <SDL2/SDL_syswm.h>
#include <X11/XKBlib.h>

#include <utility>

namespace engine
{

void KeyboardLayout::Follow(SDL_Window& inWindow)
{
	constexpr Uint64 BETWEEN_LOOKS = 1000; // milliseconds; each check waits for the X server
	const Uint64 now = SDL_GetTicks64();
	if (now < m_NextLook)
	{
		return;
	}
	m_NextLook = now + BETWEEN_LOOKS;

	SDL_SysWMinfo window{};
	SDL_VERSION(&window.version);
	XkbStateRec state{};
	if (SDL_GetWindowWMInfo(&inWindow, &window) == SDL_FALSE || window.subsystem != SDL_SYSWM_X11 ||
	    XkbGetState(window.info.x11.display, XkbUseCoreKbd, &state) != Success ||
	    std::exchange(m_Layout, state.group) == state.group)
	{
		return;
	}
	// Makes SDL read the labels, as if the list of layouts had changed.
	XEvent event{};
	event.xmapping.type = MappingNotify;
	event.xmapping.display = window.info.x11.display;
	event.xmapping.request = MappingKeyboard;
	XPutBackEvent(window.info.x11.display, &event);
}

} // namespace engine
