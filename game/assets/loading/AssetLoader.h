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

// Which asset a place in a scene is filled with.
class AssetloaderBase : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	AssetManagerData::EngineAssetType m_EngineAssetType = AssetManagerData::EngineAssetType::AssetBundle;
	AssetManagerData::AssetType m_AssetType = AssetManagerData::AssetType::Characters;
	std::string m_AssetName;
};

// Fills its place at the present quality, if the object's name says that there is something to see at it, and anew
// whenever the quality changes.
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

// For assets of one type.
template <class T>
class AssetLoader : public QualityBoundLoader
{
protected:
	// Or none.
	virtual void HandleLoadingFinished(std::shared_ptr<T> inAsset) = 0;

	void LoadResource(LODDefs::LOD inQuality) override
	{
		AssetManager::GetAssetFromAssetBundle<T>(m_AssetType, m_AssetName, inQuality, AssetManager::Priority::Low,
		                                         {this, &AssetLoader::HandleLoadingFinished});
	}
};

// An object below this one. It is switched on and off with this component.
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

// The clip of the audio source beside it, which somebody else has to switch on.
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
