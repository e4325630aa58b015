#pragma once

#include "engine/core/Task.h"

#include <optional>
#include <string>
#include <vector>

class JsonMembers;

// Manifest of the asset bundles, which hold the resources that aren't part of the program's own data.
struct AssetBundlesList
{
	struct AssetBundleHolder
	{
		std::string m_Name; // file name
		float m_Size = 0.0f;
		int m_Version = 0;

		void Members(JsonMembers& ioMembers);
	};

	static constexpr const char* AssetbundleslistFile = "AssetBundlesList.txt";

	std::string m_BuildType;
	std::string m_PlayFabTitleID;
	int m_Version = 0;
	std::vector<AssetBundleHolder> m_AssetBundleHolders;

	std::string ToJson() const;
	static AssetBundlesList FromJson(const std::string& inText);

	void Members(JsonMembers& ioMembers);
};

// Short form of the manifest for the tools that create it. Its JSON is only the version.
struct AssetBundlesListPlatform
{
	std::string m_BuildType;
	std::string m_PlayFabTitleID;
	int m_Version = 0;

	AssetBundlesListPlatform() = default;
	explicit AssetBundlesListPlatform(const AssetBundlesList& inList)
	    : m_BuildType(inList.m_BuildType), m_PlayFabTitleID(inList.m_PlayFabTitleID), m_Version(inList.m_Version)
	{
	}

	std::string ToJson() const { return std::to_string(m_Version); }
	static AssetBundlesListPlatform FromJson(const std::string& inText);
	std::string GetFilePath() const { return GetFilePath(m_BuildType); }
	static std::string GetFilePath(std::string inBuildType);
};

// Loads the manifest and looks up bundles in it.
class AssetBundlesListManager
{
public:
	static inline std::optional<AssetBundlesList> m_AssetBundlesList; // empty until it is loaded

	// Whether this build ships with a manifest.
	static bool Init();
	static std::string GetFullAssetPath(const std::string& inBundleName);
	// Returns 0 if the bundle isn't listed.
	static int GetVersion(const std::string& inBundleName);
	// On failure, shows an error and keeps the old manifest.
	static engine::Task LoadBundleList();
};
