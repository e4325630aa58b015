#pragma once

#include "engine/web/WebRequest.h"

// Finds out which of the backend's titles serves this build. Matchmaking only brings together players and servers of
// the same title, so both ask for it when they start.
class BuildTitle
{
public:
	// The request to the current backend.
	static engine::WebRequestOptions Question();
	// Keeps the configured title if the response is invalid.
	static void Use(const engine::WebResponse& inResponse);
};
