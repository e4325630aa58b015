#pragma once

#include "game/assets/bundles/ResourceLoaders.h"
#include "game/fx/audio/MusicManager.h"

struct MusicToLoad : ResourceLoaderCore::ResourcesToLoadBase
{
	MusicManager::MusicType m_MusicType = MusicManager::MusicType::None;

	static void Describe(engine::RecordDescription<MusicToLoad>& outRecord);
};

// Loads the tracks of the music manager on the same object, which starts to play once all are loaded.
class ResourceLoader_MusicManager final : public ResourceLoaderBase<engine::AudioClip, MusicToLoad>
{
public:
	bool IsAllLoaded() const { return AreAllApplied(); }

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

protected:
	void Apply(const MusicToLoad& inEntry, std::shared_ptr<engine::AudioClip> inClip) override;

private:
	engine::Ref<MusicManager> m_MusicManager;
};
