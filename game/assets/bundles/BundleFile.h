#pragma once

#include "engine/core/Task.h"

#include <string>

// Content of a bundle file, read from the data folder or downloaded.
struct BundleFile
{
	std::string Content;
	std::string Error; // empty on success
	bool HasTimedOut = false;

	static engine::TaskOf<BundleFile> Read(std::string inPath, double inSeconds);
};

// Stores the versions of fetched bundles, and caches downloaded ones on disk. Files in the data folder are used in
// place.
class BundleCache
{
public:
	static bool IsReady() { return true; }
	static bool IsCached(const std::string& inPath, int inVersion);
	static engine::TaskOf<BundleFile> LoadFromCacheOrDownload(std::string inPath, int inVersion, double inSeconds);
};
