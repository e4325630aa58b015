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

// Catalogue of the game's large assets, by list and name, with a file for each quality level. Stored as
// DATA/PATH.assets.
class AssetManagerData
{
public:
	// Path in an editor project. The game has no editor.
	static constexpr const char* ASSET_MANAGER_DATA_PATH = "Assets/!Assets/AssetManagerData.asset";

	// The names are also the first folder of the assets' paths.
	enum class AssetType
	{
		Characters,
		Weapons,
		Abilities,
		SceneObjects,
		LightMaps,
		NormalMaps
	};
	// Lower values load first. Those in between have no names.
	enum class Priority
	{
		Urgent = 0,
		High = 1,
		Bodies = 2, // must be visible before they shoot the player
		Abilities = 4,
		Weapons = 5,
		OthersThings = 6, // their equipment; the player's own weapon comes first
		Low = 10
	};
	enum class EngineAssetType
	{
		AssetBundle, // a separate file
		Resource     // built-in
	};

	struct Dependency
	{
		AssetType m_AssetType = AssetType::Characters;
		std::string m_AssetName; // file name

		static void Describe(engine::RecordDescription<Dependency>& outRecord);
	};
	struct AssetFileHolder
	{
		std::string m_AssetFile; // empty if this quality doesn't exist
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
		// Whether every built-in template in the list's folder is also an asset, under its file name.
		bool m_TakesFolder = false;
		std::vector<AssetHolder> m_AssetHolderList;

		// Returns nullptr if there is no such asset.
		const AssetHolder* Find(const std::string& inName) const;

		static void Describe(engine::RecordDescription<AssetHolderList>& outRecord);
	};

	// Both in the order of `AssetType`.
	std::vector<AssetHolderList> m_AllAssetBundlesList;
	std::vector<AssetHolderList> m_AllResourcesList;

	// Returns nullptr if there is no such list.
	const AssetHolderList* FindList(EngineAssetType inStore, AssetType inType) const;

	static std::shared_ptr<AssetManagerData> LoadResource(const std::string& inPath);
	static void Describe(engine::RecordDescription<AssetManagerData>& outRecord);
};

// The type that `LoadResource` creates.
class AssetManagerData_Wrapper final : public AssetManagerData
{
};

} // namespace Fetchwell::AssetLoading
