#pragma once

#include "engine/core/Component.h"

#include <string>

// Asks a web service for the region of this machine. Matchmaking sends players to servers of their region.
class RegionResolutionHandler final : public engine::Component
{
public:
	void HandleStarted() override;

	// Accepts names like "EUWest", but not the login page of a hotel network.
	static bool IsPlausible(const std::string& inRegion);

	// Any component can run it. An empty address stands for the backend's own. Without a backend the region stays as it
	// is.
	static engine::Task Resolve(std::string inUrl);

	static void Describe(engine::TypeDescription& outType);

private:
	std::string m_ResolutionUrl;
};
