#pragma once

#include "engine/core/Component.h"

#include <string>

// Brings the texts that were changed since this build: from the preferences while they hold the present table, else
// from the backend. Starts once the title data are there, and again in another language.
class CdnManager final : public engine::Component
{
public:
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void DownloadTextFromCdn(const std::string& inKey);
	engine::Task GetFileFromUrl(std::string inPreauthorizedUrl, std::string inKey);
};
