#include "game/assets/bundles/AssetBundlesSceneDataManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Material.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Texture.h"
#include "game/assets/bundles/BundleFile.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/settings/options/VideoSettings.h"

namespace
{
const engine::Registration<AssetBundlesSceneDataManager>
    ASSET_BUNDLES_SCENE_DATA_MANAGER_REGISTRATION("AssetBundlesSceneDataManager");
} // namespace

void AssetBundlesSceneDataManager::HandleStarted()
{
	StartTask(LoadAssetBundles());
}

void AssetBundlesSceneDataManager::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	m_Resources.clear();
}

engine::Task AssetBundlesSceneDataManager::LoadAssetBundles()
{
	co_await engine::NextFrame();
	engine::Until isReady(&BundleCache::IsReady);
	co_await isReady;
	if (!NetworkingUtilities::IsServer())
	{
		const bool isHighQuality = Settings::VideoSettings::m_Shaders.Value() >= Settings::ShaderQuality::High;
		co_await LoadLightmaps(isHighQuality);
		co_await LoadTextures(isHighQuality);
		co_await LoadAudioClips();
	}
	m_IsLoaded = true;
	engine::Resources::UnloadUnused();
}

template <class Asset, class Apply>
engine::Task AssetBundlesSceneDataManager::Load(int inPriority, std::string inBundleName, Apply inApply)
{
	const std::shared_ptr<ResourceHolder<Asset>> holder =
	    AssetBundlesManager::Instance().RequestLoadAssetBundle<Asset>(inPriority, inBundleName, false);
	while (!holder->IsDone())
	{
		co_await engine::NextFrame();
	}
	if (holder->Asset() == nullptr)
	{
		engine::Log::Error("Failed to load resource: " + inBundleName);
		co_return;
	}
	m_Resources.push_back(holder);
	inApply(holder->Asset());
}

engine::Task AssetBundlesSceneDataManager::LoadLightmaps(bool inIsHighQuality)
{
	engine::RenderSettings::HasLightDirections = inIsHighQuality;
	for (std::size_t i = 0; i < m_LightmapBundles.size(); ++i)
	{
		if (m_LightmapBundles[i].m_IsDirectional && !inIsHighQuality)
		{
			continue;
		}
		engine::Task load =
		    Load<engine::Texture>(AssetBundlePriority::SceneLightmap, m_LightmapBundles[i].m_BundleName,
		                          [entry = m_LightmapBundles[i]](const std::shared_ptr<engine::Texture>& inTexture) {
			                          OnAssetBundleLoadedForLightmap(entry, inTexture);
		                          });
		co_await std::move(load);
	}
}

engine::Task AssetBundlesSceneDataManager::LoadTextures(bool inIsHighQuality)
{
	for (std::size_t i = 0; i < m_TextureBundles.size(); ++i)
	{
		if (m_TextureBundles[i].m_IsNormalMap && !inIsHighQuality)
		{
			continue;
		}
		engine::Task load = Load<engine::Texture>(AssetBundlePriority::SceneTexture, m_TextureBundles[i].m_BundleName,
		                                          [materials = m_TextureBundles[i].m_MaterialAndShaderInfo](
		                                              const std::shared_ptr<engine::Texture>& inTexture) {
			                                          OnAssetBundleLoadedForTexture(materials, inTexture);
		                                          });
		co_await std::move(load);
	}
}

engine::Task AssetBundlesSceneDataManager::LoadAudioClips()
{
	for (std::size_t i = 0; i < m_AudioClipBundles.size(); ++i)
	{
		engine::Task load = Load<engine::AudioClip>(
		    AssetBundlePriority::SceneTexture, m_AudioClipBundles[i].m_BundleName,
		    [sources = m_AudioClipBundles[i].m_AudioSource](const std::shared_ptr<engine::AudioClip>& inClip) {
			    OnAssetBundleLoadedForAudioClip(sources, inClip);
		    });
		co_await std::move(load);
	}
}

void AssetBundlesSceneDataManager::OnAssetBundleLoadedForLightmap(const LightmapBundleDataHolder& inEntry,
                                                                  std::shared_ptr<engine::Texture> inTexture)
{
	engine::BakedLight* baked = inTexture != nullptr ? engine::RenderSettings::ChangeBaked() : nullptr;
	if (baked == nullptr)
	{
		return;
	}
	std::vector<engine::Lightmap> lightmaps = baked->Lightmaps();
	if (inEntry.m_LightmapIndex < 0 || static_cast<std::size_t>(inEntry.m_LightmapIndex) >= lightmaps.size())
	{
		engine::Log::Error("The scene has no lightmap " + std::to_string(inEntry.m_LightmapIndex) + " for " +
		                   inEntry.m_BundleName);
		return;
	}
	engine::Lightmap& lightmap = lightmaps[static_cast<std::size_t>(inEntry.m_LightmapIndex)];
	(inEntry.m_IsDirectional ? lightmap.Direction : lightmap.Color) = std::move(inTexture);
	baked->SetLightmaps(std::move(lightmaps));
}

void AssetBundlesSceneDataManager::OnAssetBundleLoadedForTexture(
    const std::vector<MaterialAndShaderInfoHolder>& inMaterials, const std::shared_ptr<engine::Texture>& inTexture)
{
	for (const MaterialAndShaderInfoHolder& holder : inMaterials)
	{
		if (inTexture != nullptr && holder.m_Material != nullptr)
		{
			holder.m_Material->SetTexture(holder.m_PropertyName, inTexture);
		}
	}
}

void AssetBundlesSceneDataManager::OnAssetBundleLoadedForAudioClip(
    const std::vector<engine::Ref<engine::AudioSource>>& inSources, const std::shared_ptr<engine::AudioClip>& inClip)
{
	for (const engine::Ref<engine::AudioSource>& source : inSources)
	{
		if (inClip == nullptr || !source)
		{
			continue;
		}
		source->SetClip(inClip);
		if (source->PlaysOnWake())
		{
			source->Play();
		}
	}
}

// --- Data files ---

void AssetBundlesSceneDataManager::LightmapBundleDataHolder::Describe(
    engine::RecordDescription<LightmapBundleDataHolder>& outRecord)
{
	outRecord.Field("m_BundleName", &LightmapBundleDataHolder::m_BundleName);
	outRecord.Field("m_LightmapIndex", &LightmapBundleDataHolder::m_LightmapIndex);
	outRecord.Field("m_IsDirectional", &LightmapBundleDataHolder::m_IsDirectional);
}

void AssetBundlesSceneDataManager::MaterialAndShaderInfoHolder::Describe(
    engine::RecordDescription<MaterialAndShaderInfoHolder>& outRecord)
{
	outRecord.Field("m_Material", &MaterialAndShaderInfoHolder::m_Material);
	outRecord.Field("m_PropertyName", &MaterialAndShaderInfoHolder::m_PropertyName);
}

void AssetBundlesSceneDataManager::TextureBundleDataHolder::Describe(
    engine::RecordDescription<TextureBundleDataHolder>& outRecord)
{
	outRecord.Field("m_BundleName", &TextureBundleDataHolder::m_BundleName);
	outRecord.Field("m_IsNormalMap", &TextureBundleDataHolder::m_IsNormalMap);
	outRecord.Field("m_MaterialAndShaderInfo", &TextureBundleDataHolder::m_MaterialAndShaderInfo);
}

void AssetBundlesSceneDataManager::AudioSourceDataHolder::Describe(
    engine::RecordDescription<AudioSourceDataHolder>& outRecord)
{
	outRecord.Field("m_BundleName", &AudioSourceDataHolder::m_BundleName);
	outRecord.Field("m_AudioSource", &AudioSourceDataHolder::m_AudioSource);
}

void AssetBundlesSceneDataManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LightmapBundles", &AssetBundlesSceneDataManager::m_LightmapBundles);
	outType.Field("m_TextureBundles", &AssetBundlesSceneDataManager::m_TextureBundles);
	outType.Field("m_AudioClipBundles", &AssetBundlesSceneDataManager::m_AudioClipBundles);
}
