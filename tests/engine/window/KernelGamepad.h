#pragma once

#include <linux/input.h>

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Which of a gamepad's buttons and axes are what, as Linux's driver calls them; `evtest` lists those of a real one.
struct GamepadLayout
{
	std::array<int, 10> Buttons;    // A, B, X, Y, the shoulders, back, start, the sticks
	std::vector<int> Others;        // buttons that the game has no use for
	std::array<int, 4> Sticks;      // the left one's axes, the right one's
	std::array<int, 2> SticksReach; // left to right, upper to lower end; they rest in the middle
	std::array<int, 2> Triggers;    // axes, or buttons
	int TriggersReach = 1;          // they rest at 0
};

// A gamepad below SDL, which takes it for a real one: SDL's own list and its own guesses then say what its buttons do.
// There is one at a time, and SDL finds it as it starts.
class KernelGamepad
{
public:
	KernelGamepad(const char* inName, const input_id& inId, const GamepadLayout& inLayout);
	~KernelGamepad();
	KernelGamepad(const KernelGamepad&) = delete;
	KernelGamepad& operator=(const KernelGamepad&) = delete;

	// A button's or an axis's number, and its new value.
	void Tell(int inType, int inNumber, int inValue) const;

	// What the kernel would say about this file, if it is the gamepad's.
	bool Has(int inFile) const;
	int Answer(unsigned long inQuestion, void* outAnswer) const;

private:
	void AddButton(int inButton);
	void AddAxis(int inAxis, int inFrom, int inTo, int inRest);
	void AddBit(unsigned long inQuestion, int inBit);

	std::array<int, 2> m_Pipe{};
	std::map<unsigned long, std::vector<std::uint8_t>> m_Answers; // by the question's number
};
