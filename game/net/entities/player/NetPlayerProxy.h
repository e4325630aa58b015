#pragma once

#include "engine/core/Task.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/net/entities/player/NetPlayerBody.h"

#include <optional>
#include <vector>

class AbilityBase3PV;
class AbilityBulldozer3PV;
class BendModelAccordingAim;
class LootBag;
class ShooterBase3PV;

namespace PlayerDefs
{
enum class PlayerCharacter : int;
}

// Another player's body on a client: stands, moves, aims and shoots as the replicated state says.
class NetPlayerProxy final : public NetPlayerRole
{
public:
	using NetPlayerRole::NetPlayerRole;

	void SetUp() override;
	void Begin(const PlayerToken& inToken) override;
	void HandleUpdate() override;
	void HandlePhysicsStep() override;

	void HandleBulletEvent(CreateBulletEvent& inEvent) override;
	void Handle3PVSendingToSky() override;
	void ForceUpdateAnimatorValues() override;
	void SetInvulnerability(bool inIsActive) override;

private:
	// A weapon that the body may hold.
	struct Weapon3PVHolder
	{
		WeaponDefs::WeaponID m_WeaponID{};
		engine::Ref<engine::SceneObject> m_Model;
		engine::Ref<ShooterBase3PV> m_Shooter;
	};

	void OnAbilityLoaded(AbilityBase3PV& inAbility);
	bool ChangeBody(WeaponDefs::WeaponID inWeapon);
	// Hides the body until the time is over or its model has been loaded.
	engine::Task HideFor(double inSeconds);

	// After the player has left, the body stays for a moment, and its models may still be loading.
	bool HasLeft() const;
	void OnPlayer3PVModelLoaded(PlayerDefs::PlayerCharacter inCharacter, engine::SceneObject& inModel);
	void OnWeapon3PVModelLoaded(WeaponDefs::WeaponID inWeapon, engine::SceneObject& inObject);

	void OnWeaponIDChanged();
	void OnWeaponShootHandling();
	void OnShootReplicated();
	void OnShootChanged();
	void OnReloadChanged();
	void OnActionChanged();
	void OnPOIActionChanged();

	engine::Task HolsterOff();
	engine::Task ShowWhenLowered();
	void Show3PVWeapon(WeaponDefs::WeaponID inWeapon);
	void HandleAnimatorSpecificAction(WeaponDefs::WeaponID inWeapon);
	void HandleShooter(bool inIsShooting);
	// Waits for the muzzle flash, because the state that triggers it arrives later than the bullet's event.
	engine::Task FireBullet(engine::Vector3 inPosition, engine::Vector3 inDirection);
	const Weapon3PVHolder* ActiveWeapon() const;
	engine::Vector3 Target() const;

	std::vector<Weapon3PVHolder> m_LoadedWeapons3PV;
	WeaponDefs::WeaponID m_ActiveWeapon3PV{};
	bool m_IsShooting = false;
	std::optional<bool> m_ReplicatedShoot; // value in the latest state
	engine::Ref<BendModelAccordingAim> m_BendModelAccordingAim;
	engine::Ref<LootBag> m_LootBag;
	engine::Ref<AbilityBulldozer3PV> m_HeavyForm; // null until it is loaded
	PlayerDefs::PlayerCharacter m_Character{};
	int m_CharacterLevel = 0;
	bool m_IsHidden = true; // while the body loads, and after a respawn
	bool m_IsInvulnerable = false;
};
