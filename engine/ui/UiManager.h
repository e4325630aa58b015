#pragma once

#include "engine/core/Event.h"
#include "engine/ui/UiNotice.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class UiElement;
struct AudioMixerGroup;

// The UI of the program: shows and hides elements by name in all loaded scenes, forwards the events of their buttons,
// shows notices, and can disable all clicks. Can be used at any time.
class UiManager
{
public:
	// All elements of that name; unknown names are ignored. `inIsAtOnce` skips the animation.
	static void Show(std::string_view inName, bool inIsAtOnce = false);
	// Deactivates the elements' objects after the animation, unless `inDisables` is false.
	static void Hide(std::string_view inName, bool inIsAtOnce = false, bool inDisables = true);
	static bool IsVisible(std::string_view inName);
	static std::vector<std::string> VisibleNames();
	static std::vector<UiElement*> Find(std::string_view inName);
	// Elements call these themselves, unless they are told not to register.
	static void Register(UiElement& inElement);
	static void Unregister(UiElement& inElement);

	// Named events of the screens, and names of pressed buttons. Synchronous: all listeners have run when the call
	// returns.
	static Event<const std::string&> OnGameEvent;
	static void SendGameEvent(const std::string& inName);
	static Event<const std::string&> OnButtonPressed;

	// While clicks are disabled, neither a NamedButton nor the back key reacts. Each DisableClicks needs an
	// EnableClicks; ForceEnableClicks undoes them all.
	static void DisableClicks();
	static void EnableClicks();
	static void ForceEnableClicks();
	static bool AreClicksDisabled();

	// The back key: Escape, or the gamepad's second button. An open dropdown or the topmost notice uses it first; a
	// notice closes, unless it needs an answer. Otherwise this event is raised. A program that handles the key itself
	// disables this.
	static Event<> OnBackPressed;
	static void SetBackEnabled(bool inIsEnabled);
	// Whether it was pressed in this frame and no dropdown or notice has used it. False during text input, which uses
	// the key itself.
	static bool IsBackPressed();

	// Creates a notice from data/templates/UI/Notices/TEMPLATE. Returns nullptr if there is no such template.
	static UiNotice* ShowNotice(const NoticeRequest& inRequest);

	// Canvas over all others that lives as long as the program, for notices and dialogs.
	static SceneObject& Container();

	// Plays a menu sound: the clip data/Sounds/UI/NAME.
	static void PlaySound(const std::string& inName);
	// Returns false if this sound has already begun in this frame. A button and its operation often play the same one,
	// which would be twice as loud.
	static bool BeginSound(const std::string& inName);
	// Mixer group for the volume of the menu sounds.
	static void SetSoundGroup(std::shared_ptr<AudioMixerGroup> inGroup);

	// Called once a frame.
	static void Step();
};

} // namespace engine
