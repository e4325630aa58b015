#pragma once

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

// Gives a player's entity its body on every peer and keeps the bodies alike. His own client moves him at once and tells
// the server what it does; the server's body is the truth; all others see what the server has. Each kind of peer has a
// role of its own for that.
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

	// The body here; none before it is built.
	engine::SceneObject* PlayerObject() const { return m_Body.Root.Get(); }
	NetPlayerBody& Body() { return m_Body; }
	// On the server: the client's weapons are in his hands.
	bool IsPlayerLoaded() const { return m_IsPlayerLoaded; }

	// On the server, for whoever has just put the body somewhere.
	void ResetYawPitch(float inYaw, float inPitch);

	// The animator that follows the state, or leads it on the server. None while there is none.
	engine::Animator* Animator() const { return m_Animator.Get(); }
	void SetupAnimator(engine::Animator* inAnimator);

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
	std::unique_ptr<NetPlayerRole> m_Role;
	engine::Ref<engine::Animator> m_Animator;
	bool m_IsPlayerLoaded = false;
	std::vector<engine::Ref<OutlineMesh>> m_OutlineMeshes;
	std::vector<engine::Ref<OutlineMesh>> m_ActiveOutlineMeshes; // that a jammer has hidden
	int m_JammerTaskID = 0;
};

namespace NetPlayerStateUtilities
{

// On which side of the fight a team's players stand.
TeamAIDefs::Side GetTeam(MultiplayerDefs::Team inTeam);

// What the server sends back with a player who has strayed.
enum class ResetState
{
	None = 0,
	Position = 1,
	PositionAndRotation = 2
};

} // namespace NetPlayerStateUtilities
