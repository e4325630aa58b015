/*
 * Puts loaded textures into raw images and loaded materials into slots of mesh renderers. Each
 * loader describes its list of entries, and each entry adds its target to the fields of the common
 * base record. Apply then receives one entry together with the asset loaded for it.
 */
#include "unused/assets/bundles/RawImageAndMaterialLoaders.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"

#include <algorithm>

namespace
{

const engine::Registration<ResourceLoader_RawImageTexture>
    RAW_IMAGE_LOADER_REGISTRATION("ResourceLoader_RawImageTexture");
const engine::Registration<ResourceLoader_Material> MATERIAL_LOADER_REGISTRATION("ResourceLoader_Material");

} // namespace

void RawImageTextureToLoad::Describe(engine::RecordDescription<RawImageTextureToLoad>& outRecord)
{
	DescribeBase(outRecord);
	outRecord.Field("m_RawImage", &RawImageTextureToLoad::m_RawImage);
}

void ResourceLoader_RawImageTexture::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ResourcesToLoad", &ResourceLoader_RawImageTexture::m_ResourcesToLoad);
}

void ResourceLoader_RawImageTexture::Apply(const RawImageTextureToLoad& inEntry,
                                           std::shared_ptr<engine::Texture> inTexture)
{
	// An entry without an image is skipped, but a null texture is passed on to the image.
	if (inEntry.m_RawImage)
	{
		inEntry.m_RawImage->SetTexture(std::move(inTexture));
	}
}

void MaterialToLoad::Describe(engine::RecordDescription<MaterialToLoad>& outRecord)
{
	DescribeBase(outRecord);
	outRecord.Field("m_MeshRenderer", &MaterialToLoad::m_MeshRenderer);
	outRecord.Field("m_MaterialIndex", &MaterialToLoad::m_MaterialIndex);
}

void ResourceLoader_Material::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ResourcesToLoad", &ResourceLoader_Material::m_ResourcesToLoad);
}

void ResourceLoader_Material::Apply(const MaterialToLoad& inEntry, std::shared_ptr<engine::Material> inMaterial)
{
	// Unlike the texture loader, this one ignores a null asset, so the renderer keeps its present
	// material.
	if (inMaterial == nullptr || !inEntry.m_MeshRenderer)
	{
		return;
	}
	std::vector<std::shared_ptr<engine::Material>> materials = inEntry.m_MeshRenderer->SharedMaterials();
	// A negative index counts as 0, and the list grows if needed. With two materials and index 3
	// it gets four slots, of which slot 2 stays null.
	const auto index = static_cast<std::size_t>(std::max(inEntry.m_MaterialIndex, 0));
	materials.resize(std::max(materials.size(), index + 1));
	materials[index] = std::move(inMaterial);
	inEntry.m_MeshRenderer->SetSharedMaterials(std::move(materials));
}
