#pragma once

#include "engine/core/Component.h"

#include <string>

// Loads what a match server needs of the backend: catalogues, title data and tables. What fails is loaded again. A
// server without a backend lives on the game's own data.
class PlayFabDataLoader final : public engine::Component
{
public:
	static bool IsDataLoaded() { return s_IsDataLoaded; }
	static void LoadFullData();

	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override;

private:
	void PfDataReceived(std::string inWhat);
	void PfDataFailed(std::string inWhat);
	void FinishPfDataReceived();
	engine::Task LoadAgain();

	static inline bool s_IsDataLoaded = false;
	static inline int _dataToLoad = 0;
	static inline bool s_HasFailed = false; // one of this pass
};
