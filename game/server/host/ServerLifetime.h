#pragma once

#include "game/net/schema/EventListeners.h"

#include <filesystem>
#include <optional>
#include <string>

// A server process serves one match: it ends when that has begun and everybody has left, and whoever lost his
// connection has had time to come back, and the backend has the results. Those who stay after the match hold it up for
// a minute only. The host's service manager starts the next one.
class ServerLifetime final : public GlobalEventListener
{
public:
	// As long as this file is there, the host wants no more matches here: a server without players ends.
	static void SetClosedFile(std::string inFile) { s_ClosedFile = std::move(inFile); }
	// Where the program stands. On a machine that can be closed, a server without players also ends when another file
	// has come there: it would turn away everybody who has updated, and matchmaking would go on sending them.
	static void SetProgram(const std::filesystem::path& inFile);

	void SceneLoadLocalDone(const std::string& inScene) override;
	void HandleUpdate() override;

private:
	void EndBecause(const char* inReason);
	void EndWhenUnwanted();
	// None as long as it may go on.
	const char* ReasonToEnd();

	static inline std::string s_ClosedFile;
	static inline std::filesystem::path s_Program;
	static inline std::filesystem::file_time_type s_ProgramTime;

	bool m_HasMatchBegun = false;
	// Game times.
	double m_LastSeen = 0.0; // when somebody was there
	std::optional<double> m_MatchEnd;
	std::optional<double> m_Replaced; // the program, for the last time
	std::optional<double> m_Closed;
	const char* m_EndReason = nullptr; // once it is closed
};
