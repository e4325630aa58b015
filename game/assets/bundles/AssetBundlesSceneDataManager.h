#pragma once

#include "game/assets/bundles/AssetBundlesManager.h"
#include "game/core/scene/ComponentSingleton.h"

namespace engine
{
class AudioClip;
class AudioSource;
class Material;
class Texture;
template <class Record>
class RecordDescription;
} // namespace engine

// Loads the large assets that a level's scene file omits: lightmaps, then textures, then sounds, one by one. Code that
// needs them waits for `m_IsLoaded`. Not every scene has this component.
class AssetBundlesSceneDataManager final : public Singletons::ComponentSingleton<AssetBundlesSceneDataManager>
{
public:
	struct BaseDataHolder
	{
		std::string m_BundleName;
	};
	struct LightmapBundleDataHolder : BaseDataHolder
	{
		int m_LightmapIndex = -1;     // index in the scene's lightmap list
		bool m_IsDirectional = false; // loaded, but not used for rendering

		static void Describe(engine::RecordDescription<LightmapBundleDataHolder>& outRecord);
	};
	struct MaterialAndShaderInfoHolder
	{
		std::shared_ptr<engine::Material> m_Material;
		std::string m_PropertyName;

		static void Describe(engine::RecordDescription<MaterialAndShaderInfoHolder>& outRecord);
	};
	struct TextureBundleDataHolder : BaseDataHolder
	{
		bool m_IsNormalMap = false;
		std::vector<MaterialAndShaderInfoHolder> m_MaterialAndShaderInfo;

		static void Describe(engine::RecordDescription<TextureBundleDataHolder>& outRecord);
	};
	struct AudioSourceDataHolder : BaseDataHolder
	{
		std::vector<engine::Ref<engine::AudioSource>> m_AudioSource;

		static void Describe(engine::RecordDescription<AudioSourceDataHolder>& outRecord);
	};

	bool m_IsLoaded = false;

	void HandleStarted() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task LoadAssetBundles();
	engine::Task LoadLightmaps(bool inIsHighQuality);
	engine::Task LoadTextures(bool inIsHighQuality);
	engine::Task LoadAudioClips();
	template <class Asset, class Apply>
	engine::Task Load(int inPriority, std::string inBundleName, Apply inApply);

	static void OnAssetBundleLoadedForLightmap(const LightmapBundleDataHolder& inEntry,
	                                           std::shared_ptr<engine::Texture> inTexture);
	static void OnAssetBundleLoadedForTexture(const std::vector<MaterialAndShaderInfoHolder>& inMaterials,
	                                          const std::shared_ptr<engine::Texture>& inTexture);
	static void OnAssetBundleLoadedForAudioClip(const std::vector<engine::Ref<engine::AudioSource>>& inSources,
	                                            const std::shared_ptr<engine::AudioClip>& inClip);

	std::vector<LightmapBundleDataHolder> m_LightmapBundles;
	std::vector<TextureBundleDataHolder> m_TextureBundles;
	std::vector<AudioSourceDataHolder> m_AudioClipBundles;
	std::vector<std::shared_ptr<ResourceHolderBase>> m_Resources; // keep the assets loaded
};
