#pragma once

#include "engine/web/WebRequest.h"

// Which of the backend's titles serves this build. Only players and servers of the same title are brought together, so
// both ask for it when they start.
class BuildTitle
{
public:
	// To the present backend.
	static engine::WebRequestOptions Question();
	// Without a good answer the configured title stays.
	static void Use(const engine::WebResponse& inResponse);
};
