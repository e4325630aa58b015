#pragma once

#include <SDL2/SDL.h>

#include <array>
#include <set>
#include <string>

namespace engine
{

class InputFeed;

// Passes gamepad input from SDL to the game. Pressing a button on another gamepad makes that the player's.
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
	void ReportGamepad(int inGamepad, InputFeed& outFeed) const;
	// Of the player's gamepad, which is the first one.
	void ReportAxis(int inAxis, int inValue, InputFeed& outFeed);
	void ReportButton(int inButton, bool inIsDown, InputFeed& outFeed);
	bool IsHeld(int inButton) const;
	// Returns 1 for the first gamepad, and 0 for an unknown one.
	int Find(SDL_JoystickID inId) const;

	std::array<SDL_GameController*, 8> m_Gamepads{}; // the first one is the player's
	std::array<float, 2> m_Triggers{};               // they share an axis
	std::array<int, 4> m_Pad{};                      // up, down, left, right
	std::set<std::string> m_Unknown;
};

} // namespace engine
