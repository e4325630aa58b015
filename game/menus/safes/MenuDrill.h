#pragma once

#include "engine/core/Component.h"
#include "game/assets/bundles/AssetBundlesManager.h"

namespace engine
{
class Animator;
class AudioClip;
class AudioSource;
class ClipPlayer;
class ParticleSystem;
} // namespace engine

// Drill of the safe opening in the menu. Drills the safe, then triggers the explosion that opens it.
class MenuDrill final : public engine::Component
{
public:
	// Whether the drilling has begun and the safe hasn't exploded yet.
	bool IsDrilling() const { return m_IsDrilling; }
	void OnExplosionEvent();
	// Skips the rest of the drilling: the safe explodes now.
	void HurryUp();

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Begin();
	void PlaySounds();
	engine::Task HandleAnims();
	void PlayLastPush();
	void StopSparks();

	engine::Ref<engine::ParticleSystem> m_Sparks;
	engine::Ref<engine::SceneObject> m_Light;
	float m_DrillWaitSeconds = 10.0f;
	engine::Ref<engine::ParticleSystem> m_ParticleSystem; // the explosion
	engine::Ref<engine::Animator> CameraAnimator;
	engine::Ref<engine::ClipPlayer> m_Animation;
	engine::Ref<engine::AudioSource> m_AudioSource;
	std::shared_ptr<ResourceHolder<engine::AudioClip>> m_ResourceHolderLoop;
	bool m_IsDrilling = false;
};
