#pragma once

#include <linux/input.h>

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// The codes of a gamepad's buttons and axes in its Linux driver; `evtest` lists those of a real one.
struct GamepadLayout
{
	std::array<int, 10> Buttons;    // A, B, X, Y, the shoulders, back, start, the sticks
	std::vector<int> Others;        // buttons that the game doesn't use
	std::array<int, 4> Sticks;      // left stick, then right stick
	std::array<int, 2> SticksReach; // minimum and maximum; sticks rest in the middle
	std::array<int, 2> Triggers;    // axes, or buttons
	int TriggersReach = 1;          // maximum; triggers rest at 0
};

// Simulated evdev gamepad: replaces ioctl, so that SDL identifies and maps it like a real one. One at a time; create it
// before SDL starts.
class KernelGamepad
{
public:
	KernelGamepad(const char* inName, const input_id& inId, const GamepadLayout& inLayout);
	~KernelGamepad();
	KernelGamepad(const KernelGamepad&) = delete;
	KernelGamepad& operator=(const KernelGamepad&) = delete;

	// Sends an input event: the code of a button or an axis, and its new value.
	void Tell(int inType, int inNumber, int inValue) const;

	// Whether the file is this gamepad's. If so, Answer responds to an ioctl like the kernel.
	bool Has(int inFile) const;
	int Answer(unsigned long inQuestion, void* outAnswer) const;

private:
	void AddButton(int inButton);
	void AddAxis(int inAxis, int inFrom, int inTo, int inRest);
	void AddBit(unsigned long inQuestion, int inBit);

	std::array<int, 2> m_Pipe{};
	std::map<unsigned long, std::vector<std::uint8_t>> m_Answers; // by ioctl number
};
