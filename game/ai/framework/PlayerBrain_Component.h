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

// Brain of a player, by which the AI finds and remembers them. Disabled while the player is dead, like the player's
// collider.
class PlayerBrain_Component final : public HumanBrain_Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	void SetupMemory(BasicBrain& outBrain) override;

private:
	void PlayerStatusOnDestruction(float inRemainingHP, DestructionDefs::DamageType, const HitInfo*);
	void PlayerStatusOnRevive();
	engine::Task DisableAfterLanding();
	void EnableCollisions(bool inIsEnabled);
	void OnCameraLoaded(engine::SceneObject&, engine::SceneObject&);

	engine::Ref<PlayerStatus> m_PlayerStatus;
	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon> m_WeaponAssetLoader; // local player only
};
