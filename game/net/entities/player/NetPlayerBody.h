#pragma once

#include "engine/core/Subscriptions.h"
#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/net/schema/CharacterStates.h"

#include <map>

namespace engine
{
class CharacterController;
class NetEntity;
class SceneObject;
} // namespace engine

class B_PlayerMoveCommand;
class CameraController;
class CreateBulletEvent;
class HumanStatus;
class MaskShotHandler;
class NetPlayerState;
class PlayerController;
class PlayerGameData;
class Player_ReloadRequest;
class Player_ResetEvent;
class ReloaderBase;
class WeaponController;
class WeaponSelector;
struct PlayerToken;

// The first-person weapon that a player holds. On the player's client, it tells the server about reloads.
class WeaponHolder final : public engine::Trackable
{
public:
	WeaponHolder() = default;
	~WeaponHolder() override { Release(); }

	void SetOwnerEntity(engine::NetEntity* inEntity) { m_OwnerEntity = inEntity; }
	::WeaponController* WeaponController() const { return m_WeaponController.Get(); }
	// inController is nullptr for empty hands.
	void Take(::WeaponController* inController);
	void Release() { Take(nullptr); }

	// Whether a reload prevents shots. Ends in the middle of the reload, unlike `PlayerGameData::IsReloading`.
	bool IsReloading() const;
	// 0 if it was never reloaded.
	double ReloadEnd(WeaponDefs::WeaponID inWeapon) const;
	// Never shortens a running reload.
	void ExtendReload(WeaponDefs::WeaponID inWeapon, double inEnd);

	// --- Not called yet ---
	::ReloaderBase* Reloader() const { return m_Reloader.Get(); }

private:
	void OnReloadingBegun(bool inWantReload, int inAmount, float inDuration);

	engine::Ref<engine::NetEntity> m_OwnerEntity;
	engine::Ref<::WeaponController> m_WeaponController;
	engine::Ref<::ReloaderBase> m_Reloader;
	engine::Subscriptions m_ReloaderSubscription;
	// Per weapon: after a change, the new weapon needn't wait for the reload of the old one.
	std::map<WeaponDefs::WeaponID, double> m_ReloadEnds;
};

// A player's body on this peer. Everything but the root may be missing.
struct NetPlayerBody
{
	engine::Ref<engine::SceneObject> Root;
	engine::Ref<::PlayerController> Controller;
	engine::Ref<engine::CharacterController> Capsule;
	engine::Ref<HumanStatus> Status;
	engine::Ref<::PlayerGameData> GameData;
	engine::Ref<::CameraController> Camera;
	engine::Ref<::WeaponSelector> Selector;
	engine::Ref<MaskShotHandler> Mask;
	WeaponHolder Weapon;
};

// The behaviour of a player's entity on one kind of peer: the server, the player's own client or another client.
class NetPlayerRole : public engine::Trackable
{
public:
	explicit NetPlayerRole(NetPlayerState& inOwner) : m_Owner(inOwner) {}

	// Called when the body exists, but is still inactive.
	virtual void SetUp() {}
	// Called when the body is active and has the health and speed of its token.
	virtual void Begin(const PlayerToken&) {}
	virtual void HandleCameraLoaded() {}
	virtual void HandleWeaponsLoaded() {}
	virtual void End() {}
	virtual void HandleUpdate() {}
	virtual void HandlePhysicsStep() {}

	// --- On the server ---
	virtual void Execute(B_PlayerMoveCommand&) {}
	virtual void PublishState() {}
	virtual void HandleReloadEvent(Player_ReloadRequest&) {}
	// Call it after placing the body somewhere else.
	virtual void ResetYawPitch(float, float) {}

	// --- On the player's own client ---
	// Call it once per simulation step.
	virtual void QueueCommand() {}
	// Receives the server's result of a command.
	virtual void HandleResult(B_PlayerMoveCommand&) {}
	virtual void HandleResetEvent(Player_ResetEvent&) {}

	// --- On other clients ---
	// Removes the body of a dead player after a while, and brings it back on respawn. Call it before the status is
	// updated.
	virtual void Handle3PVSendingToSky() {}
	// Call it for a new animator, which has no values yet.
	virtual void ForceUpdateAnimatorValues() {}

	// --- On several peers ---
	virtual void HandleBulletEvent(CreateBulletEvent&) {}
	virtual void SetInvulnerability(bool inIsActive);

protected:
	engine::NetEntity& Entity() const;
	IB_PlayerState& State() const;
	NetPlayerBody& Body() const;

	NetPlayerState& m_Owner;
};
