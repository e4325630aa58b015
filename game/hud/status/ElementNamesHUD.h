#pragma once

#include <string_view>

namespace engine
{
class Component;
}

// Names of the match's HUD elements, by which the UI manager shows and hides them.
struct ElementNamesHUD
{
	static constexpr const char* HUD = "HUD";
	static constexpr const char* HUDObjective = "HUDObjective";
	static constexpr const char* SelectCharacter = "SelectCharacter";
	static constexpr const char* SelectCharacter2 = "SelectCharacter2";
	static constexpr const char* Notification = "Notification";
	static constexpr const char* Log = "Log";
	static constexpr const char* ExtraAmmo = "ExtraAmmo";
	static constexpr const char* Jammer = "Jammer";
	static constexpr const char* HUDHeal = "HUDHeal";
	static constexpr const char* Respawn = "Respawn";
	static constexpr const char* FirstRoundEnd = "FirstRoundEnd";
	static constexpr const char* SecondRoundEnd = "SecondRoundEnd";
	static constexpr const char* EndScreen = "EndScreen";
	static constexpr const char* Background = "Background";
	static constexpr const char* MapBackground = "MapBackground";
	static constexpr const char* MostValuablePlayer = "MostValuablePlayer";
	static constexpr const char* RoundEndPose = "RoundEndPose";
	static constexpr const char* FinalResult = "FinalResult";
	static constexpr const char* StatsInfo = "StatsInfo";
	static constexpr const char* TutorialPopUp = "TutorialPopUp";
	static constexpr const char* TutorialPopUpMessage = "TutorialPopUpMessage";
	static constexpr const char* TutorialMoveAim = "TutorialMoveAim";
	static constexpr const char* LobbyLoading = "LobbyLoading";

	// Hides the element with its animation if inInside, a component inside the element, is on the screen. Otherwise
	// hides it immediately: the animation would be invisible, and the element would appear again together with its
	// parent.
	static void Hide(std::string_view inName, const engine::Component* inInside);
	// Whether the player is choosing a character. Players who join late do so while the others play.
	static bool IsSelectingCharacter();
	// Does nothing after a round, or while the player chooses a character: the message would cover the results or the
	// characters.
	static void ShowInRound(std::string_view inName);
};
