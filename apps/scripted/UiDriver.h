#pragma once

#include "engine/maths/Vector.h"

#include <string>

namespace engine
{
class ScriptedInput;
}

// Finds the elements of a screen by the paths of their objects, and does to them what a player does with his mouse or
// his finger. The script still has to be played.
class UiDriver
{
public:
	enum class Device
	{
		Mouse,
		Finger
	};

	explicit UiDriver(engine::ScriptedInput& outScript, Device inDevice = Device::Mouse)
	    : m_Script(outScript), m_Device(inDevice)
	{
	}

	// A point of the element on the screen; 0 is its left and lower edge, 1 the others. False when it can't be seen.
	static bool FindPosition(const std::string& inPath, engine::Vector2& outPlace,
	                         engine::Vector2 inPart = {0.5f, 0.5f});

	// False when nobody could do that.
	bool Click(const std::string& inPath, engine::Vector2 inPart = {0.5f, 0.5f}) const;
	bool Drag(const std::string& inPath, engine::Vector2 inTo, engine::Vector2 inPart = {0.5f, 0.5f}) const;

private:
	engine::ScriptedInput& m_Script;
	Device m_Device;
};
