#pragma once

#include "engine/core/Template.h"
#include "engine/net/NetBehaviour.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/net/entities/player/BodySteering.h"
#include "game/net/entities/world/NetGetHandlingState.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/MoveCommand.h"

namespace engine
{
class Animator;
}

class HumanStatus;
class InactivityManager;
class PlayerController;
class Player_LoadedEvent;
class Player_ReloadRequest;
class Player_ResetEvent;
class Player_TurnEvent;
struct HitInfo;
struct PlayerToken;

// Gives a player's entity its body on every peer, and keeps the bodies alike. The controlling client walks its own at
// once; the server repeats every step and keeps its body near the client's; the others see what the server has.
class NetPlayerState final : public engine::NetBehaviourOf<IB_PlayerState>, public INetStateHandleDamage
{
public:
	NetPlayerState();
	~NetPlayerState() override;

	// The body here; none before it is built.
	engine::SceneObject* PlayerObject() const { return m_Body.Get(); }

	// On the server: the client's body is ready as well.
	bool IsPlayerLoaded() const { return m_IsPlayerLoaded; }

	// For whoever has just put the body somewhere, on the server: the client's goes there as well.
	void ResetYawPitch(float inYaw, float inPitch);

	void HandleDamageEvent(Player_DamageEvent& inEvent) override;
	void HandleLoadedEvent(Player_LoadedEvent& inEvent);
	void HandleResetEvent(Player_ResetEvent& inEvent);
	// Nothing is in the hands yet, and nobody turns half round at once.
	void HandleReloadEvent(Player_ReloadRequest&) {}
	void HandleTurnEvent(Player_TurnEvent&) {}

	static void Describe(engine::TypeDescription& outType);
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;
	void SimulateController() override;
	void ExecuteCommand(engine::NetCommand& inCommand, bool inIsReset) override;
	void MissingCommand() override;
	void HandleUpdate() override;

private:
	engine::Task Init();
	const engine::Template& GetTemplate() const;
	void SetUpIdentity(const PlayerToken& inToken);
	void SetUpStrength(const PlayerToken& inToken);
	void SetUpOwner();
	void SetUpClient();
	void SetUpModel();
	void SetUpArms();
	engine::Task UpdateClient();

	void Walk(const engine::Vector2& inMove, bool inIsSprinting);
	void InactivityCheck(const IB_PlayerMoveCommandInput& inInput);
	void ServerFollowClient(const IB_PlayerMoveCommandInput& inInput);
	void SendReset(bool inWithRotation);
	void QueueCommand(const BodyWish& inWish);

	void HandleDamage(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                  const HitInfo* inHit, bool inIsTransferred);
	void HandleStatusChanged();

	engine::Template m_ServerTemplate;
	engine::Template m_ControllerTemplate;
	engine::Template m_NonOwnerTemplate;
	// What the others see.
	engine::Template m_PoliceModel;
	engine::Template m_HeisterModel;
	// What the player sees of himself.
	engine::Template m_PoliceArms;
	engine::Template m_HeisterArms;

	engine::Ref<engine::SceneObject> m_Body;
	engine::Ref<::PlayerController> m_PlayerController;
	engine::Ref<HumanStatus> m_Status;
	engine::Ref<engine::Animator> m_Animator;
	engine::Ref<BodySteering> m_Steering;
	double m_NextCommand = 0.0; // game time

	// On the server.
	engine::Vector2 m_Move; // of the latest command
	bool m_IsSprinting = false;
	int m_StepsAhead = 0; // walked before their commands came
	double m_NextReset = 0.0;
	bool m_IsPlayerLoaded = false;
	std::unique_ptr<InactivityManager> m_InactivityManager;
	double m_ResurrectionTimestamp = 0.0; // a second after he came back to life
};
