#pragma once

#include "engine/core/Component.h"

#include <string>

struct DeveloperMenuHolder;

// A panel over the main menu on which a developer chooses what his match is like. Its scene names the controls; what he
// chose stays until the program ends.
class DeveloperMenu final : public engine::Component
{
public:
	// As the controls say; reading them also keeps the choice about recording the screen.
	DeveloperMenuHolder ReadHolder() const;
	void SetHolder(const DeveloperMenuHolder& inHolder);

	void ButtonLaunchOnClick();
	void ButtonExitOnClick();
	void OnMenuLeave();
	static void AssignRevisionAndPlayFabString();

	void HandleCreated() override;
};

// The way there. Builds for players don't have it.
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
	// The other way round each time; hidden at first.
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

// For menus that start a match by themselves; none does today.
class AutomaticGameStarter final : public engine::Component
{
public:
	void HandleStarted() override;
};
