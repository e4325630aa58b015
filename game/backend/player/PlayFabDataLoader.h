#pragma once

#include "engine/core/Component.h"

#include <string>

// Loads the backend data that a match server needs: catalogues, title data and random tables. Repeats the load if a
// part of it fails. Without a backend, the server uses the game's built-in data.
class PlayFabDataLoader final : public engine::Component
{
public:
	static bool IsDataLoaded() { return s_IsDataLoaded; }
	static void LoadFullData();

	void HandleEnabled() override;
	void HandleStarted() override;

private:
	void PfDataReceived(std::string inWhat);
	void PfDataFailed(std::string inWhat);
	void FinishPfDataReceived();
	engine::Task LoadAgain();

	static inline bool s_IsDataLoaded = false;
	static inline int _dataToLoad = 0;
	static inline bool s_HasFailed = false; // a request of this load
};
