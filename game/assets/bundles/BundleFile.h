#pragma once

#include "engine/core/Task.h"

#include <memory>
#include <string>

// A file of bundles, wherever it is: beside the game's data or behind a web address.
struct BundleFile
{
	std::string Content;
	std::string Error; // empty when it was read
	bool HasTimedOut = false;

	static engine::Task Read(std::string inPath, double inSeconds, std::shared_ptr<BundleFile> outFile);
};

// Remembers which bundles have been fetched, by their version. Files beside the game's data are used where they are, so
// that nothing is kept twice.
class BundleCache
{
public:
	static bool IsReady() { return true; }
	static bool IsCached(const std::string& inPath, int inVersion);
	static engine::Task LoadFromCacheOrDownload(std::string inPath, int inVersion, double inSeconds,
	                                            std::shared_ptr<BundleFile> outFile);
};
