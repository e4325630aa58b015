#pragma once

#include "game/ai/framework/HumanBrain_Component.h"

namespace engine
{
class CharacterController;
}

class PlayerStatus;

namespace Fetchwell::AssetLoading::AssetLoaders
{
class AssetLoader_Weapon;
} // namespace Fetchwell::AssetLoading::AssetLoaders

// Gives a player the brain by which others find and remember him. The dead have none, and nobody bumps into them.
class PlayerBrain_Component final : public HumanBrain_Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDestroyed() override;

protected:
	void SetupMemory(BasicBrain& outBrain) override;

private:
	void PlayerStatusOnDestruction(float inRemainingHP, DestructionDefs::DamageType, const HitInfo*);
	void PlayerStatusOnRevive();
	void EnableCollisions(bool inIsEnabled);
	void OnCameraLoaded(engine::SceneObject&, engine::SceneObject&);

	engine::Ref<PlayerStatus> m_PlayerStatus;
	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon> m_WeaponAssetLoader; // at his own machine
};
