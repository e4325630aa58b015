#pragma once

#include "engine/core/Subscriptions.h"
#include "engine/core/Task.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/entities/player/NetPlayerBody.h"
#include "game/net/entities/player/NetPlayerMovement.h"

#include <memory>
#include <vector>

namespace engine
{
class HitboxBody;
}

class FireCheatWatcher;
class IB_PlayerMoveCommandInput;
class InactivityManager;
class PlayerPose;
struct ClientInfo;
struct HitInfo;

// A player on the authoritative server: executes the client's commands as far as they are plausible, fires the bullets
// that count, and publishes the state for the other clients.
class NetPlayerServer final : public NetPlayerRole
{
public:
	explicit NetPlayerServer(NetPlayerState& inOwner);
	~NetPlayerServer() override;

	void SetUp() override;
	void Begin(const PlayerToken& inToken) override;
	void HandleCameraLoaded() override;
	void End() override;
	void HandleUpdate() override { m_Movement.HandleUpdate(); }

	void Execute(B_PlayerMoveCommand& outCommand) override;
	void PublishState() override;
	void HandleReloadEvent(Player_ReloadRequest& inEvent) override;
	void HandleBulletEvent(CreateBulletEvent& inEvent) override;
	void ResetYawPitch(float inYaw, float inPitch) override { m_Movement.ResetYawPitch(inYaw, inPitch); }

private:
	// A client fires at least ten frames after the command that names the weapon.
	static constexpr int FRAMES_TO_FIRE = 9;
	// In seconds. Shots wait for a change of weapons, or for a reload, which takes a heavy weapon five seconds.
	static constexpr double MAX_WAIT = 8.0;

	// The weapon that the client claims to hold, and since which frame.
	struct CommandedWeapon
	{
		WeaponDefs::WeaponID Weapon;
		int Frame;
	};

	// What the other players see and hear of the latest shot.
	struct ShownShot
	{
		WeaponDefs::WeaponID Weapon = WeaponDefs::WeaponID::Hands;
		double End = 0.0;
		int Frame = 0; // the client's, when the server's gun fired
	};

	engine::Task UpdateClient();

	void NoteRespawn();
	void InactivityCheck(const IB_PlayerMoveCommandInput& inInput);
	void HandleWeaponSwitch(const IB_PlayerMoveCommandInput& inInput, int inFrame);
	void NoteCommandedWeapon(WeaponDefs::WeaponID inWeapon);
	void HandleFireing(const IB_PlayerMoveCommandInput& inInput);

	void CheckCommandTimeout();
	engine::Task ResetControl();
	engine::Task SimulateReloadHold(int inAmount, WeaponDefs::WeaponID inWeapon, int inId);
	engine::Task WaitForChangingWeapon(engine::Vector3 inPosition, engine::Vector3 inDirection, int inFrame,
	                                   ClientInfo inSeen);
	// Clamps the moment that the client claims to have seen to what its ping allows. This limits lag compensation.
	ClientInfo ClampClaimedFrame(int inNamed, float inOffset = 0.0f) const;
	bool IsPlausible(const CreateBulletEvent& inEvent) const;
	void RelayBullet(const engine::Vector3& inPosition, const engine::Vector3& inDirection, int inFrame) const;
	WeaponDefs::WeaponID WeaponOfClient(int inFrame) const;
	// Whether a shot of this weapon may still count.
	bool CanHaveFired(WeaponDefs::WeaponID inWeapon) const;
	WeaponController* FindReadyWeapon(WeaponDefs::WeaponID inWeapon) const;

	void PlayerStateOnDamageReceived(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                                 const HitInfo* inHit, bool inIsTransferred);
	void PlayerStatusOnDestruction(float inRemainingHP, DestructionDefs::DamageType inType, const HitInfo* inHit);
	void PlayerStatusOnReset();
	void HandleIsShooting(bool inIsShooting);
	void ShowShot(const WeaponController& inWeapon);
	void ShowLastRound(const WeaponController& inWeapon, int inFrame);
	bool IsShotShown() const;

	NetPlayerMovement m_Movement;
	engine::Vector3 m_ShootOffset;
	std::unique_ptr<FireCheatWatcher> m_FireCheatWatcher;
	engine::Subscriptions m_BodySubscriptions;
	std::unique_ptr<InactivityManager> m_InactivityManager;
	engine::Ref<engine::HitboxBody> m_NetHitboxBody;
	std::unique_ptr<PlayerPose> m_Pose;

	bool m_IsDead = false;
	double m_ResurrectionTimestamp = 0.0;
	double m_ExecutedCommandOwnerTimeStamp; // when the next command is overdue
	double m_SecondsToAnswer;               // time limit after control was returned
	double m_TriggerTimeout = 0.0;          // until then, the last command's trigger counts
	std::int64_t m_TriggerFrame = -1;       // the latest frame with a command to fire
	bool m_IsTriggerReleased = true;        // by the last command
	int m_ReloadHoldTaskID = 0;
	WeaponDefs::WeaponID m_CommandedWeapon = WeaponDefs::WeaponID::Hands; // no weapon named yet
	double m_CommandedTimeStamp = 0.0;
	int m_CommandedFrame = 0;                     // of the latest command
	std::vector<CommandedWeapon> m_CommandedGuns; // the last few
	int m_WaitingShots = 0;
	ShownShot m_ShownShot;
};
