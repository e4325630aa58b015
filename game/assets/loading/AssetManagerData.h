#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace engine
{
class ValueSource;
template <class Record>
class RecordDescription;
} // namespace engine

namespace Fetchwell::AssetLoading
{

// The large assets of the game, by list and name, with the file that holds each at every quality. Stored as
// DATA/PATH.assets.
class AssetManagerData
{
public:
	// Where an editor would keep it; the game has none.
	static constexpr const char* ASSET_MANAGER_DATA_PATH = "Assets/!Assets/AssetManagerData.asset";

	// Lists are also the first folders of their assets' paths.
	enum class AssetType
	{
		Characters,
		Weapons,
		Abilities,
		SceneObjects,
		LightMaps,
		NormalMaps
	};
	// Lower ones are served first; those in between have no names.
	enum class Priority
	{
		Urgent = 0,
		High = 1,
		Bodies = 2, // bots shoot at whoever comes into a round, and he has to see them
		Abilities = 4,
		Weapons = 5,
		OthersThings = 6, // what they wear and hold; his own gun comes first
		Low = 10
	};
	enum class EngineAssetType
	{
		AssetBundle, // a file of its own
		Resource     // built in
	};

	struct Dependency
	{
		AssetType m_AssetType = AssetType::Characters;
		std::string m_AssetName; // of its file

		static void Describe(engine::RecordDescription<Dependency>& outRecord);
	};
	struct AssetFileHolder
	{
		std::string m_AssetFile; // empty: there is none of this quality
		std::vector<Dependency> m_Dependencies;

		static void Describe(engine::RecordDescription<AssetFileHolder>& outRecord);
	};
	struct AssetHolder
	{
		std::string m_AssetName;
		std::array<AssetFileHolder, 4> m_AssetFiles; // from low to ultra quality

		static void Describe(engine::RecordDescription<AssetHolder>& outRecord);
	};
	struct AssetHolderList
	{
		AssetType m_AssetType = AssetType::Characters;
		// Every built-in template of the list's folder is an asset of that name, besides those that are listed.
		bool m_TakesFolder = false;
		std::vector<AssetHolder> m_AssetHolderList;

		// None without such an asset.
		const AssetHolder* Find(const std::string& inName) const;

		static void Describe(engine::RecordDescription<AssetHolderList>& outRecord);
	};

	// Both in the order of `AssetType`.
	std::vector<AssetHolderList> m_AllAssetBundlesList;
	std::vector<AssetHolderList> m_AllResourcesList;

	// The list of that type, or none.
	const AssetHolderList* FindList(EngineAssetType inStore, AssetType inType) const;

	static std::shared_ptr<AssetManagerData> LoadResource(const std::string& inPath);
	static void Describe(engine::RecordDescription<AssetManagerData>& outRecord);
};

// What the game's own lists are.
class AssetManagerData_Wrapper final : public AssetManagerData
{
};

} // namespace Fetchwell::AssetLoading
