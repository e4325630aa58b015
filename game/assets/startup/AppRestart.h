#pragma once

// Restarts the game by loading its first scene. Ignores further calls until `ClearAlreadyLoading`.
class AppRestart
{
public:
	static void RestarApp();
	static void ClearAlreadyLoading() { _alreadyLoading = false; }
	static bool IsRestarting() { return _alreadyLoading; }

private:
	static inline bool _alreadyLoading = false;
};
