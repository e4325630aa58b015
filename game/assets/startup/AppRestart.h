#pragma once

// Starts the program again with its first scene; once, however often it is asked, until that has come so far that
// another restart would help.
class AppRestart
{
public:
	static void RestarApp();
	static void ClearAlreadyLoading() { _alreadyLoading = false; }
	static bool IsRestarting() { return _alreadyLoading; }

private:
	static inline bool _alreadyLoading = false;
};
