#pragma once

#include <SDL2/SDL.h>

#include <array>
#include <set>
#include <string>

namespace engine
{

class InputFeed;

// Tells the game of the gamepads that SDL hears of. Whoever presses a button on another one plays with that from then
// on.
class SdlGamepads
{
public:
	SdlGamepads() = default;
	~SdlGamepads();
	SdlGamepads(const SdlGamepads&) = delete;
	SdlGamepads& operator=(const SdlGamepads&) = delete;

	void Handle(const SDL_Event& inEvent, InputFeed& outFeed);
	void Rumble(float inStrength, double inSeconds);
	bool CanRumble() const;

private:
	void ReportUnknown(int inDevice);
	void AddGamepad(int inDevice, InputFeed& outFeed);
	void RemoveGamepad(int inGamepad, InputFeed& outFeed);
	void MakeFirst(int inGamepad, InputFeed& outFeed);
	void HandleButton(const SDL_ControllerButtonEvent& inEvent, InputFeed& outFeed);
	void TellOfGamepad(int inGamepad, InputFeed& outFeed) const;
	// Of the first one.
	void TellOfAxis(int inAxis, int inValue, InputFeed& outFeed);
	void TellOfButton(int inButton, bool inIsDown, InputFeed& outFeed);
	bool IsHeld(int inButton) const;
	// 1 for the first one, 0 for one that is not known.
	int Find(SDL_JoystickID inId) const;

	std::array<SDL_GameController*, 8> m_Gamepads{}; // the first one is the player's
	std::array<float, 2> m_Triggers{};               // they share an axis
	std::array<int, 4> m_Pad{};                      // up, down, left, right
	std::set<std::string> m_Unknown;
};

} // namespace engine
