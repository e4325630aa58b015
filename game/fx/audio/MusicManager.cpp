#include "game/fx/audio/MusicManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "game/fx/audio/AudioMixerController.h"
#include "game/fx/audio/ResourceLoader_MusicManager.h"

#include <cmath>

using MusicType = MusicManager::MusicType;

namespace
{

const engine::Registration<MusicManager> MUSIC_MANAGER_REGISTRATION("MusicManager");
const engine::Registration<MusicManager_Wrapper> MUSIC_MANAGER_WRAPPER_REGISTRATION("MusicManager_Wrapper");
const engine::Registration<MusicVolume> MUSIC_VOLUME_REGISTRATION("MusicVolume");

constexpr double SECONDS_BETWEEN_CHECKS = 0.5;
constexpr double SECONDS_AFTER_BATTLE = 10.0;
constexpr float VOLUME_REACHED = 0.05f;
constexpr float DUCKED_VOLUME = 0.2f;
constexpr float DUCK_FADE_SECONDS = 0.4f;

void RouteToMusic(engine::AudioSource& outSource)
{
	if (outSource.OutputGroup() == nullptr)
	{
		outSource.SetOutputGroup(AudioMixerController::GetGroup(AudioMixerController::AudioGroup::Music));
	}
}

} // namespace

void MusicManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Ambient", &MusicManager::m_Ambient);
	outType.Field("m_BattleLow", &MusicManager::m_BattleLow);
	outType.Field("m_BattleHigh", &MusicManager::m_BattleHigh);
	outType.Field("m_TensionCount", &MusicManager::m_TensionCount);
	outType.Field("m_BigBattleCountMin", &MusicManager::m_BigBattleCountMin);
	outType.Field("m_BigBattleCountMax", &MusicManager::m_BigBattleCountMax);
	outType.Field("m_MusicFadeInDuration", &MusicManager::m_MusicFadeInDuration);
	outType.Field("m_MusicFadeOutDuration", &MusicManager::m_MusicFadeOutDuration);
	outType.Field("m_VolumeMultiplier", &MusicManager::m_VolumeMultiplier);
}

// --- Requests ---

bool MusicManager::PlayAmbientMusic(MusicType inType)
{
	s_AmbientCategoryID = inType;
	return true;
}

bool MusicManager::PlayBattleMusic(MusicType inType)
{
	s_BattleCategoryID = inType;
	return true;
}

void MusicManager::ForcePlayBattleMusic(bool inIsHigh)
{
	if (s_This)
	{
		s_BattleCategoryID = inIsHigh && s_This->CanPlayBattleHigh() ? MusicType::BattleHigh : MusicType::BattleLow;
	}
}

void MusicManager::StopBattleMusic()
{
	s_BattleCategoryID = MusicType::None;
}

void MusicManager::StopAmbientMusic()
{
	s_AmbientCategoryID = MusicType::None;
	if (s_This)
	{
		s_This->StartTask(s_This->ChangeMusic(MusicType::None, ++s_This->m_TaskID));
	}
}

void MusicManager::StopAmbientMusicLazy()
{
	s_AmbientCategoryID = MusicType::None;
}

void MusicManager::Duck(float inSeconds)
{
	if (s_This)
	{
		s_This->StartTask(s_This->DuckUntil(engine::Time::Now() + inSeconds, ++s_This->m_DuckTaskID));
	}
}

engine::Task MusicManager::DuckUntil(double inTime, int inTaskId)
{
	const auto isBehind = [inTime] { return engine::Time::Now() < inTime; };
	while (inTaskId == m_DuckTaskID && (isBehind() || m_DuckAmount > 0.0f))
	{
		m_DuckAmount =
		    engine::MoveTowards(m_DuckAmount, isBehind() ? 1.0f : 0.0f, engine::Time::Delta() / DUCK_FADE_SECONDS);
		ApplyVolume();
		co_await engine::NextFrame();
	}
}

void MusicManager::DestroyMusicManager()
{
	if (s_This)
	{
		s_This->Holder().Destroy();
	}
}

bool MusicManager::IsPlayingBattleMusic()
{
	return s_ActuallyPlaying == MusicType::BattleLow || s_ActuallyPlaying == MusicType::BattleHigh;
}

bool MusicManager::IsPlayingBattleMusic(MusicType inType)
{
	return s_BattleCategoryID == s_ActuallyPlaying && s_ActuallyPlaying == inType;
}

MusicType MusicManager::SelectMusicToPlay()
{
	return s_BattleCategoryID != MusicType::None ? s_BattleCategoryID : s_AmbientCategoryID;
}

// --- Lifecycle ---

void MusicManager::HandleCreated()
{
	DestroyMusicManager();
	s_Newest = *this;
	s_IsReady = false;
	s_AmbientCategoryID = MusicType::Ambient;
	s_BattleCategoryID = MusicType::None;
	s_ActuallyPlaying = MusicType::None;
	m_MusicAudioSource = GetComponent<engine::AudioSource>();
	if (!m_MusicAudioSource)
	{
		m_MusicAudioSource = Holder().AddComponent<engine::AudioSource>();
	}
	m_MusicAudioSource->SetVolume(0.0f);
	m_MusicAudioSource->SetPlaysOnWake(false);
	m_MusicAudioSource->SetLooping(true);
	RouteToMusic(*m_MusicAudioSource);
	m_ResourceLoader = GetComponent<ResourceLoader_MusicManager>();
	StartTask(TakeOver());
}

engine::Task MusicManager::TakeOver()
{
	while (s_This)
	{
		co_await engine::NextFrame();
	}
	s_This = *this;
}

void MusicManager::HandleEnabled()
{
	m_WantToRun = true;
	// If the component was disabled only briefly, the old loop is still running.
	if (!m_Loop.IsRunning())
	{
		m_Loop = StartTask(PlayMusic());
	}
}

void MusicManager::HandleDisabled()
{
	m_WantToRun = false;
}

void MusicManager::HandleDestroyed()
{
	if (s_This == this)
	{
		s_This = nullptr;
	}
	if (s_Newest == this)
	{
		s_Newest = nullptr;
		s_IsReady = false;
	}
}

// --- Playing ---

engine::Task MusicManager::PlayMusic()
{
	while (m_ResourceLoader && !m_ResourceLoader->IsAllLoaded())
	{
		co_await engine::NextFrame();
	}
	s_IsReady = s_IsReady || s_Newest == this;
	// A replaced manager runs for one more frame. It must not answer the requests to its successor.
	while (m_WantToRun && s_Newest == this)
	{
		const MusicType selected = SelectMusicToPlay();
		if (selected != s_ActuallyPlaying)
		{
			const float fading = (s_ActuallyPlaying != MusicType::None ? m_MusicFadeOutDuration : 0.0f) +
			                     (selected != MusicType::None ? m_MusicFadeInDuration : 0.0f);
			s_ActuallyPlaying = selected;
			StartTask(ChangeMusic(selected, ++m_TaskID));
			co_await engine::Seconds(fading);
		}
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
	}
}

engine::Task MusicManager::ChangeMusic(MusicType inType, int inTaskId)
{
	if (m_MusicAudioSource->IsPlaying())
	{
		co_await ChangeVolumeTo(false, m_MusicFadeOutDuration, inTaskId);
	}
	if (m_TaskID != inTaskId || !m_MusicAudioSource)
	{
		co_return;
	}
	m_MusicAudioSource->Stop();
	m_MusicAudioSource->SetClip(NextClip(inType));
	if (m_MusicAudioSource->Clip() != nullptr)
	{
		// The spring may be at full volume although nothing was playing.
		m_VolumeSpring.m_ActualValue = 0.0f;
		ApplyVolume();
		m_MusicAudioSource->Play();
	}
	co_await ChangeVolumeTo(true, m_MusicFadeInDuration, inTaskId);
}

// All fades share one spring. A fade that was replaced by a newer one jumps to the newer one's target.
engine::Task MusicManager::ChangeVolumeTo(bool inIsFadingIn, float inSeconds, int inTaskId)
{
	const float target = inIsFadingIn ? 1.0f : 0.0f;
	m_VolumeSpring.SetAcceleration(1.0f / inSeconds);
	m_VolumeSpring.m_TargetValue = target;
	while (std::fabs(m_VolumeSpring.m_ActualValue - target) > VOLUME_REACHED && m_TaskID == inTaskId)
	{
		m_VolumeSpring.Update(engine::Time::Delta());
		ApplyVolume();
		co_await engine::NextFrame();
	}
	m_VolumeSpring.m_ActualValue = m_VolumeSpring.m_TargetValue;
	ApplyVolume();
}

void MusicManager::ApplyVolume()
{
	if (m_MusicAudioSource)
	{
		m_MusicAudioSource->SetVolume(m_VolumeMultiplier * m_VolumeSpring.m_ActualValue *
		                              engine::Lerp(1.0f, DUCKED_VOLUME, m_DuckAmount));
	}
}

MusicManager::Playlist MusicManager::PlaylistOf(MusicType inType)
{
	switch (inType)
	{
	case MusicType::Ambient:
		return {&m_Ambient, &m_CurrentAmbient};
	case MusicType::BattleLow:
		return {&m_BattleLow, &m_CurrentBattleLow};
	case MusicType::BattleHigh:
		return {&m_BattleHigh, &m_CurrentBattleHigh};
	case MusicType::None:
		break;
	}
	return {};
}

std::shared_ptr<engine::AudioClip> MusicManager::NextClip(MusicType inType)
{
	const Playlist playlist = PlaylistOf(inType);
	if (playlist.List == nullptr)
	{
		return nullptr;
	}
	*playlist.Current = GetNextIndex(*playlist.Current, static_cast<int>(playlist.List->size()));
	return GetAudioClip(*playlist.List, *playlist.Current);
}

std::shared_ptr<engine::AudioClip> MusicManager::GetAudioClip(const Clips& inList, int inIndex)
{
	return inIndex < static_cast<int>(inList.size()) ? inList[static_cast<std::size_t>(inIndex)] : nullptr;
}

bool MusicManager::IsTargetVolumeReached(float inTarget, float inActual, float inDelta)
{
	const float way = inTarget - inActual;
	return (inDelta >= 0.0f ? way : -way) <= 0.0f;
}

void MusicManager::AddClip(MusicType inType, std::shared_ptr<engine::AudioClip> inClip)
{
	if (Clips* list = PlaylistOf(inType).List)
	{
		list->push_back(std::move(inClip));
	}
}

// --- Battles ---

void MusicManager::OnBattleUpdate(int inCombatants)
{
	++m_StopBattleMusicTaskID;
	const bool hasGrown = inCombatants > m_CombatantsInBattle;
	const bool isBig = CanPlayBattleHigh() && hasGrown && CanPlayBigBattleMusic(inCombatants);
	if (inCombatants == 0 && IsPlayingBattleMusic())
	{
		StartTask(StopBattleMusicLater(m_StopBattleMusicTaskID));
	}
	else if (CanPlayBattleLow() && !isBig && inCombatants >= m_TensionCount && !IsPlayingBattleMusic())
	{
		PlayBattleMusic(MusicType::BattleLow);
	}
	else if (isBig && !IsPlayingBattleMusic(MusicType::BattleHigh))
	{
		PlayBattleMusic(MusicType::BattleHigh);
	}
	if (hasGrown || inCombatants == 0)
	{
		m_CombatantsInBattle = inCombatants;
	}
}

engine::Task MusicManager::StopBattleMusicLater(int inTaskId)
{
	co_await engine::Seconds(SECONDS_AFTER_BATTLE);
	if (m_StopBattleMusicTaskID == inTaskId)
	{
		StopBattleMusic();
	}
}

bool MusicManager::CanPlayBigBattleMusic(int inCombatants) const
{
	const auto range = static_cast<float>(m_BigBattleCountMax - m_BigBattleCountMin);
	const auto above = static_cast<float>(inCombatants - m_BigBattleCountMin);
	// Without a range the chance is 0 or 1.
	const float chance = range > 0.0f ? engine::Clamp01(above / range) : (above > 0.0f ? 1.0f : 0.0f);
	return chance >= engine::Random::Range(0.0f, 1.0f);
}

void MusicVolume::HandleStarted()
{
	if (engine::AudioSource* source = GetComponent<engine::AudioSource>())
	{
		RouteToMusic(*source);
	}
}
