#pragma once

#include "engine/maths/Vector.h"

#include <string>

class ScriptedInput;

// UI automation for UI tests and scripted players: finds the elements of a screen by the paths of their objects, and
// adds clicks and drags on them to a ScriptedInput, which still has to be played.
class UiDriver
{
public:
	enum class Device
	{
		Mouse,
		Finger
	};

	explicit UiDriver(ScriptedInput& outScript, Device inDevice = Device::Mouse)
	    : m_Script(outScript), m_Device(inDevice)
	{
	}

	// Returns a point of the element on the screen. inPart is relative: 0 is the left or lower edge, 1 the right or
	// upper one. False if the element isn't visible.
	static bool FindPosition(const std::string& inPath, engine::Vector2& outPlace,
	                         engine::Vector2 inPart = {0.5f, 0.5f});

	// These return false if the element isn't visible.
	bool Click(const std::string& inPath, engine::Vector2 inPart = {0.5f, 0.5f}) const;
	bool Drag(const std::string& inPath, engine::Vector2 inTo, engine::Vector2 inPart = {0.5f, 0.5f}) const;

private:
	ScriptedInput& m_Script;
	Device m_Device;
};
