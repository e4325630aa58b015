/*
 * Passes each clip on to the music manager of the same object, filed under the music type of its
 * entry.
 */
#include "game/fx/audio/ResourceLoader_MusicManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/Fields.h"

namespace
{
const engine::Registration<ResourceLoader_MusicManager> MUSIC_LOADER_REGISTRATION("ResourceLoader_MusicManager");
} // namespace

void MusicToLoad::Describe(engine::RecordDescription<MusicToLoad>& outRecord)
{
	DescribeBase(outRecord);
	outRecord.Field("m_MusicType", &MusicToLoad::m_MusicType);
}

void ResourceLoader_MusicManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ResourcesToLoad", &ResourceLoader_MusicManager::m_ResourcesToLoad);
}

void ResourceLoader_MusicManager::HandleCreated()
{
	m_MusicManager = GetComponent<MusicManager>();
}

void ResourceLoader_MusicManager::Apply(const MusicToLoad& inEntry, std::shared_ptr<engine::AudioClip> inClip)
{
	// Without a manager on the object the clip is dropped. A null clip is passed on, since AddClip
	// takes it as a silent track.
	if (m_MusicManager)
	{
		m_MusicManager->AddClip(inEntry.m_MusicType, std::move(inClip));
	}
}
