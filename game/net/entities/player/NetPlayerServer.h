#pragma once

#include "engine/core/Task.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/net/entities/player/NetPlayerBody.h"
#include "game/net/entities/player/NetPlayerMovement.h"

#include <memory>
#include <vector>

namespace engine
{
class HitboxBody;
}

class B_PlayerMoveCommand;
class CreateBulletEvent;
class FireCheatWatcher;
class IB_PlayerMoveCommandInput;
class InactivityManager;
class PlayerPose;
class Player_ReloadRequest;
struct HitInfo;

// A player on the server, where his body is the truth: does what his commands say as long as that can be, makes the
// shots that count, and publishes what the others see.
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

	void Execute(B_PlayerMoveCommand& outCommand);
	void PublishState();
	void HandleReloadEvent(Player_ReloadRequest& inEvent);
	void HandleBulletEvent(CreateBulletEvent& inEvent);
	// Somebody has put the body somewhere else.
	void ResetYawPitch(float inYaw, float inPitch) { m_Movement.ResetYawPitch(inYaw, inPitch); }

private:
	// From the command that names a weapon until it fires the client takes at least ten frames.
	static constexpr int FRAMES_TO_FIRE = 9;
	// Shots wait for a change of weapons, or for a reload, which takes a heavy weapon five seconds.
	static constexpr double MAX_WAIT = 8.0;

	// What the client has in hand by its own word, and since which frame.
	struct CommandedWeapon
	{
		WeaponDefs::WeaponID Weapon;
		int Frame;
	};

	// What the others see and hear of his latest shot.
	struct ShownShot
	{
		WeaponDefs::WeaponID Weapon = WeaponDefs::WeaponID::Hands;
		double End = 0.0;
		int Frame = 0; // of the client, when the server's gun fired
	};

	engine::Task UpdateClient();

	void InactivityCheck(const IB_PlayerMoveCommandInput& inInput);
	void HandleWeaponSwitch(const IB_PlayerMoveCommandInput& inInput, int inFrame);
	void NoteCommandedWeapon(WeaponDefs::WeaponID inWeapon);
	void HandleFireing(const IB_PlayerMoveCommandInput& inInput);

	void WatchCommands();
	engine::Task ResetControl();
	engine::Task SimulateReloadHold(int inAmount, WeaponDefs::WeaponID inWeapon, int inId);
	engine::Task WaitForChangingWeapon(engine::Vector3 inPosition, engine::Vector3 inDirection, int inFrame,
	                                   int inSeenFrame);
	// What the client can have seen when it acted, if it does not tell the truth.
	int BelievedFrame(int inNamed) const;
	bool IsBelievable(const CreateBulletEvent& inEvent) const;
	void ShowToOthers(const engine::Vector3& inPosition, const engine::Vector3& inDirection, int inFrame) const;
	WeaponDefs::WeaponID WeaponOfClient(int inFrame) const;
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
	std::unique_ptr<InactivityManager> m_InactivityManager;
	engine::Ref<engine::HitboxBody> m_NetHitboxBody;
	std::unique_ptr<PlayerPose> m_Pose;

	bool m_IsDead = false;
	double m_ResurrectionTimestamp = 0.0;
	double m_ExecutedCommandOwnerTimeStamp; // until when the next command must have come
	double m_SecondsToAnswer;               // after he got control back
	double m_TriggerEnd = 0.0;              // until then he holds it as his last command says
	int m_ReloadHoldTaskID = 0;
	WeaponDefs::WeaponID m_CommandedWeapon = WeaponDefs::WeaponID::Hands; // none yet
	double m_CommandedTimeStamp = 0.0;
	int m_CommandedFrame = 0;                     // of the latest command
	std::vector<CommandedWeapon> m_CommandedGuns; // the last few
	int m_WaitingShots = 0;
	ShownShot m_ShownShot;
};
