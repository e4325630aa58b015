#pragma once

#include "game/assets/loading/AssetManagerData.h"

#include "engine/core/Component.h"

#include <array>

namespace engine
{
class AudioClip;
class Material;
class Template;
class Texture;
} // namespace engine

// Records of the tools that build asset bundles. The game doesn't interpret them.
namespace Fetchwell::AssetBundleBuilder
{

enum class Platform
{
	None = 0,
	Android = 1,
	IPhonePlayer = 2,
	WindowsPlayer = 4,
	AllPlatforms = 7,
	OSXPlayer = 8
};

struct ObjectHolder
{
	std::string m_Object; // the asset's path
	std::string m_Name;
	int m_AssetSize = 0;
	std::array<std::string, 2> m_CRC;

	static void Describe(engine::RecordDescription<ObjectHolder>& outRecord);
};

struct DependencyHolder
{
	AssetLoading::AssetManagerData::AssetType m_AssetType = {};
	std::string m_Object;

	static void Describe(engine::RecordDescription<DependencyHolder>& outRecord);
};

struct AssetHolder
{
	ObjectHolder m_MainObject;
	std::vector<DependencyHolder> m_AssetHolderDependencies;
	std::vector<ObjectHolder> m_ObjectDependencies;
	Platform m_CreatedForPlatform = Platform::None;

	static void Describe(engine::RecordDescription<AssetHolder>& outRecord);
};

struct AssetHolderList
{
	AssetLoading::AssetManagerData::AssetType m_AssetType = {};
	std::vector<AssetHolder> m_AssetHolderList;

	static void Describe(engine::RecordDescription<AssetHolderList>& outRecord);
};

// Stored as DATA/PATH.builder.
struct AssetBundleBuilderData
{
	// Path in an editor project. The game has no editor.
	static constexpr const char* ASSETBUNDLE_BUILDER_DATA_PATH = "Assets/!Assets/Editor/AssetBundleBuilderData.asset";

	std::vector<AssetHolderList> m_AllAssetBundles;

	static std::shared_ptr<AssetBundleBuilderData> LoadResource(const std::string& inPath);
	static void Describe(engine::RecordDescription<AssetBundleBuilderData>& outRecord);
};

// Keeps assets loaded that nothing else in a scene references.
class AllObjectsHolder final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Template> m_SceneObjects;
	std::vector<std::shared_ptr<engine::AudioClip>> m_AudioClips;
	std::vector<std::shared_ptr<engine::Material>> m_Materials;
	std::vector<std::string> m_Shaders;
	std::vector<std::shared_ptr<engine::Texture>> m_Textures;
};

} // namespace Fetchwell::AssetBundleBuilder

namespace Fetchwell
{

struct StreamingManager
{
	enum class StreamingSector
	{
		Sector1,
		Sector2,
		Sector3,
		Sector4
	};
};

// Marks an object that belongs to one sector of a streamed level.
class StreamingObject final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	StreamingManager::StreamingSector m_Sector = StreamingManager::StreamingSector::Sector1;
};

} // namespace Fetchwell
