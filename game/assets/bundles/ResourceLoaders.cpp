#include "game/assets/bundles/ResourceLoaders.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"

namespace
{

const engine::Registration<ResourceLoader_ImageSprite> IMAGE_SPRITE_LOADER_REGISTRATION("ResourceLoader_ImageSprite");
const engine::Registration<ResourceLoader_SpriteRenderer>
    SPRITE_RENDERER_LOADER_REGISTRATION("ResourceLoader_SpriteRenderer");
const engine::Registration<ResourceLoader_Texture> TEXTURE_LOADER_REGISTRATION("ResourceLoader_Texture");

std::string WithoutAssetEnding(std::string inPath)
{
	constexpr std::string_view ENDING = AssetBundlesManager::Asset;
	for (std::size_t place = inPath.find(ENDING); place != std::string::npos; place = inPath.find(ENDING, place))
	{
		inPath.erase(place, ENDING.size());
	}
	return inPath;
}

} // namespace

void ResourceLoaderCore::HandleStarted()
{
	m_WasStarted = true;
	StartResourceLoading(*this);
}

void ResourceLoaderCore::HandleEnabled()
{
	// Resumes a load that was interrupted when the object was disabled.
	if (m_WasStarted)
	{
		StartResourceLoading(*this);
	}
}

void ResourceLoaderCore::HandleDestroyed()
{
	m_Holders.clear();
}

void ResourceLoaderCore::StartResourceLoading(engine::Component& inInstigator)
{
	if (m_LoadingState != LoadingState::Loaded && !m_Run.IsRunning())
	{
		m_Run = inInstigator.StartTask(LoadAllResources());
	}
}

engine::Task ResourceLoaderCore::LoadAllResources()
{
	m_LoadingState = LoadingState::Loading;
	while (m_Holders.size() < Count())
	{
		const std::size_t index = m_Holders.size();
		const ResourcesToLoadBase& entry = Entry(index);
		const std::shared_ptr<ResourceHolderBase> holder =
		    Request(entry.m_AssetBundlePriority, WithoutAssetEnding(entry.m_AssetBundle));
		while (!holder->IsDone())
		{
			co_await engine::NextFrame();
		}
		m_Holders.push_back(holder);
		ProcessLoadedResource(index, *holder);
	}
	m_LoadingState = LoadingState::Loaded;
}

void ImageSpriteToLoad::Describe(engine::RecordDescription<ImageSpriteToLoad>& outRecord)
{
	DescribeBase(outRecord);
	outRecord.Field("m_Image", &ImageSpriteToLoad::m_Image);
}

void ResourceLoader_ImageSprite::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ResourcesToLoad", &ResourceLoader_ImageSprite::m_ResourcesToLoad);
}

void ResourceLoader_ImageSprite::AddResource(engine::Image* inImage, std::string inPath, int inPriority)
{
	m_ResourcesToLoad = {{{std::move(inPath), inPriority}, inImage}};
}

void ResourceLoader_ImageSprite::Apply(const ImageSpriteToLoad& inEntry, std::shared_ptr<engine::Sprite> inSprite)
{
	if (inEntry.m_Image)
	{
		inEntry.m_Image->SetSprite(std::move(inSprite));
	}
}

void SpriteRendererToLoad::Describe(engine::RecordDescription<SpriteRendererToLoad>& outRecord)
{
	DescribeBase(outRecord);
	outRecord.Field("m_SpriteRenderer", &SpriteRendererToLoad::m_SpriteRenderer);
}

void ResourceLoader_SpriteRenderer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ResourcesToLoad", &ResourceLoader_SpriteRenderer::m_ResourcesToLoad);
}

void ResourceLoader_SpriteRenderer::AddResource(engine::MeshRenderer* inRenderer, std::string inPath, int inPriority)
{
	m_ResourcesToLoad = {{{std::move(inPath), inPriority}, inRenderer}};
}

void ResourceLoader_SpriteRenderer::Apply(const SpriteRendererToLoad& inEntry, std::shared_ptr<engine::Sprite> inSprite)
{
	const std::shared_ptr<engine::Material> material =
	    inEntry.m_SpriteRenderer ? inEntry.m_SpriteRenderer->MaterialInstance() : nullptr;
	if (material != nullptr)
	{
		material->SetMainTexture(inSprite != nullptr ? inSprite->Texture() : nullptr);
	}
}

void TextureToLoad::Describe(engine::RecordDescription<TextureToLoad>& outRecord)
{
	DescribeBase(outRecord);
	outRecord.Field("m_Material", &TextureToLoad::m_Material);
	outRecord.Field("m_PropertyName", &TextureToLoad::m_PropertyName);
}

void ResourceLoader_Texture::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ResourcesToLoad", &ResourceLoader_Texture::m_ResourcesToLoad);
}

void ResourceLoader_Texture::AddResource(std::shared_ptr<engine::Material> inMaterial, std::string inPropertyName,
                                         std::string inPath, int inPriority)
{
	m_ResourcesToLoad.push_back({{std::move(inPath), inPriority}, std::move(inMaterial), std::move(inPropertyName)});
}

std::shared_ptr<engine::Material> ResourceLoader_Texture::GetFirstMaterial() const
{
	return m_ResourcesToLoad.empty() ? nullptr : m_ResourcesToLoad.front().m_Material;
}

void ResourceLoader_Texture::Apply(const TextureToLoad& inEntry, std::shared_ptr<engine::Texture> inTexture)
{
	if (inEntry.m_Material != nullptr)
	{
		inEntry.m_Material->SetTexture(inEntry.m_PropertyName, std::move(inTexture));
	}
}
