#pragma once

#include "game/assets/bundles/AssetBundlesManager.h"

namespace engine
{
class Image;
class Material;
class MeshRenderer;
class Sprite;
class Texture;
template <class Record>
class RecordDescription;
} // namespace engine

// Loads assets that aren't part of the object's scene, one by one, when the object starts. Releases them when it is
// destroyed.
class ResourceLoaderCore : public engine::Component
{
public:
	enum class LoadingState
	{
		Stopped,
		Loading,
		Loaded
	};

	// Entry of a loader's list. The loaders add the target.
	struct ResourcesToLoadBase
	{
		std::string m_AssetBundle;
		int m_AssetBundlePriority = AssetBundlePriority::SceneTexture;

		template <class Record>
		static void DescribeBase(engine::RecordDescription<Record>& outRecord)
		{
			outRecord.Field("m_AssetBundle", &ResourcesToLoadBase::m_AssetBundle);
			outRecord.Field("m_AssetBundlePriority", &ResourcesToLoadBase::m_AssetBundlePriority);
		}
	};

	LoadingState State() const { return m_LoadingState; }
	// Runs the load as a task of inInstigator. So it also works while this loader's own object is inactive.
	void StartResourceLoading(engine::Component& inInstigator);
	// Resumes an interrupted run.
	engine::Task LoadAllResources();

	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleDestroyed() override;

protected:
	virtual std::size_t Count() const = 0;
	virtual const ResourcesToLoadBase& Entry(std::size_t inIndex) const = 0;
	virtual std::shared_ptr<ResourceHolderBase> Request(int inPriority, const std::string& inPath) const = 0;
	virtual void ProcessLoadedResource(std::size_t inIndex, const ResourceHolderBase& inHolder) = 0;
	bool AreAllApplied() const { return m_Holders.size() == Count() && m_LoadingState == LoadingState::Loaded; }

private:
	LoadingState m_LoadingState = LoadingState::Stopped;
	engine::TaskHandle m_Run;
	std::vector<std::shared_ptr<ResourceHolderBase>> m_Holders; // one per applied entry
	bool m_WasStarted = false;
};

// T is the type of the assets, T_Entry that of the list's entries.
template <class T, class T_Entry>
class ResourceLoaderBase : public ResourceLoaderCore
{
protected:
	// inAsset is nullptr if it couldn't be loaded.
	virtual void Apply(const T_Entry& inEntry, std::shared_ptr<T> inAsset) = 0;

	std::size_t Count() const override { return m_ResourcesToLoad.size(); }
	const ResourcesToLoadBase& Entry(std::size_t inIndex) const override { return m_ResourcesToLoad[inIndex]; }
	std::shared_ptr<ResourceHolderBase> Request(int inPriority, const std::string& inPath) const override
	{
		return AssetBundlesManager::Instance().RequestLoadAssetBundle<T>(inPriority, inPath, true);
	}
	void ProcessLoadedResource(std::size_t inIndex, const ResourceHolderBase& inHolder) override
	{
		Apply(m_ResourcesToLoad[inIndex], static_cast<const ResourceHolder<T>&>(inHolder).Asset());
	}

	std::vector<T_Entry> m_ResourcesToLoad;
};

// The tutorial, armour and weapons wait for the loaders below, but no scene or template contains one yet.

struct ImageSpriteToLoad : ResourceLoaderCore::ResourcesToLoadBase
{
	engine::Ref<engine::Image> m_Image;

	static void Describe(engine::RecordDescription<ImageSpriteToLoad>& outRecord);
};

// Sets the sprite of a UI image.
class ResourceLoader_ImageSprite final : public ResourceLoaderBase<engine::Sprite, ImageSpriteToLoad>
{
public:
	bool IsAllLoaded() const { return AreAllApplied(); }
	void AddResource(engine::Image* inImage, std::string inPath, int inPriority);

	static void Describe(engine::TypeDescription& outType);

protected:
	void Apply(const ImageSpriteToLoad& inEntry, std::shared_ptr<engine::Sprite> inSprite) override;
};

struct SpriteRendererToLoad : ResourceLoaderCore::ResourcesToLoadBase
{
	engine::Ref<engine::MeshRenderer> m_SpriteRenderer; // shows the sprite on its own material instance

	static void Describe(engine::RecordDescription<SpriteRendererToLoad>& outRecord);
};

// Sets the main texture of a mesh renderer's material instance to a sprite.
class ResourceLoader_SpriteRenderer final : public ResourceLoaderBase<engine::Sprite, SpriteRendererToLoad>
{
public:
	bool IsAllLoaded() const { return AreAllApplied(); }
	void AddResource(engine::MeshRenderer* inRenderer, std::string inPath, int inPriority);

	static void Describe(engine::TypeDescription& outType);

protected:
	void Apply(const SpriteRendererToLoad& inEntry, std::shared_ptr<engine::Sprite> inSprite) override;
};

struct TextureToLoad : ResourceLoaderCore::ResourcesToLoadBase
{
	std::shared_ptr<engine::Material> m_Material;
	std::string m_PropertyName; // texture property of the material

	static void Describe(engine::RecordDescription<TextureToLoad>& outRecord);
};

// Sets textures of materials by property name.
class ResourceLoader_Texture final : public ResourceLoaderBase<engine::Texture, TextureToLoad>
{
public:
	bool IsAllLoaded() const { return AreAllApplied(); }
	void AddResource(std::shared_ptr<engine::Material> inMaterial, std::string inPropertyName, std::string inPath,
	                 int inPriority);

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Returns nullptr if there are no entries.
	std::shared_ptr<engine::Material> GetFirstMaterial() const;

protected:
	void Apply(const TextureToLoad& inEntry, std::shared_ptr<engine::Texture> inTexture) override;
};
