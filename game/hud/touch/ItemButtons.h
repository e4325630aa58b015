#pragma once

#include "engine/core/Subscriptions.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/hud/touch/Button.h"

#include <vector>

namespace engine
{
class Image;
class Label;
class ParticleSystem;
} // namespace engine

class AbilityProgressHandler;
class WeaponItem;

namespace InputSystem::TouchControls
{

// Throws the player's throwable, and shows how many are left.
class ExplosivesButton final : public Button
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

private:
	engine::Task HandleStartInitialize();
	void Init();
	void OnAmmoChange(int inCount);
	void UpdateAmmo(int inCount);
	void EnableDetails(bool inIsEnabled);

	std::vector<engine::Ref<engine::Label>> m_CountTexts;
	engine::Ref<engine::Image> m_PrimaryImage;
	engine::Ref<engine::Image> m_SecondaryImage;

	bool m_WantEnable = false;
	bool m_Initialized = false;
	std::shared_ptr<WeaponItem> m_WeaponItem;
	engine::Subscriptions m_AmmoSubscription;
	SpriteLoader::RequestHolder m_RequestHolder;
	SpriteLoader::RequestHolder m_RequestHolderSecondary;
};

// Plays a particle effect if the ability is ready when the button appears, except for self-healing.
class AbilityButton final : public Button
{
public:
	static void Describe(engine::TypeDescription& outType) { Button::Describe(outType); }
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;

private:
	engine::Ref<engine::SceneObject> m_AbilityParticles;
	engine::Ref<engine::ParticleSystem> m_ParticleSystem;
	engine::Ref<AbilityProgressHandler> m_AbilityProgressHandler;
	float m_ButtonSizeDelta = 0.0f; // original width, before the player's layout applies
};

} // namespace InputSystem::TouchControls
