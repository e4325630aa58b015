#pragma once

#include "engine/core/Component.h"
#include "game/assets/bundles/AssetBundlesManager.h"

#include <functional>

namespace engine
{
class Animator;
class AudioClip;
class AudioSource;
} // namespace engine

// The safe that is opened before the player's eyes. Its door is blown off at the end of the drilling, and it sounds as
// good as what it holds.
class MenuSafe final : public engine::Component
{
public:
	void PlayAnimation(std::function<void()> inOnExplosion);
	// The clip tells when the door goes.
	void OnExplosionEvent();
	void OnSkipAnimation();

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	using ClipHolder = std::shared_ptr<ResourceHolder<engine::AudioClip>>;

	engine::Task LoadSounds();
	engine::Task HandleSounds();

	engine::Ref<engine::SceneObject> m_Glow;
	engine::Ref<engine::Animator> Animator;
	engine::Ref<engine::AudioSource> m_AudioSource;
	std::function<void()> m_OnExplosionEvent = [] {};
	ClipHolder m_ResourceHolderIntro;
	ClipHolder m_ResourceHolderLoop;
};
