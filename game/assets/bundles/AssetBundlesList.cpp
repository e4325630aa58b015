#include "game/assets/bundles/AssetBundlesList.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "game/assets/bundles/AssetBundlesDownloader.h"
#include "game/assets/bundles/BundleFile.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>

using engine::Log;
using TextLocalization::TextBase;

namespace
{

constexpr double SECONDS_FOR_LIST = 10.0;

} // namespace

void AssetBundlesList::AssetBundleHolder::Members(JsonMembers& ioMembers)
{
	ioMembers("m_Name", m_Name);
	ioMembers("m_Size", m_Size);
	ioMembers("m_Version", m_Version);
}

void AssetBundlesList::Members(JsonMembers& ioMembers)
{
	ioMembers("m_BuildType", m_BuildType);
	ioMembers("m_PlayFabTitleID", m_PlayFabTitleID);
	ioMembers("m_Version", m_Version);
	ioMembers("m_AssetBundleHolders", m_AssetBundleHolders);
}

std::string AssetBundlesList::ToJson() const
{
	return JsonRecord::ToText(*this);
}

AssetBundlesList AssetBundlesList::FromJson(const std::string& inText)
{
	return JsonRecord::Parse<AssetBundlesList>(inText);
}

AssetBundlesListPlatform AssetBundlesListPlatform::FromJson(const std::string& inText)
{
	AssetBundlesListPlatform list;
	list.m_Version = JsonRecord::Parse<int>(inText);
	return list;
}

std::string AssetBundlesListPlatform::GetFilePath(std::string inBuildType)
{
	std::replace(inBuildType.begin(), inBuildType.end(), '/', '_');
	return "../AssetBundlesLists/" + inBuildType + ".txt";
}

bool AssetBundlesListManager::Init()
{
	if (!engine::Resources::Text("AssetBundlesList"))
	{
		Log::Information("AssetBundlesList == null");
		return false;
	}
	return true;
}

std::string AssetBundlesListManager::GetFullAssetPath(const std::string& inBundleName)
{
	return engine::Resources::DataFolder() + "/Bundles/" + inBundleName;
}

int AssetBundlesListManager::GetVersion(const std::string& inBundleName)
{
	if (!m_AssetBundlesList)
	{
		Log::Warning("AssetBundlesListManager::GetVersion(): AssetBundlesList is NULL! Returning 0!");
		return 0;
	}
	const auto& bundles = m_AssetBundlesList->m_AssetBundleHolders;
	const auto found =
	    std::find_if(bundles.begin(), bundles.end(),
	                 [&](const AssetBundlesList::AssetBundleHolder& one) { return one.m_Name == inBundleName; });
	return found != bundles.end() ? found->m_Version : 0;
}

engine::Task AssetBundlesListManager::LoadBundleList()
{
	const BundleFile file =
	    co_await BundleFile::Read(GetFullAssetPath(AssetBundlesList::AssetbundleslistFile), SECONDS_FOR_LIST);
	if (file.HasTimedOut)
	{
		Log::Warning("Download timed out.");
		AssetBundlesDownloaderError::PerformError(
		    TextBase::GetRaw(GlobalStrings::StrPrelobbyBadConnection).value_or(""));
		co_return;
	}
	std::string problem = file.Error;
	if (problem.empty())
	{
		try
		{
			m_AssetBundlesList = AssetBundlesList::FromJson(file.Content);
			co_return;
		}
		catch (const JsonError& error)
		{
			problem = error.what();
		}
	}
	const std::string message = "WWW download had an error: " + problem;
	Log::Warning(message);
	AssetBundlesDownloaderError::PerformError(message, TextBase::GetRaw("Notification_DownloadError").value_or(""));
}
