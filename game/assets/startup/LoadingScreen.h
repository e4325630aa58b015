#pragma once

#include <string_view>

// Covers the picture while a level loads.
class LoadingScreen
{
public:
	// None while nothing is covered.
	static LoadingScreen* Instance() { return nullptr; }
	// Keeps what lies over the level visible.
	static void ActivateCamera() {}

	void SceneLoadLocalDone(std::string_view) {}
};
