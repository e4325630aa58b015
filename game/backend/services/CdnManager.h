#pragma once

#include "engine/core/Component.h"

#include <string>

// Loads texts that were changed since this build: from the preferences if those are up to date, otherwise from the CDN.
// Starts once the title data is loaded, and again after a change of the language.
class CdnManager final : public engine::Component
{
public:
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void DownloadTextFromCdn(const std::string& inKey);
	engine::Task GetFileFromUrl(std::string inPreauthorizedUrl, std::string inKey);
};
