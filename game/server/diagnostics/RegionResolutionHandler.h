#pragma once

#include "engine/core/Component.h"

#include <string>

// Asks a web service in which region this client plays; matchmaking looks for servers there.
class RegionResolutionHandler final : public engine::Component
{
public:
	void HandleStarted() override;

	// "EUWest"; no page of a hotel's network.
	static bool IsPlausible(const std::string& inRegion);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Resolve();

	std::string m_ResolutionUrl; // without one the region stays as it is
};
