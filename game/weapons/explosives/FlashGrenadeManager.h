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

// The sounds that the local player hears when blinded by a flash. A later flash takes them over. They fade out when the
// player dies or the round ends.
class FlashGrenadeManager final : public Singletons::ComponentSingleton<FlashGrenadeManager>
{
public:
	// For the overlay that covers the player's screen.
	engine::Event<FlashGrenadeBullet&> OnFlashEffectCreated;
	engine::Event<> OnFlashEffectStopped;

	void Register(FlashGrenadeBullet& outGrenade);
	void Unregister(FlashGrenadeBullet& outGrenade);
	// Returns the strength with which it blinds the local player, from 1 to 0.
	static float GetDistanceMult(const FlashGrenadeBullet& inGrenade);
	void StopEffect();

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;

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
	int m_PlayerGameDataInstanceID = 0; // ID of the player being watched
};
