#pragma once

#include "game/net/schema/EventListeners.h"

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

	void SceneLoadLocalDone(const std::string& inScene) override;
	void HandleUpdate() override;

private:
	void EndBecause(const char* inReason);
	void EndWhenClosed();

	static inline std::string s_ClosedFile;

	bool m_HasMatchBegun = false;
	// Game times.
	double m_LastSeen = 0.0; // when somebody was there
	std::optional<double> m_MatchEnd;
	std::optional<double> m_Closed;
};
