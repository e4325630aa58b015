#pragma once

#include <SDL2/SDL.h>

#include <array>

namespace engine
{

class InputFeed;

// Tells the game of the gamepads that SDL hears of.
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
	void TellOfGamepad(int inGamepad, InputFeed& outFeed) const;
	void RemoveGamepad(int inGamepad, InputFeed& outFeed);
	void HandleStick(const SDL_ControllerAxisEvent& inEvent, InputFeed& outFeed);
	void HandlePad(int inGamepad, SDL_GameControllerButton inButton, bool inIsDown, InputFeed& outFeed);
	// 1 for the first one, 0 for one that is not known.
	int Find(SDL_JoystickID inId) const;

	std::array<SDL_GameController*, 8> m_Gamepads{};
	std::array<float, 2> m_Triggers{}; // they share an axis
	std::array<int, 4> m_Pad{};        // up, down, left, right of the first gamepad
};

} // namespace engine
