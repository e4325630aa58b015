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

// The safe that the player opens in the menu. Its door is blown off after the drilling. Its sounds depend on the kind
// of safe.
class MenuSafe final : public engine::Component
{
public:
	void PlayAnimation(std::function<void()> inOnExplosion);
	// Called by the animation when the door is blown off.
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
