#pragma once

#include "engine/core/Template.h"
#include "game/core/scene/Singleton.h"

#include <string>

// Loads all that the menus need of the backend: asks for everything at once, waits for the answers, and opens the menu,
// or the next match for those who want to play on. A load that fails or takes too long ends with one message.
class GameController final : public Singleton<GameController>
{
public:
	static inline bool IsDataLoaded = false;

	static void LoadFullData();
	void StartNewMatch();
	static void LoadNonCriticalData() {}

	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override;
	static void Describe(engine::TypeDescription& outType);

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

	static inline int _dataToLoad = 0; // requests without an answer, and those that have failed
	static inline int _dataFailed = 0;
	bool m_IsFinished = false;
};

// Makes room for the menus: the match before may have left things behind.
class FirstLoading final : public engine::Component
{
public:
	void HandleStarted() override;
};

// Where the title's settings could be overruled. Nothing does that.
class HandleRemoteSettings final : public engine::Component
{
public:
	static void TryRemoteSettings() {}
	static bool CheckFinished() { return true; }
};
