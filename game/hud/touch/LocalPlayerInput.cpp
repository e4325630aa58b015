/*
 * Creates the input object, which outlives scene changes, and starts one endless task on it that
 * checks the state of the match frame by frame. On mobile devices, ShowTouchControls creates and
 * destroys the controls on the screen; elsewhere, TakeMouseByClick handles a freed cursor. Both
 * use IsRoundOver to give way to the results.
 */
#include "game/hud/touch/LocalPlayerInput.h"

#include "engine/core/Device.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/input/Input.h"
#include "engine/input/KeyCode.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/UiManager.h"
#include "game/backend/account/PfBridge.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/hud/results/NetDisconnectEventListener.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/player/control/InputManager_Wrapper.h"

#include <algorithm>
#include <iterator>

namespace
{

bool IsRoundOver()
{
	// No current mode counts as a round that is not over.
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return mode != nullptr && mode->IsRoundOver();
}

// Captures the mouse again by a click outside all buttons after the player has freed it with Escape. Meanwhile a note
// tells them how.
engine::Task TakeMouseByClick(engine::Ref<InputSystem::InputManager> inInput)
{
	constexpr const char* SCREENS[] = {ElementNamesHUD::SelectCharacter, ElementNamesHUD::SelectCharacter2,
	                                   ElementNamesHUD::TutorialPopUp, ElementNamesHUD::EndScreen,
	                                   // Otherwise a shot in the moment of a disconnection would hide the mouse.
	                                   PfBridge::DefaultErrorMessageTemplate,
	                                   NetDisconnectEventListener::InactivityTemplateName};
	engine::SceneObject& note = *engine::Template::Load("HUD/FreeMouse").Instantiate();
	note.SurviveSceneLoads();
	bool wasHeld = false; // cursor was locked since the last such screen
	while (true)
	{
		const bool isPlaying = PlayerGameData::CurrentClient() != nullptr &&
		                       std::none_of(std::begin(SCREENS), std::end(SCREENS), &engine::UiManager::IsVisible);
		const bool isFree = isPlaying && !engine::Input::IsCursorLocked();
		// Set by a locked cursor and kept while it is free, but cleared by any screen listed above
		// or when the client is gone. So the note appears after Escape, yet when such a screen
		// closes and leaves the cursor free, it stays hidden until the cursor has been locked
		// once.
		wasHeld = isPlaying && (wasHeld || !isFree);
		note.SetActive(isFree && wasHeld && !IsRoundOver()); // the results are in its place
		if (isFree && engine::Input::WentDown(engine::KeyCode::MouseLeft) &&
		    engine::EventSystem::FindAt(engine::Input::MousePosition()) == nullptr)
		{
			engine::Input::SetCursorLocked(true);
			// Hidden here because the loop below may wait for many frames before the note is
			// updated again.
			note.SetActive(false);
			// This click must not fire a shot.
			inInput->BlockShootingWithoutHidingButtons(true, *inInput);
			while (engine::Input::IsHeld(engine::KeyCode::MouseLeft))
			{
				co_await engine::NextFrame();
			}
			inInput->BlockShootingWithoutHidingButtons(false, *inInput);
		}
		co_await engine::NextFrame();
	}
}

} // namespace

engine::Task ShowTouchControls()
{
	engine::Ref<engine::SceneObject> controls;
	while (true)
	{
		const bool isPlaying = PlayerGameData::CurrentClient() != nullptr;
		// The null check limits this to one set of controls; clearing the reference after Destroy
		// lets the next client get a new one.
		if (isPlaying && !controls)
		{
			controls = engine::Template::Load("HUD/TouchControls").Instantiate();
		}
		else if (!isPlaying && controls)
		{
			controls->Destroy();
			controls = nullptr;
		}
		if (controls)
		{
			// Only the canvas is switched off, so the controls stay in existence and need not be
			// created again.
			controls->Find("Controls")->GetComponent<engine::Canvas>()->SetEnabled(!IsRoundOver());
		}
		co_await engine::NextFrame();
	}
}

void AddLocalPlayerInput()
{
	engine::SceneObject& hands = engine::SceneObject::Create("Hands");
	hands.SurviveSceneLoads();
	auto& input = hands.AddComponent<InputSystem::InputManager_Wrapper>();
	input.StartTask(engine::Device::IsMobile() ? ShowTouchControls() : TakeMouseByClick(input));
	engine::Template::Load("UI/FocusFrame").Instantiate()->SurviveSceneLoads();
}
