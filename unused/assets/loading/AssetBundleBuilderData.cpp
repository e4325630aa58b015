/*
 * Connects the bundle builder's records and two scene components with their stored field names.
 * The records are nested: the root has one list per asset type, each list has asset holders, and
 * each of these has a main object with its dependencies. Every level describes just its own
 * fields. LoadResource reads the root from a data file.
 */
#include "unused/assets/loading/AssetBundleBuilderData.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/DataFile.h"
#include "engine/core/Template.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace Fetchwell
{

namespace
{
const engine::Registration<AssetBundleBuilder::AllObjectsHolder> ALL_OBJECTS_HOLDER("AllObjectsHolder");
const engine::Registration<StreamingObject> STREAMING_OBJECT_REGISTRATION("StreamingObject");
} // namespace

namespace AssetBundleBuilder
{

void ObjectHolder::Describe(engine::RecordDescription<ObjectHolder>& outRecord)
{
	outRecord.Field("m_Object", &ObjectHolder::m_Object);
	outRecord.Field("m_Name", &ObjectHolder::m_Name);
	outRecord.Field("m_AssetSize", &ObjectHolder::m_AssetSize);
	outRecord.Field("m_CRC", &ObjectHolder::m_CRC);
}

// Names a dependency by type and text alone, while the entries of m_ObjectDependencies are full
// ObjectHolder records with size and CRC.
void DependencyHolder::Describe(engine::RecordDescription<DependencyHolder>& outRecord)
{
	outRecord.Field("m_AssetType", &DependencyHolder::m_AssetType);
	outRecord.Field("m_Object", &DependencyHolder::m_Object);
}

void AssetHolder::Describe(engine::RecordDescription<AssetHolder>& outRecord)
{
	outRecord.Field("m_MainObject", &AssetHolder::m_MainObject);
	outRecord.Field("m_AssetHolderDependencies", &AssetHolder::m_AssetHolderDependencies);
	outRecord.Field("m_ObjectDependencies", &AssetHolder::m_ObjectDependencies);
	outRecord.Field("m_CreatedForPlatform", &AssetHolder::m_CreatedForPlatform);
}

// The type is stored once for the whole list, as an AssetHolder has no type of its own.
void AssetHolderList::Describe(engine::RecordDescription<AssetHolderList>& outRecord)
{
	outRecord.Field("m_AssetType", &AssetHolderList::m_AssetType);
	outRecord.Field("m_AssetHolderList", &AssetHolderList::m_AssetHolderList);
}

void AssetBundleBuilderData::Describe(engine::RecordDescription<AssetBundleBuilderData>& outRecord)
{
	outRecord.Field("m_AllAssetBundles", &AssetBundleBuilderData::m_AllAssetBundles);
}

std::shared_ptr<AssetBundleBuilderData> AssetBundleBuilderData::LoadResource(const std::string& inPath)
{
	// The extension is added here, so inPath has to come without it: "a/b" stands for a/b.builder.
	return engine::DataFile::Load<AssetBundleBuilderData>(inPath, ".builder");
}

void AllObjectsHolder::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SceneObjects", &AllObjectsHolder::m_SceneObjects);
	outType.Field("m_AudioClips", &AllObjectsHolder::m_AudioClips);
	outType.Field("m_Materials", &AllObjectsHolder::m_Materials);
	// Shaders are listed as plain strings, so unlike the shared pointers to clips, materials and
	// textures, these entries keep no object alive.
	outType.Field("m_Shaders", &AllObjectsHolder::m_Shaders);
	outType.Field("m_Textures", &AllObjectsHolder::m_Textures);
}

} // namespace AssetBundleBuilder

void StreamingObject::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Sector", &StreamingObject::m_Sector);
}

} // namespace Fetchwell
