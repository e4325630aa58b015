#pragma once

#include <string_view>

namespace engine
{
class Component;
}

// The parts of a match's display that the UI manager shows and hides by name.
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

	// With its animation when the component, which stands in it, is on the screen. Otherwise at once: nobody would see
	// the animation, and the element would appear again with whatever stands above it.
	static void Hide(std::string_view inName, const engine::Component* inInside);
	// Whether the player chooses a character. Whoever comes late does so while the others play.
	static bool IsChoosing();
	// Unless the round is over, or has yet to begin for him: the message would lie over the results, or the characters.
	static void ShowInRound(std::string_view inName);
};
