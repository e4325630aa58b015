#pragma once

#include "game/assets/loading/AssetManager.h"
#include "game/presentation/quality/LODManager.h"

namespace engine
{
class AudioClip;
class AudioSource;
class Template;
} // namespace engine

namespace Fetchwell::AssetLoading
{

// Base of components that load an asset into a scene. Names the asset.
class AssetloaderBase : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	AssetManagerData::EngineAssetType m_EngineAssetType = AssetManagerData::EngineAssetType::AssetBundle;
	AssetManagerData::AssetType m_AssetType = AssetManagerData::AssetType::Characters;
	std::string m_AssetName;
};

// Loads its asset if the object's name contains the current quality level (LOD), and reloads it when the quality
// changes.
class QualityBoundLoader : public AssetloaderBase
{
public:
	enum class ObjectCategory
	{
		Visual, // follows the models' quality
		Effect
	};

	void HandleCreated() override;
	void HandleDestroyed() override;

protected:
	virtual ObjectCategory GetQualityCategory() const = 0;
	virtual void UnloadResource() = 0;
	virtual void LoadResource(LODDefs::LOD inQuality) = 0;

private:
	bool CanLoadResource(LODDefs::LOD inQuality) const;
	void HandleQualityChanged(LODDefs::LOD inQuality);
	engine::Event<LODDefs::LOD>& QualityEvent() const;

	std::vector<LODDefs::LOD> m_LODs;
};

// Loader for assets of type T.
template <class T>
class AssetLoader : public QualityBoundLoader
{
protected:
	// inAsset is nullptr if it couldn't be loaded.
	virtual void HandleLoadingFinished(std::shared_ptr<T> inAsset) = 0;

	void LoadResource(LODDefs::LOD inQuality) override
	{
		AssetManager::GetAssetFromAssetBundle<T>(m_AssetType, m_AssetName, inQuality, AssetManager::Priority::Low,
		                                         {this, &AssetLoader::HandleLoadingFinished});
	}
};

// Instantiates a template as a child object, which is active while this component is enabled.
class AssetLoader_SceneObject final : public AssetLoader<engine::Template>
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

protected:
	ObjectCategory GetQualityCategory() const override { return m_QualityCategory; }
	void UnloadResource() override;
	void HandleLoadingFinished(std::shared_ptr<engine::Template> inTemplate) override;

private:
	ObjectCategory m_QualityCategory = ObjectCategory::Visual;
	engine::Ref<engine::SceneObject> m_SceneObject;
};

// Sets the clip of the audio source on the same object. Disables the source; other code has to enable it.
class AssetLoader_AudioClip final : public AssetLoader<engine::AudioClip>
{
public:
	void HandleCreated() override;

protected:
	ObjectCategory GetQualityCategory() const override { return ObjectCategory::Effect; }
	void UnloadResource() override;
	void HandleLoadingFinished(std::shared_ptr<engine::AudioClip> inClip) override;

private:
	engine::Ref<engine::AudioSource> m_AudioSource;
};

} // namespace Fetchwell::AssetLoading
