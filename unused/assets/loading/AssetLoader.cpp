/*
 * Loads an asset that fits the current quality level and swaps it when that level changes.
 * QualityBoundLoader decides when to load and unload, the AssetLoader template requests the asset,
 * and the concrete classes put the result into the scene or remove it. The result arrives through
 * HandleLoadingFinished, so the component's state may have changed since the request.
 */
#include "unused/assets/loading/AssetLoader.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Template.h"

#include <algorithm>

namespace Fetchwell::AssetLoading
{

namespace
{
const engine::Registration<AssetLoader_SceneObject> SCENE_OBJECT_LOADER_REGISTRATION("AssetLoader_SceneObject");
const engine::Registration<AssetLoader_AudioClip> AUDIO_CLIP_LOADER_REGISTRATION("AssetLoader_AudioClip");
} // namespace

void AssetloaderBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_EngineAssetType", &AssetloaderBase::m_EngineAssetType);
	outType.Field("m_AssetType", &AssetloaderBase::m_AssetType);
	outType.Field("m_AssetName", &AssetloaderBase::m_AssetName);
}

void QualityBoundLoader::HandleCreated()
{
	// The levels are taken from the object's name once, so renaming it later has no effect.
	m_LODs = LODDefs::GetLODs(Holder().Name());
	const LODDefs::LOD quality =
	    GetQualityCategory() == ObjectCategory::Effect ? LODManager::CurrentEffectLOD() : LODManager::CurrentModelLOD();
	if (CanLoadResource(quality))
	{
		LoadResource(quality);
	}
	QualityEvent().Add(this, &QualityBoundLoader::HandleQualityChanged);
}

void QualityBoundLoader::HandleDestroyed()
{
	UnloadResource();
}

engine::Event<LODDefs::LOD>& QualityBoundLoader::QualityEvent() const
{
	// Has to choose between effects and models just as HandleCreated does, or the loader would
	// start with one quality and follow the other.
	LODManager& manager = *LODManager::Instance();
	return GetQualityCategory() == ObjectCategory::Effect ? manager.OnEffectLODChanged : manager.OnModelLODChanged;
}

bool QualityBoundLoader::CanLoadResource(LODDefs::LOD inQuality) const
{
	// Always fits every quality only if it is the single entry. Beside other levels it doesn't
	// widen the match.
	return std::find(m_LODs.begin(), m_LODs.end(), inQuality) != m_LODs.end() ||
	       (m_LODs.size() == 1 && m_LODs.front() == LODDefs::LOD::Always);
}

void QualityBoundLoader::HandleQualityChanged(LODDefs::LOD inQuality)
{
	// Unloading comes first and without a condition, so a quality that isn't listed leaves nothing
	// loaded.
	UnloadResource();
	if (CanLoadResource(inQuality))
	{
		LoadResource(inQuality);
	}
}

void AssetLoader_SceneObject::Describe(engine::TypeDescription& outType)
{
	AssetloaderBase::Describe(outType);
	outType.Field("m_QualityCategory", &AssetLoader_SceneObject::m_QualityCategory);
}

void AssetLoader_SceneObject::HandleEnabled()
{
	if (m_SceneObject)
	{
		m_SceneObject->SetActive(true);
	}
}

void AssetLoader_SceneObject::HandleDisabled()
{
	if (m_SceneObject)
	{
		m_SceneObject->SetActive(false);
	}
}

void AssetLoader_SceneObject::HandleLoadingFinished(std::shared_ptr<engine::Template> inTemplate)
{
	// Removes the previous instance, so a second result can't leave two children. A null template
	// leaves none.
	UnloadResource();
	if (inTemplate != nullptr)
	{
		m_SceneObject = inTemplate->Instantiate(&Holder());
		m_SceneObject->SetLocalPosition({});
		m_SceneObject->SetLocalRotation({});
		m_SceneObject->SetLocalScale(engine::Vector3::One());
		// If the component was disabled during loading, HandleDisabled had no object to switch
		// off, so the state is applied here.
		m_SceneObject->SetActive(IsEnabled());
	}
}

void AssetLoader_SceneObject::UnloadResource()
{
	if (m_SceneObject)
	{
		m_SceneObject->Destroy();
		// Clearing the reference makes a repeated call do nothing.
		m_SceneObject = nullptr;
	}
}

void AssetLoader_AudioClip::HandleCreated()
{
	// The source has to be found before the base class runs, as that may request the clip, and
	// HandleLoadingFinished uses the source without a check.
	m_AudioSource = GetComponent<engine::AudioSource>();
	m_AudioSource->SetEnabled(false);
	QualityBoundLoader::HandleCreated();
}

void AssetLoader_AudioClip::HandleLoadingFinished(std::shared_ptr<engine::AudioClip> inClip)
{
	m_AudioSource->SetClip(std::move(inClip));
	// The source was disabled on creation, so a clip starts here only if other code has enabled
	// the source since.
	if (m_AudioSource->IsEnabled())
	{
		m_AudioSource->Play();
	}
}

void AssetLoader_AudioClip::UnloadResource()
{
	if (m_AudioSource)
	{
		m_AudioSource->Stop();
		m_AudioSource->SetClip(nullptr);
	}
}

} // namespace Fetchwell::AssetLoading
