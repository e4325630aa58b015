#pragma once

#include "engine/core/Task.h"

#include <optional>
#include <string>
#include <vector>

class JsonMembers;

// Which files bring the resources that are not part of the program's own data.
struct AssetBundlesList
{
	struct AssetBundleHolder
	{
		std::string m_Name; // of the file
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

// The same in short, for the tools that make the lists. Its text is the version alone.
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

class AssetBundlesListManager
{
public:
	static inline std::optional<AssetBundlesList> m_AssetBundlesList; // none until it is read

	// Whether this build comes with a list.
	static bool Init();
	static std::string GetFullAssetPath(const std::string& inBundleName);
	// 0 for a bundle that is not listed.
	static int GetVersion(const std::string& inBundleName);
	// A failure is shown to the player, and the old list stays.
	static engine::Task LoadBundleList();
};
