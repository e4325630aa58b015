#include "game/weapons/explosives/FlashGrenadeManager.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/TimedObject.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/weapons/explosives/FlashGrenadeBullet.h"

using State = GameModeBase::GameModeState;

namespace
{

const engine::Registration<FlashGrenadeManager> FLASH_MANAGER_REGISTRATION("FlashGrenadeManager");

constexpr float RINGING_AFTER_FLASH = 1.0f;
constexpr float FADE_DURATION = 1.0f;

} // namespace

void FlashGrenadeManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Audio", &FlashGrenadeManager::m_Audio);
	outType.Field("m_Audio2", &FlashGrenadeManager::m_Audio2);
}

void FlashGrenadeManager::Register(FlashGrenadeBullet& outGrenade)
{
	outGrenade.OnFlashExplosion.Add(this, &FlashGrenadeManager::HandleFlashExplosion);
}

void FlashGrenadeManager::Unregister(FlashGrenadeBullet& outGrenade)
{
	outGrenade.OnFlashExplosion.Remove(this, &FlashGrenadeManager::HandleFlashExplosion);
}

float FlashGrenadeManager::GetDistanceMult(const FlashGrenadeBullet& inGrenade)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player == nullptr || player->HumanTransform() == nullptr)
	{
		return 1.0f;
	}
	const float distance = engine::Distance(inGrenade.Holder().Position(), player->HumanTransform()->Position());
	const BulletProperties& flash = inGrenade.Properties();
	const float band = flash.FalloffDistanceMax - flash.FalloffDistanceMin;
	const float way = distance - flash.FalloffDistanceMin;
	return band > 0.0f ? 1.0f - engine::Clamp01(way / band) : (way > 0.0f ? 0.0f : 1.0f);
}

// --- The flash ---

void FlashGrenadeManager::HandleFlashExplosion(FlashGrenadeBullet& inGrenade)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player == nullptr || player->HumanState() == nullptr || player->HumanState()->IsDeath())
	{
		return;
	}
	OnFlashEffectCreated(inGrenade);
	m_DistanceMult = GetDistanceMult(inGrenade);
	++m_TaskID;
	PlayAudio(m_Audio, inGrenade.Properties().SecondaryDamage);
	PlayAudio(m_Audio2, inGrenade.Properties().SecondaryDamage);
}

void FlashGrenadeManager::PlayAudio(const engine::Ref<engine::AudioSource>& inSource, float inDuration)
{
	if (inSource)
	{
		inSource->SetVolume(m_DistanceMult);
		inSource->Play();
		StartTask(StopAudioAfter(inSource, inDuration + RINGING_AFTER_FLASH, m_TaskID));
	}
}

engine::Task FlashGrenadeManager::StopAudioAfter(engine::Ref<engine::AudioSource> inSource, float inDelay, int inTaskID)
{
	co_await engine::Seconds(inDelay);
	co_await StopAudio(inSource, inTaskID);
}

engine::Task FlashGrenadeManager::StopAudio(engine::Ref<engine::AudioSource> inSource, int inTaskID)
{
	const TimeManipulation::TimedObjectNotCompensate fade(FADE_DURATION);
	while (inSource && inTaskID == m_TaskID)
	{
		if (fade.Normalized() >= 1.0f)
		{
			inSource->Stop();
			break;
		}
		inSource->SetVolume((1.0f - fade.Normalized01()) * m_DistanceMult);
		co_await engine::NextFrame();
	}
}

void FlashGrenadeManager::StopEffect()
{
	OnFlashEffectStopped();
	++m_TaskID;
	StartTask(StopAudio(m_Audio, m_TaskID));
	StartTask(StopAudio(m_Audio2, m_TaskID));
}

// --- Early end ---

void FlashGrenadeManager::HandleEnabled()
{
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		Listen(mode->PropertyChanged, &FlashGrenadeManager::HandleModeChanged);
	}
	StartTask(WatchPlayer());
}

void FlashGrenadeManager::HandleModeChanged(const std::string& inProperty)
{
	if (inProperty != "GameState")
	{
		return;
	}
	const GameModeBase& mode = *GameManager::CurrentGameMode();
	if (mode.IsShowingResults())
	{
		StopEffect();
	}
	else if (mode.GameState() != State::Unknown && mode.GameState() != State::Quit && Holder().IsActive())
	{
		// The player may have a new body now.
		StartTask(WatchPlayer());
	}
}

engine::Task FlashGrenadeManager::WatchPlayer()
{
	engine::Until isNew([this] {
		const PlayerGameData* player = PlayerGameData::CurrentClient();
		return player != nullptr && player->InstanceId() != m_PlayerGameDataInstanceID &&
		       player->HumanState() != nullptr;
	});
	co_await isNew;
	const PlayerGameData& player = *PlayerGameData::CurrentClient();
	m_PlayerGameDataInstanceID = player.InstanceId();
	player.HumanState()->OnDestruction.Remove(this, &FlashGrenadeManager::HandlePlayerDied);
	player.HumanState()->OnDestruction.Add(this, &FlashGrenadeManager::HandlePlayerDied);
}
