#pragma once

#include "game/net/schema/EventListeners.h"

#include <filesystem>
#include <optional>
#include <string>

// Ends the server process after its one match; the host's service manager starts the next one. The process ends when
// all players have left, those who lost their connection have had time to rejoin, and the backend has the results.
// Players who stay after the match delay it by a minute at most.
class ServerLifetime final : public GlobalEventListener
{
public:
	// Drain mode: while this file exists, a server without players exits.
	static void SetClosedFile(std::string inFile) { s_ClosedFile = std::move(inFile); }
	// Quits if the drain file exists. For a server that runs no frames yet.
	static void QuitIfClosed();
	// The program's file. On a machine with a drain file, a server without players also exits after an update has
	// replaced the program. Otherwise it would reject all updated clients, and matchmaking would go on sending them.
	static void SetProgram(const std::filesystem::path& inFile);

	void SceneLoadLocalDone(const std::string& inScene) override;
	void HandleUpdate() override;

private:
	static void EndBecause(const char* inReason);
	void ExitIfDrained();
	static bool IsClosed();
	// Returns nullptr while the server can go on.
	const char* ReasonToEnd();

	static inline std::string s_ClosedFile;
	static inline std::filesystem::path s_Program;
	static inline std::filesystem::file_time_type s_ProgramTime;

	bool m_HasMatchBegun = false;
	// Game times.
	double m_LastSeen = 0.0; // when a player was last connected
	std::optional<double> m_MatchEnd;
	std::optional<double> m_Closed;
	const char* m_EndReason = nullptr; // set once the lobby is closed
};
