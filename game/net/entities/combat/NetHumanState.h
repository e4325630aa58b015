#pragma once

#include "engine/core/Template.h"
#include "engine/net/NetBehaviour.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/net/entities/world/NetGetHandlingState.h"
#include "game/net/schema/CharacterStates.h"

#include <vector>

namespace engine
{
class Animator;
class HitboxBody;
} // namespace engine

class AbilityBase3PV;
class AbilityBulldozer3PV;
class HumanAnimator;
class HumanData;
class HumanGameData;
class HumanStatus;
class MaskShotHandler;
class OutlineMesh;
class ShooterBase3PV;
struct HitInfo;
struct PlayerToken;

namespace Fetchwell::AssetLoading::AssetLoaders
{
class Weapon3PVManipulatorWithLoader;
} // namespace Fetchwell::AssetLoading::AssetLoaders

// Replicates a bot's character. The server's copy runs the AI and takes the damage; the clients' copies display it.
class NetHumanState final : public engine::NetBehaviourOf<IB_SoldierStateWithGrenade>,
                            public INetStateHandleBullet,
                            public INetStateHandleDamage,
                            public INetStateHandleInvulnerability,
                            public INetStateHandleFlash,
                            public INetStateHandleJammer
{
public:
	void HandleBulletEvent(CreateBulletEvent& inEvent) override;
	void HandleDamageEvent(Player_DamageEvent& inEvent) override;
	void HandleInvulnerabilityEvent(Player_InvulnerabilityEvent& inEvent) override;
	void HandleFlashEvent(Player_FlashEvent& inEvent) override;
	void HandleJammerEvent(Player_JammerEvent& inEvent) override;

	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;
	void HandleUpdate() override;
	void HandleLateUpdate() override;

private:
	using Outlines = std::vector<engine::Ref<OutlineMesh>>;

	void LoadTemplate();
	void OnTemplateLoaded(std::shared_ptr<engine::Template> inTemplate);
	void SetupControllers();
	void SetupBrain(const PlayerToken& inToken);
	// Called before and after the character is activated.
	void DoInitializationBasedOnToken(const PlayerToken& inToken);
	void DoLateInitializationBasedOnToken(const PlayerToken& inToken);
	void SetupThrower(const PlayerToken& inToken);
	void SetupWeapons(const PlayerToken& inToken);
	void AttachRagdoll();
	void SetupAnimator(engine::Animator* inAnimator);
	// Makes the reload animation last as long as the weapon's reload time. On the server, the end of the clip lets the
	// character shoot again.
	void FitReloadClip(WeaponDefs::WeaponID inWeapon);
	void HandleRagdoll(RagdollController::RagdollState inState);
	void HandleWeaponLoaded(engine::SceneObject& inWeapon, WeaponDefs::WeaponID inWeaponID);
	void HandleModelLoaded(engine::SceneObject& inModel);
	void AnimateDrillUse();
	bool IsUsingDrill() const;

	// --- The server ---
	void DoOwnerStuff();
	void ApplyArmor(const PlayerToken& inToken);
	void ApplyMatchStrength();
	void HandleDamage(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                  const HitInfo* inHit, bool inIsTransferred);

	// --- Clients ---
	void DoNonOwnerStuff();
	void OnEnemySpawnedOnClient();
	void OnWeaponIDChanged();
	void OnShootChanged();
	void OnReloadChanged();
	void OnSPHPNormalizedChanged();
	void OnShootOffsetChanged();
	bool HasAim() const;
	float ClimbingSpeed(const engine::Vector3& inMove) const;
	void OnAbility3PVLoaded(AbilityBase3PV& inAbility);
	// Heavy units have a different body. Returns whether the body was changed.
	bool ChangeBody(WeaponDefs::WeaponID inWeapon);
	void HandleHeavyFire();
	void FindOutlines();

	engine::Ref<engine::SceneObject> m_Transform; // the character; null until its template is loaded
	bool m_IsOwner = false;
	engine::Ref<HumanStatus> m_HumanStatus;
	engine::Ref<HumanGameData> m_HumanGameData;
	engine::Ref<HumanData> m_HumanData;
	engine::Ref<MaskShotHandler> m_MaskShotHandler;
	engine::Ref<engine::HitboxBody> m_NetHitboxBody; // on the server
	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader> m_WeaponManipulator;
	engine::Ref<engine::Animator> m_Animator; // null while the body is a ragdoll
	engine::Ref<engine::Animator> m_LastValidAnimator;
	engine::Ref<engine::SceneObject> m_ShootingTransform; // on clients: what the weapon points at
	engine::Ref<engine::SceneObject> m_Chest;
	engine::Vector3 m_Aim; // the direction in which the upper body bends
	std::vector<engine::Ref<ShooterBase3PV>> m_LoadedWeapons3PV;
	engine::Ref<ShooterBase3PV> m_ActiveWeapon3PV;
	engine::Ref<AbilityBulldozer3PV> m_HeavyForm; // null until it is loaded
	Outlines m_OutlineMeshes;
	Outlines m_ActiveOutlineMeshes; // hidden by a jammer
	int m_JammerTaskID = 0;
	int m_Flashes = 0; // grenades that still blind the character
};
