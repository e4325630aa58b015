#pragma once

#include "engine/core/Component.h"

#include <string>

struct DeveloperMenuHolder;

// Developer menu, shown over the main menu: options for the next match. Finds its controls by name in the scene. The
// choices last until the program ends.
class DeveloperMenu final : public engine::Component
{
public:
	// Reads the choices from the controls. Also saves the setting for screen recording.
	DeveloperMenuHolder ReadHolder() const;
	void SetHolder(const DeveloperMenuHolder& inHolder);

	void ButtonLaunchOnClick();
	void ButtonExitOnClick();
	void OnMenuLeave();
	static void AssignRevisionAndPlayFabString();

	void HandleCreated() override;
	void HandleDestroyed() override;

private:
	void HandleBack();
};

// Opens the developer menu. Hidden in release builds.
class DeveloperMenuLoadingManager final : public engine::Component
{
public:
	void ShowDeveloperMenu();

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);
};

// Shows and hides the developers' buttons in the menus.
class CheatButtonsActivator final : public engine::Component
{
public:
	// Toggles the buttons; the first call hides them.
	void SetActive();
	void Tap();

	void HandleEnabled() override { SetActive(); }
	void HandleDisabled() override { areActive = false; }

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<engine::SceneObject>> CheatsToHide;
	bool areActive = false;
	int taps = 0;
	bool isCounting = false;
	float timeCounter = 0.0f;
	float maxTime = 1.5f;
};
