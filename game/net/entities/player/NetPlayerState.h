#pragma once

#include "engine/core/Subscriptions.h"
#include "engine/core/Template.h"
#include "engine/net/NetBehaviour.h"
#include "game/net/entities/player/NetPlayerBody.h"
#include "game/net/entities/world/NetGetHandlingState.h"
#include "game/net/schema/MoveCommand.h"

#include <memory>
#include <vector>

namespace engine
{
class Animator;
}

namespace TeamAIDefs
{
enum class Side : int;
}

namespace MultiplayerDefs
{
enum class Team : int;
}

class NetPlayerServer;
class OutlineMesh;
class Player_LoadedEvent;
class Player_ReloadRequest;
class Player_ResetEvent;
class Player_TurnEvent;

// Creates a player's body on every peer and keeps the bodies in sync. The player's own client moves it at once
// (client-side prediction) and sends commands; the server's body is authoritative; the other clients display the
// server's state. Each kind of peer has a NetPlayerRole of its own.
class NetPlayerState final : public engine::NetBehaviourOf<IB_PlayerState>,
                             public INetStateHandleBullet,
                             public INetStateHandleDamage,
                             public INetStateHandleInvulnerability,
                             public INetStateHandleFlash,
                             public INetStateHandleJammer
{
public:
	NetPlayerState();
	~NetPlayerState() override;

	// Returns nullptr until the body is built.
	engine::SceneObject* PlayerObject() const { return m_Body.Root.Get(); }
	NetPlayerBody& Body() { return m_Body; }
	// On the server: whether the client has loaded its weapons.
	bool IsPlayerLoaded() const { return m_IsPlayerLoaded; }

	// On the server: call it after placing the body somewhere else.
	void ResetYawPitch(float inYaw, float inPitch);

	// Follows the replicated state, except on the server, where the state follows it. May be nullptr.
	engine::Animator* Animator() const { return m_Animator.Get(); }
	void SetupAnimator(engine::Animator* inAnimator);
	// Shows by the body's outlines whether the player is invulnerable.
	void OutlineInvulnerability(bool inIsActive);

	void HandleBulletEvent(CreateBulletEvent& inEvent) override;
	void HandleDamageEvent(Player_DamageEvent& inEvent) override;
	void HandleInvulnerabilityEvent(Player_InvulnerabilityEvent& inEvent) override;
	void HandleFlashEvent(Player_FlashEvent& inEvent) override;
	void HandleJammerEvent(Player_JammerEvent& inEvent) override;
	void HandleLoadedEvent(Player_LoadedEvent&) { m_IsPlayerLoaded = true; }
	void HandleReloadEvent(Player_ReloadRequest& inEvent);
	void HandleResetEvent(Player_ResetEvent& inEvent);
	void HandleTurnEvent(Player_TurnEvent& inEvent);

	static void Describe(engine::TypeDescription& outType);
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;
	void SimulateController() override;
	void ExecuteCommand(engine::NetCommand& inCommand, bool inIsReset) override;
	void HandleUpdate() override;
	void HandlePhysicsStep() override;

private:
	engine::Task Init();
	const engine::Template& GetTemplate() const;
	std::unique_ptr<NetPlayerRole> MakeRole();
	void SetupControllers();
	void DoInitializationBasedOnTokenBasic(const PlayerToken& inToken);
	void DoInitializationBasedOnTokenCommon(const PlayerToken& inToken);
	void SetArmorParameters(const PlayerToken& inToken);

	void OnCameraFPVLoaded(engine::SceneObject& inCameraHolder, engine::SceneObject& inWeaponsHolder);
	void OnAllWeaponsLoaded();
	void WeaponSelectorOnWeaponSelected(WeaponController* inController);
	void OnSPHPNormalizedChanged();
	void OnIsCarryingBagChanged();
	engine::Task HandleTurn(int inDirection);
	void FindOutlines();

	engine::Template m_ServerTemplate;
	engine::Template m_ControllerTemplate;
	engine::Template m_NonOwnerTemplate;

	NetPlayerBody m_Body;
	engine::Subscriptions m_BodySubscriptions;
	std::unique_ptr<NetPlayerRole> m_Role;
	engine::Ref<engine::Animator> m_Animator;
	bool m_IsPlayerLoaded = false;
	std::vector<engine::Ref<OutlineMesh>> m_OutlineMeshes;
	std::vector<engine::Ref<OutlineMesh>> m_ActiveOutlineMeshes; // hidden by a jammer
	int m_JammerTaskID = 0;
	int m_Flashes = 0; // grenades that still blind the character
};

namespace NetPlayerStateUtilities
{

// The AI side of a team's players.
TeamAIDefs::Side GetTeam(MultiplayerDefs::Team inTeam);

// The correction that the server sends to a client.
enum class ResetState
{
	None = 0,
	Position = 1,
	PositionAndRotation = 2
};

} // namespace NetPlayerStateUtilities
