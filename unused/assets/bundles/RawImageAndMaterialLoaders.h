/*
 * Declares two loaders that differ only in asset type, entry record and the way they apply the
 * asset. An entry extends the base record with the object that receives the asset. The base
 * template is given both types and calls for an Apply that matches them.
 */
#pragma once

#include "game/assets/bundles/ResourceLoaders.h"

namespace engine
{
class RawImage;
}

struct RawImageTextureToLoad : ResourceLoaderCore::ResourcesToLoadBase
{
	engine::Ref<engine::RawImage> m_RawImage;

	static void Describe(engine::RecordDescription<RawImageTextureToLoad>& outRecord);
};

// Sets the textures of raw images. Can load several.
class ResourceLoader_RawImageTexture final : public ResourceLoaderBase<engine::Texture, RawImageTextureToLoad>
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void Apply(const RawImageTextureToLoad& inEntry, std::shared_ptr<engine::Texture> inTexture) override;
};

struct MaterialToLoad : ResourceLoaderCore::ResourcesToLoadBase
{
	engine::Ref<engine::MeshRenderer> m_MeshRenderer;
	// Slot in the renderer's material list. Values below 0 are treated as 0, and values past the
	// end extend the list.
	int m_MaterialIndex = 0;

	static void Describe(engine::RecordDescription<MaterialToLoad>& outRecord);
};

// Replaces materials of mesh renderers.
class ResourceLoader_Material final : public ResourceLoaderBase<engine::Material, MaterialToLoad>
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void Apply(const MaterialToLoad& inEntry, std::shared_ptr<engine::Material> inMaterial) override;
};
