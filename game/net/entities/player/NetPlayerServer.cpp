#include "game/net/entities/player/NetPlayerServer.h"

#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Connection.h"
#include "engine/net/Hitbox.h"
#include "engine/net/Network.h"
#include "engine/physics/CharacterController.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/text/Timestamp.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/net/entities/combat/NetBody.h"
#include "game/net/entities/combat/NetDamage.h"
#include "game/net/entities/player/CheatWatcher.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/entities/player/PlayerPose.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/camera/CameraController.h"
#include "game/player/control/PlayerController.h"
#include "game/player/shooters/ReloaderBase.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/roster/ClientHolder.h"
#include "game/server/roster/ClientInfo.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/InactivityManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

using engine::Vector3;
using NetPlayerStateUtilities::ResetState;

namespace
{

constexpr double SECONDS_FOR_FIRST_COMMAND = 10.0;
constexpr double SECONDS_FOR_COMMAND = 1.0;
// Two lost packets in a row must not interrupt a burst. If this were any longer, a pistol would fire again.
constexpr double SECONDS_OF_TRIGGER = 6.5 * engine::Time::SERVER_FRAME;
constexpr double SECONDS_AFTER_LOST_CONTROL = 2.0;
constexpr double MAX_SECONDS_TO_ANSWER = 16.0;
constexpr double SECONDS_WITHOUT_CONTROL = 1.0;
constexpr double SECONDS_UNWATCHED_AFTER_RESURRECTION = 1.0;
constexpr double SECONDS_UNTIL_RESURRECTION_IS_KNOWN = 1.0; // to a client with a slow connection

constexpr double PAUSE_AFTER_SWITCH = 0.1;
// From the command that names a weapon until the client has put away the old one and reloads the new one.
constexpr int FRAMES_TO_RELOAD = 23;
constexpr std::size_t MAX_COMMANDED_GUNS = 4;
constexpr double RELOAD_SHOWN_SECONDS = 0.8;

constexpr float MAX_SHIELD = 1000.0f;
constexpr float FARTHEST_HEIGHT = 1001.0f;

constexpr int ACTION_USING = 1;
constexpr int ACTION_CARRYING = 10;

} // namespace

NetPlayerServer::NetPlayerServer(NetPlayerState& inOwner)
    : NetPlayerRole(inOwner), m_Movement(inOwner),
      m_ExecutedCommandOwnerTimeStamp(engine::Time::Now() + SECONDS_FOR_FIRST_COMMAND),
      m_SecondsToAnswer(SECONDS_AFTER_LOST_CONTROL)
{
}

NetPlayerServer::~NetPlayerServer() = default;

// --- Spawn and death ---

void NetPlayerServer::SetUp()
{
	m_BodySubscriptions.Add(Body().Status->OnDamageReceived, this, &NetPlayerServer::PlayerStateOnDamageReceived);
	m_BodySubscriptions.Add(Body().GameData->OnIsShootingChanged, this, &NetPlayerServer::HandleIsShooting);
	m_Owner.StartTask(UpdateClient());
}

void NetPlayerServer::Begin(const PlayerToken&)
{
	m_Movement.Begin(Body().Controller->m_Movement.m_RunSpeed);
	m_FireCheatWatcher = std::make_unique<FireCheatWatcher>();
	m_Pose = std::make_unique<PlayerPose>(*Body().Root);
	m_InactivityManager = std::make_unique<InactivityManager>(&Entity());
	Body().GameData->SetOnPlayerActive([this] { m_InactivityManager->OnPlayerActive(); });
}

// Tells ClientManager about the body, first that it is being created.
engine::Task NetPlayerServer::UpdateClient()
{
	// The entity is assigned to its client only after it was created.
	co_await engine::NextFrame();
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->UpdateClientStartCreating(&Entity(), Body().Root.Get());
	}
	const ClientHolder* client = ClientManager::GetClient(&Entity());
	if (client != nullptr && m_FireCheatWatcher != nullptr)
	{
		m_Movement.SetPlayFabID(client->m_PlayFabID);
		m_FireCheatWatcher->SetPlayFabID(client->m_PlayFabID);
	}
}

void NetPlayerServer::HandleCameraLoaded()
{
	m_NetHitboxBody = NetStateUtils::UpdateNetHitBoxes(*Body().Root);
	m_BodySubscriptions.Add(Body().Status->OnDestruction, this, &NetPlayerServer::PlayerStatusOnDestruction);
	m_BodySubscriptions.Add(Body().Status->OnReset, this, &NetPlayerServer::PlayerStatusOnReset);
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->UpdateClientSceneObject(&Entity(), Body().Root.Get());
	}
}

void NetPlayerServer::End()
{
	m_BodySubscriptions.End();
	if (Body().GameData)
	{
		// The body outlives its entity by a frame, in which its ability can still be used.
		Body().GameData->SetOnPlayerActive(nullptr);
	}
	if (m_FireCheatWatcher != nullptr)
	{
		m_FireCheatWatcher->LogCheats();
		m_Movement.LogCheats();
	}
}

// Bullets pass through the dead.
void NetPlayerServer::PlayerStatusOnDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	if (m_NetHitboxBody)
	{
		m_NetHitboxBody->SetEnabled(false);
	}
}

void NetPlayerServer::PlayerStatusOnReset()
{
	if (m_NetHitboxBody)
	{
		m_NetHitboxBody->SetEnabled(true);
	}
}

void NetPlayerServer::PlayerStateOnDamageReceived(float inDamage, float, float, DestructionDefs::DamageType inType,
                                                  const HitInfo* inHit, bool)
{
	NetStateUtils::SendDamageEvent(*Body().Root, &Entity(), inDamage, inType, inHit);
}

// --- Commands ---

void NetPlayerServer::Execute(B_PlayerMoveCommand& outCommand)
{
	const IB_PlayerMoveCommandInput& input = outCommand.Input();
	NoteRespawn(); // first, because it makes earlier requests outdated
	InactivityCheck(input);
	const ResetState kind = m_Movement.Execute(input, outCommand.ServerFrame());

	IB_PlayerMoveCommandResult& result = outCommand.Result();
	result.SetPosition(Body().Controller->ControllerMove()->State().m_Position);
	result.SetYaw(Body().Controller->GetYaw());
	result.SetTimeStamp(input.TimeStamp());
	if (kind != ResetState::None)
	{
		Body().Controller->ControllerMove()->ForceStop();
		m_Movement.CorrectClient(kind);
	}
	PlayerGameData& data = *Body().GameData;
	*data.ClientInfo() = ClampClaimedFrame(outCommand.ServerFrame());
	m_ShootOffset = input.ShootOffset();
	if (AimPointUpdater* aim = data.AimPointUpdater())
	{
		aim->SetDistance(input.Distance());
		aim->SetHitPosition(Body().Root->Position() + m_ShootOffset);
	}
	if (Body().Camera)
	{
		Body().Camera->ToggleCrouch(input.Crouch() && !input.Sprint(), false);
		Body().Controller->ControllerMove()->ToggleSprint(input.Sprint());
	}
	if (Body().Weapon.WeaponController() != nullptr)
	{
		HandleWeaponSwitch(input, outCommand.ServerFrame());
		HandleFireing(input);
	}
	data.SetIsUsing(input.Using());
	m_ExecutedCommandOwnerTimeStamp = engine::Time::Now() + SECONDS_FOR_COMMAND;
	m_TriggerTimeout = engine::Time::Now() + SECONDS_OF_TRIGGER;
	m_SecondsToAnswer = SECONDS_AFTER_LOST_CONTROL;
}

void NetPlayerServer::NoteRespawn()
{
	const bool wasDead = std::exchange(m_IsDead, Body().Status->IsDeath());
	if (wasDead && !m_IsDead)
	{
		m_ResurrectionTimestamp = engine::Time::Now();
	}
}

void NetPlayerServer::InactivityCheck(const IB_PlayerMoveCommandInput& inInput)
{
	if (m_InactivityManager == nullptr)
	{
		return;
	}
	if (!m_IsDead && engine::Time::Now() > m_ResurrectionTimestamp + SECONDS_UNWATCHED_AFTER_RESURRECTION)
	{
		m_InactivityManager->InactivityCheck(inInput);
	}
	else
	{
		m_InactivityManager->UpdateData(inInput);
	}
}

// --- Weapons ---

void NetPlayerServer::HandleWeaponSwitch(const IB_PlayerMoveCommandInput& inInput, int inFrame)
{
	const auto wanted = static_cast<WeaponDefs::WeaponID>(inInput.WeaponID());
	if (wanted == WeaponDefs::WeaponID::Hands)
	{
		return;
	}
	// The frame never goes back, and is never ahead of the server, whatever a client claims.
	m_CommandedFrame = std::max(m_CommandedFrame, std::min(inFrame, engine::Network::ServerFrame()));
	NoteCommandedWeapon(wanted);
	const WeaponDefs::WeaponID inHand = Body().Weapon.WeaponController()->m_WeaponID;
	// A grenade that was requested before the respawn must not be thrown after it. Nor must the pistol of the last life
	// be drawn again: the client names it until it knows of the respawn.
	const bool isOutdated = m_IsDead || m_CommandedTimeStamp < m_ResurrectionTimestamp;
	const bool isExplosive = WeaponDefs::GetWeaponClass(wanted) == WeaponDefs::WeaponClass::Explosive;
	if (isOutdated &&
	    (isExplosive || engine::Time::Now() < m_ResurrectionTimestamp + SECONDS_UNTIL_RESURRECTION_IS_KNOWN))
	{
		return;
	}
	// An ability's weapon can only be selected by the ability itself.
	if (WeaponDefs::GetWeaponClass(wanted) == WeaponDefs::WeaponClass::Ability || Body().Selector->IsChangingWeapon() ||
	    wanted == inHand)
	{
		return;
	}
	// After a throw, the client holds its gun again immediately.
	const bool hasThrown = WeaponDefs::GetWeaponClass(inHand) == WeaponDefs::WeaponClass::Explosive;
	Body().Selector->SelectWeapon(wanted, hasThrown);
	// The client may have named a weapon that the player doesn't carry.
	if (Body().Selector->IsChangingWeapon())
	{
		Body().Weapon.ExtendReload(inHand, engine::Time::Now() + PAUSE_AFTER_SWITCH);
		m_FireCheatWatcher->Clear();
	}
}

void NetPlayerServer::NoteCommandedWeapon(WeaponDefs::WeaponID inWeapon)
{
	if (m_CommandedWeapon != inWeapon)
	{
		m_CommandedWeapon = inWeapon;
		m_CommandedTimeStamp = engine::Time::Now();
	}
	// Throwables fire no bullets, and the gun is back in the hand immediately.
	if (WeaponDefs::GetWeaponClass(inWeapon) == WeaponDefs::WeaponClass::Explosive ||
	    (!m_CommandedGuns.empty() && m_CommandedGuns.back().Weapon == inWeapon))
	{
		return;
	}
	if (m_CommandedGuns.size() == MAX_COMMANDED_GUNS)
	{
		m_CommandedGuns.erase(m_CommandedGuns.begin());
	}
	m_CommandedGuns.push_back({inWeapon, m_CommandedFrame});
}

void NetPlayerServer::HandleFireing(const IB_PlayerMoveCommandInput& inInput)
{
	WeaponController* weapon = Body().Weapon.WeaponController();
	if (weapon == nullptr)
	{
		return;
	}
	const std::shared_ptr<WeaponItem>& item = weapon->WeaponItem();
	const bool isFiring = inInput.Shoot() && !Body().Weapon.IsReloading() && item != nullptr && item->AmmoCount() > 0;
	// The trigger may be pulled and released in the same frame. The gun still has to fire: others hear it, not the
	// bullet.
	m_TriggerFrame = isFiring ? engine::Time::FrameCount() : m_TriggerFrame;
	m_IsTriggerReleased = !isFiring;
	weapon->SetIsHoldingFire(m_TriggerFrame == engine::Time::FrameCount());
	if (weapon->WeaponAnimator() != nullptr)
	{
		weapon->WeaponAnimator()->SetParameter(PlayerAnimationDefs::ParametersID::ID_AIM, inInput.Aim());
	}
	if (Body().Camera)
	{
		Body().Camera->SetForceAim(inInput.Aim() ? CameraController::ForceAimState::ForceAim
		                                         : CameraController::ForceAimState::ForceUnAim);
	}
}

void NetPlayerServer::HandleReloadEvent(Player_ReloadRequest& inEvent)
{
	if (inEvent.AmmoAmount() >= 0 && Body().Weapon.WeaponController() != nullptr)
	{
		// The request has no timestamp: it was sent just now, or a lost packet ago.
		const WeaponDefs::WeaponID weapon = WeaponOfClient(m_CommandedFrame - FRAMES_TO_RELOAD + FRAMES_TO_FIRE);
		m_Owner.StartTask(SimulateReloadHold(inEvent.AmmoAmount(), weapon, ++m_ReloadHoldTaskID));
	}
}

engine::Task NetPlayerServer::SimulateReloadHold(int inAmount, WeaponDefs::WeaponID inWeapon, int inId)
{
	double start = 0.0;
	const auto isBusy = [&] {
		return Body().Selector && (Body().Selector->IsChangingWeapon() || engine::Time::Now() < start);
	};
	while (isBusy())
	{
		co_await engine::NextFrame();
	}
	// The weapon may have been put away meanwhile.
	const WeaponController* weapon = Body().Selector ? Body().Selector->FindWeaponController(inWeapon) : nullptr;
	const engine::Ref<ReloaderBase> reloader = weapon != nullptr ? weapon->GetComponent<ReloaderBase>() : nullptr;
	if (!reloader)
	{
		co_return;
	}
	// Shells whose requests arrive all at once are still loaded one after the other.
	start = inAmount > 0 ? Body().Weapon.ReloadEnd(inWeapon) : 0.0;
	if (start > engine::Time::Now() + MAX_WAIT)
	{
		co_return; // more shells than any weapon holds
	}
	Body().Weapon.ExtendReload(inWeapon, std::max(start, engine::Time::Now()) + reloader->GetReloadLength());
	while (isBusy())
	{
		co_await engine::NextFrame();
	}
	if (!reloader)
	{
		co_return;
	}
	reloader->ReloadOnServer(inAmount);
	// The player may have put the weapon away meanwhile. Others would see and hear its successor being reloaded.
	const WeaponController* inHand = Body().Weapon.WeaponController();
	State().SetReload(inHand != nullptr && inHand->m_WeaponID == inWeapon);
	co_await engine::Seconds(RELOAD_SHOWN_SECONDS);
	if (inId == m_ReloadHoldTaskID && Entity().IsAttached())
	{
		State().SetReload(false);
	}
}

// --- State for the other clients ---

void NetPlayerServer::PublishState()
{
	IB_PlayerState& state = State();
	const PlayerGameData& data = *Body().GameData;
	const HumanStatus& status = *Body().Status;
	const WeaponController* weapon = Body().Weapon.WeaponController();
	const engine::Animator* animator =
	    weapon != nullptr && weapon->WeaponAnimator() != nullptr ? weapon->WeaponAnimator()->Animator() : nullptr;
	const Vector3 position = Body().Root->Position();

	state.SetShootOffset(m_ShootOffset);
	state.SetShoot(IsShotShown());
	state.SetWeaponID(weapon != nullptr ? static_cast<int>(weapon->m_WeaponID) : 0);
	state.SetSPActual(static_cast<int>(std::clamp(status.ActualSP(), 0.0f, MAX_SHIELD)));
	state.SetSPMax(static_cast<int>(std::clamp(status.MaximumSP(), 0.0f, MAX_SHIELD)));
	state.SetHPNormalized(engine::Clamp01(status.ActualHP() / status.MaximumHP()));
	state.SetIsDeath(status.IsDeath());
	if (m_NetHitboxBody)
	{
		NetStateUtils::FitHitboxes(*m_NetHitboxBody, state.WeaponID());
	}
	state.SetPitch(Body().Controller->GetPitch());
	state.SetYaw(Body().Controller->GetYaw());
	state.SetWeaponShootHandling(
	    animator != nullptr ? animator->GetFloat(PlayerAnimationDefs::ParametersID::ID_SHOOT_HANDLING) : 1.0f);
	if (std::abs(position.Y) > FARTHEST_HEIGHT)
	{
		engine::Log::Error("Invalid Player Position: " + Body().Root->Name());
	}
	state.SetPosition(position);
	state.SetIsCarryingBag(data.IsCarryingBag());
	const int action = data.IsCarryingBag() ? ACTION_CARRYING : 0;
	state.SetPOIAction(data.IsUsingTarget() ? ACTION_USING : action);
	state.SetIsJump(!Body().Controller->ControllerMove()->State().m_IsGrounded);
	if (m_Pose != nullptr)
	{
		m_Pose->Follow(state);
	}
	Body().GameData->SetIsPlayerReady(m_Owner.IsPlayerLoaded());
	CheckCommandTimeout();
}

// --- Clients that stop sending commands ---

void NetPlayerServer::CheckCommandTimeout()
{
	WeaponController* weapon = Body().Weapon.WeaponController();
	// After the timeout, the other players would hear continuous fire until the client is back.
	if (weapon != nullptr && (m_IsTriggerReleased || engine::Time::Now() > m_TriggerTimeout))
	{
		weapon->SetIsHoldingFire(false);
	}
	if (m_Owner.IsPlayerLoaded() && engine::Time::Now() > m_ExecutedCommandOwnerTimeStamp)
	{
		m_Owner.StartTask(ResetControl());
	}
}

engine::Task NetPlayerServer::ResetControl()
{
	engine::Log::Error("!!! ResetControl !!! Time: " + NetStateUtils::GetTimestampAsString());
	m_ExecutedCommandOwnerTimeStamp = engine::Time::Now() + SECONDS_AFTER_LOST_CONTROL;
	m_Movement.Stop();
	const engine::Ref<engine::Connection> client = Entity().Controller();
	if (!client)
	{
		co_return;
	}
	Entity().RevokeControl();
	co_await engine::Seconds(SECONDS_WITHOUT_CONTROL);
	// The client may have left meanwhile.
	if (client && Entity().IsAttached())
	{
		Entity().AssignControl(*client);
		// A client with a slow connection needs a while to learn of that and to answer.
		m_ExecutedCommandOwnerTimeStamp = engine::Time::Now() + m_SecondsToAnswer;
		m_SecondsToAnswer = std::min(2.0 * m_SecondsToAnswer, MAX_SECONDS_TO_ANSWER);
	}
}
