/*
 * Plays voice lines from a character's clips, which are grouped by category, if the one manager
 * allows it. A request goes from PlaySound to Play, which checks a global and a per-category time
 * stamp, picks a clip and plays it on the holder's audio source. The time stamps and last indices
 * belong to the manager and not to the holders, so a line of one character also holds back the
 * others.
 */
#include "game/fx/audio/SoldierAudioManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/fx/audio/AudioMixerController.h"

#include <algorithm>

namespace
{
const engine::Registration<HumanAudioHolder> HUMAN_AUDIO_HOLDER("HumanAudioHolder");
const engine::Registration<SoldierAudioManager> SOLDIER_AUDIO_MANAGER("SoldierAudioManager");
} // namespace

void HumanAudioHolder::ClipsHolder::Describe(engine::RecordDescription<ClipsHolder>& outRecord)
{
	outRecord.Field("m_Category", &ClipsHolder::m_Category);
	outRecord.Field("m_AudioClips", &ClipsHolder::m_AudioClips);
}

void HumanAudioHolder::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AudioClips", &HumanAudioHolder::m_AudioClips);
}

void HumanAudioHolder::HandleCreated()
{
	m_AudioSource = GetComponent<engine::AudioSource>();
	// A source that is already on the object keeps its own settings; just the one added here is
	// made spatial and routed to the enemies' group.
	if (!m_AudioSource)
	{
		m_AudioSource = Holder().AddComponent<engine::AudioSource>();
		m_AudioSource->SetPlaysOnWake(false);
		m_AudioSource->SetSpatialBlend(1.0f);
		m_AudioSource->SetOutputGroup(AudioMixerController::GetGroup(AudioMixerController::AudioGroup::Enemies));
	}
}

const std::vector<std::shared_ptr<engine::AudioClip>>* HumanAudioHolder::Clips(Category inCategory) const
{
	// The first entry of a category wins, so clips in a second entry for it are never found.
	const auto found = std::find_if(m_AudioClips.begin(), m_AudioClips.end(),
	                                [&](const ClipsHolder& inHolder) { return inHolder.m_Category == inCategory; });
	return found != m_AudioClips.end() ? &found->m_AudioClips : nullptr;
}

void SoldierAudioManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SameCategoryWaitTime", &SoldierAudioManager::m_SameCategoryWaitTime);
}

float SoldierAudioManager::PlaySound(HumanAudioHolder::Category inCategory, HumanAudioHolder* inHolder)
{
	SoldierAudioManager* const manager = Instance();
	return manager != nullptr && inHolder != nullptr ? manager->Play(inCategory, *inHolder) : 0.0f;
}

float SoldierAudioManager::Play(HumanAudioHolder::Category inCategory, HumanAudioHolder& inHolder)
{
	const double now = engine::Time::Now();
	AudioInfo& info = m_AudioInfos[static_cast<std::size_t>(inCategory)];
	const auto* const clips = inHolder.Clips(inCategory);
	// A holder without the category is a normal case and stays silent, whereas a category with an
	// empty list is logged as an error below.
	if (now < m_GlobalNextPlayAllowedTimeStamp || now < info.m_NextPlayAllowedTimeStamp || clips == nullptr)
	{
		return 0.0f;
	}
	if (clips->empty())
	{
		engine::Log::Error("Empty sound category: " + std::string(engine::EnumName(inCategory)));
		return 0.0f;
	}
	const int index = GetUniqueClipIndex(static_cast<int>(clips->size()), info.m_LastSoundIndex);
	const std::shared_ptr<engine::AudioClip>& clip = (*clips)[static_cast<std::size_t>(index)];
	if (clip == nullptr || inHolder.AudioSource() == nullptr)
	{
		return 0.0f;
	}
	inHolder.AudioSource()->PlayOneShot(clip);
	const float length = clip->Length();
	// Adds a pause of a fifth of the clip: a clip of 2 s started at 10 s blocks all lines until
	// 12.4 s.
	m_GlobalNextPlayAllowedTimeStamp = now + length * 1.2;
	// Reached only when a clip was played, so a refused request does not prolong the wait.
	info = {now + m_SameCategoryWaitTime, index};
	inHolder.OnSoundPlayed(inCategory);
	return length;
}

int SoldierAudioManager::GetUniqueClipIndex(int inCount, int inLastIndex)
{
	const int index = engine::Random::Range(0, inCount);
	if (index != inLastIndex)
	{
		return index;
	}
	// Steps back by one instead of drawing again, and wraps at the start: of 3 clips, a repeated 2
	// becomes 1 and a repeated 0 becomes 2. A single clip has no alternative and gives 0 again.
	return inLastIndex > 0 ? inLastIndex - 1 : inCount - 1;
}
