#include "game/assets/bundles/BundleFile.h"

#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/web/WebRequest.h"
#include "game/core/data/Hashing.h"

#include <fstream>
#include <sstream>

namespace
{

bool IsWebAddress(const std::string& inPath)
{
	return inPath.starts_with("https://") || inPath.starts_with("http://");
}

std::string CacheKey(const std::string& inPath)
{
	return "Bundle_" + inPath;
}

std::string CachedFile(const std::string& inPath)
{
	return "bundles/" + Hashing::Sha256(inPath);
}

BundleFile ReadLocal(const std::string& inPath)
{
	BundleFile file;
	std::ifstream stream(inPath, std::ios::binary);
	std::ostringstream content;
	content << stream.rdbuf();
	file.Content = content.str();
	file.Error = stream ? "" : "Can't read the file " + inPath;
	return file;
}

} // namespace

engine::TaskOf<BundleFile> BundleFile::Read(std::string inPath, double inSeconds)
{
	if (!IsWebAddress(inPath))
	{
		co_await engine::NextFrame();
		co_return ReadLocal(inPath);
	}
	constexpr int HTTP_OK = 200;
	const double end = engine::Time::Real() + inSeconds;
	engine::WebRequestOptions options;
	options.Url = inPath;
	options.TimeLimit = inSeconds;
	engine::WebRequest request(options);
	co_await request;
	const engine::WebResponse& response = request.Answer();
	BundleFile file;
	file.HasTimedOut = !response.Error.empty() && engine::Time::Real() >= end;
	file.Error = !response.Error.empty()      ? response.Error
	             : response.Status == HTTP_OK ? std::string()
	                                          : "status " + std::to_string(response.Status);
	file.Content = response.Text;
	co_return file;
}

bool BundleCache::IsCached(const std::string& inPath, int inVersion)
{
	return engine::Preferences::Has(CacheKey(inPath)) && engine::Preferences::Number(CacheKey(inPath)) == inVersion;
}

engine::TaskOf<BundleFile> BundleCache::LoadFromCacheOrDownload(std::string inPath, int inVersion, double inSeconds)
{
	if (IsCached(inPath, inVersion) && IsWebAddress(inPath))
	{
		if (const std::optional<std::string> content = engine::Storage::Read(CachedFile(inPath)))
		{
			co_await engine::NextFrame();
			BundleFile cached;
			cached.Content = *content;
			co_return cached;
		}
	}
	const BundleFile file = co_await BundleFile::Read(inPath, inSeconds);
	// If the disk is full, the cache may still hold an older file, which must not count as this version.
	if (file.Error.empty() && (!IsWebAddress(inPath) || engine::Storage::Write(CachedFile(inPath), file.Content)))
	{
		engine::Preferences::SetNumber(CacheKey(inPath), inVersion);
	}
	co_return file;
}
