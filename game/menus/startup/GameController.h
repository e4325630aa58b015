#pragma once

#include "engine/core/Template.h"
#include "game/core/scene/Singleton.h"

#include <string>

// Loads all backend data that the menus need with parallel requests. Then opens the menu, or starts the next match for
// players who want to continue. Shows a single error if a request fails or loading takes too long.
class GameController final : public Singleton<GameController>
{
public:
	static inline bool IsDataLoaded = false;

	static void LoadFullData();
	void StartNewMatch();

	void HandleEnabled() override;
	void HandleStarted() override;
	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	static void LoadNonCriticalData() {}

private:
	void PfDataReceived(std::string inWhat);
	void PfDataFailed(std::string inWhat);
	void CheckData();
	engine::Task StartInitializeItemPrototypes();
	engine::Task LimitTime();
	void FinishPfDataReceived();
	engine::Task ActivateEventSystem();
	void OnLevelFinishedLoading(const std::string& inScene);

	engine::Template m_AudioTemplate;
	engine::Template RemoteSettingsTemplate;

	static inline int _dataToLoad = 0; // requests without a successful response, including failed ones
	static inline int _dataFailed = 0;
	bool m_IsFinished = false;
};

// Cleans up after a previous match before the menus load.
class FirstLoading final : public engine::Component
{
public:
	void HandleStarted() override;
};

// Placeholder for remote overrides of the title's settings. Does nothing.
class HandleRemoteSettings final : public engine::Component
{
public:
	static void TryRemoteSettings() {}

	// --- Not called yet ---
	static bool CheckFinished() { return true; }
};
