#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"

#include <string>

namespace engine
{
class AudioSource;
}

namespace DestructionDefs
{
enum class DamageType : int;
}

class FlashGrenadeBullet;
struct HitInfo;

// What the local player hears of a flash that blinds him. One at a time: a later flash takes the sounds over. They fade
// when he dies or the round ends.
class FlashGrenadeManager final : public Singletons::ComponentSingleton<FlashGrenadeManager>
{
public:
	// For what covers his screen.
	engine::Event<FlashGrenadeBullet&> OnFlashEffectCreated;
	engine::Event<> OnFlashEffectStopped;

	void Register(FlashGrenadeBullet& outGrenade);
	void Unregister(FlashGrenadeBullet& outGrenade);
	// How strongly it blinds the local player, from 1 to 0.
	static float GetDistanceMult(const FlashGrenadeBullet& inGrenade);
	void StopEffect();

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void HandleFlashExplosion(FlashGrenadeBullet& inGrenade);
	void HandleModeChanged(const std::string& inProperty);
	void HandlePlayerDied(float, DestructionDefs::DamageType, const HitInfo*) { StopEffect(); }
	engine::Task WatchPlayer();
	void PlayAudio(const engine::Ref<engine::AudioSource>& inSource, float inDuration);
	engine::Task StopAudioAfter(engine::Ref<engine::AudioSource> inSource, float inDelay, int inTaskID);
	engine::Task StopAudio(engine::Ref<engine::AudioSource> inSource, int inTaskID);

	engine::Ref<engine::AudioSource> m_Audio;
	engine::Ref<engine::AudioSource> m_Audio2;

	int m_TaskID = 0;
	float m_DistanceMult = 1.0f;
	int m_PlayerGameDataInstanceID = 0; // of the one that is watched
};
