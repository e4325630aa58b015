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

// The screens of the program: shows and hides their elements by name over all loaded scenes, passes on what their
// buttons say, shows notices, and keeps the one lock for all clicks. It works at any moment of the program's life.
class UiManager
{
public:
	// All elements of that name; one that nobody has is no error. At once is without animation.
	static void Show(std::string_view inName, bool inIsAtOnce = false);
	// Switches the elements' objects off at the end unless it is told not to.
	static void Hide(std::string_view inName, bool inIsAtOnce = false, bool inDisables = true);
	static bool IsVisible(std::string_view inName);
	static std::vector<std::string> VisibleNames();
	static std::vector<UiElement*> Find(std::string_view inName);
	// Elements do this by themselves unless they are told not to.
	static void Register(UiElement& inElement);
	static void Unregister(UiElement& inElement);

	// Named events of the screens and names of pressed buttons. All listeners have run when the call returns.
	static Event<const std::string&> OnGameEvent;
	static void SendGameEvent(const std::string& inName);
	static Event<const std::string&> OnButtonPressed;

	// While clicks are disabled no NamedButton reacts. Each disabling needs an enabling, or one by force for all.
	static void DisableClicks();
	static void EnableClicks();
	static void ForceEnableClicks();
	static bool AreClicksDisabled();

	// The back key: Escape, or the gamepad's second button. It belongs to the uppermost notice, which closes or insists
	// on an answer; without one the listeners are told. A program that handles the key itself switches this off.
	static Event<> OnBackPressed;
	static void SetBackEnabled(bool inIsEnabled);
	// In this frame, and no notice has taken it. While the player writes, the key belongs to his text.
	static bool IsBackPressed();

	// The copy of data/templates/UI/Notices/TEMPLATE. None when there is no such template.
	static UiNotice* ShowNotice(const NoticeRequest& inRequest);

	// A canvas over all others that lives as long as the program; for notices and dialogs.
	static SceneObject& Container();

	// A menu sound: the clip data/Sounds/UI/NAME.
	static void PlaySound(const std::string& inName);
	// Whose volume the menu sounds have.
	static void SetSoundGroup(std::shared_ptr<AudioMixerGroup> inGroup);

	// For the frame alone.
	static void Step();
};

} // namespace engine
