#pragma once

#include "engine/core/Task.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/input/actions/InputDefs.h"
#include "game/net/entities/player/NetPlayerBody.h"

class WeaponMaterialFOVSetter;

// Client-side prediction of the local player: sends a command for what the body does in every simulation step, and
// applies the server's corrections.
class NetPlayerController final : public NetPlayerRole
{
public:
	using NetPlayerRole::NetPlayerRole;

	void SetUp() override;
	void HandleWeaponsLoaded() override;
	void End() override;
	void HandleUpdate() override;

	void QueueCommand() override;
	void HandleResult(B_PlayerMoveCommand& inCommand) override;
	void HandleResetEvent(Player_ResetEvent& inEvent) override;
	void SetInvulnerability(bool inIsActive) override;

private:
	using ButtonStateInfo = InputSystem::InputDefs::ButtonStateInfo;

	engine::Vector3 GetShootOffset() const;
	bool WantsToShoot() const;
	WeaponDefs::WeaponID NextCommandedWeapon();

	engine::Task RegisterInput();
	void OnTurnLeftButtonStateChange(const ButtonStateInfo& inState);
	void OnTurnRightButtonStateChange(const ButtonStateInfo& inState);
	void Turn180(int inDirection);
	engine::Task SetPositionAndRotation(engine::Vector3 inPosition, bool inResetRotation, float inYaw, int inId);

	std::vector<engine::Ref<WeaponMaterialFOVSetter>> m_WeaponMaterialFOVSetters;
	double m_BlockInputTimeStamp = 0.0;
	float m_TimeStampController = 0.0f; // of the last command
	float m_TimeStampFromServer = 0.0f; // of the last command with a result
	int m_ResetTaskID = 0;
	WeaponDefs::WeaponID m_CommandedWeapon = WeaponDefs::WeaponID::Hands;
	int m_CommandsOfWeapon = 0;
};
