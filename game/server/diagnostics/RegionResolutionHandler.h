#pragma once

#include "engine/core/Component.h"

#include <string>

// Asks a web service in which region this machine stands; matchmaking brings players to the servers of theirs.
class RegionResolutionHandler final : public engine::Component
{
public:
	void HandleStarted() override;

	// "EUWest"; no page of a hotel's network.
	static bool IsPlausible(const std::string& inRegion);

	// For any component to run; an empty address stands for the backend's own. Without both the region stays as it is.
	static engine::Task Resolve(std::string inUrl);

	static void Describe(engine::TypeDescription& outType);

private:
	std::string m_ResolutionUrl;
};
