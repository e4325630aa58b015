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
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/camera/CameraController.h"
#include "game/player/control/PlayerController.h"
#include "game/player/hands/WeaponController.h"
#include "game/player/hands/WeaponSelector.h"
#include "game/player/shooters/ReloaderBase.h"
#include "game/server/roster/ClientHolder.h"
#include "game/server/roster/ClientInfo.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/InactivityManager.h"

using engine::Vector3;
using NetPlayerStateUtilities::ResetState;

namespace
{

constexpr auto STEP = static_cast<float>(engine::Time::SERVER_FRAME);

constexpr float LEAST_SNAP2 = 0.04f;        // 0.2 m
constexpr float TELEPORT_THRESHOLD2 = 9.0f; // 3 m: further off he is put back
constexpr float RESPAWN_THRESHOLD2 = 25.0f; // 5 m: and turned as well
constexpr float THIN_BODY = 0.1f;
// The body is pulled to where its client has it, and helped past edges, but all in all nobody gets on faster than that
// many times his legs.
constexpr float FASTEST_LEGS = 1.25f;
constexpr float LONGEST_JUMP = 3.0f;
// So far the body may run ahead of what it was told, or behind.
constexpr double MOST_SECONDS_TO_MOVE = 0.25;
constexpr float SAME_RESET2 = 0.01f;
constexpr double RESET_PAUSE = 0.2;
constexpr double PLACEMENT_SECONDS = 1.0;

constexpr double SECONDS_FOR_FIRST_COMMAND = 10.0;
constexpr double SECONDS_FOR_COMMAND = 1.0;
constexpr double SECONDS_AFTER_LOST_CONTROL = 2.0;
constexpr double MOST_SECONDS_TO_ANSWER = 16.0;
constexpr double SECONDS_WITHOUT_CONTROL = 1.0;
constexpr double SECONDS_UNWATCHED_AFTER_RESURRECTION = 1.0;

constexpr double PAUSE_AFTER_SWITCH = 0.1;
// From the command that names a weapon until its client has put the other one away, and reloads the new one.
constexpr int FRAMES_TO_RELOAD = 23;
constexpr std::size_t MOST_COMMANDED_GUNS = 4;
constexpr double RELOAD_SHOWN_SECONDS = 0.8;

constexpr float MOST_SHIELD = 1000.0f;
constexpr float FARTHEST_HEIGHT = 1001.0f;
constexpr Vector3 HIDING_PLACE{0.0f, 1000.0f, 0.0f};

constexpr int ACTION_USING = 1;
constexpr int ACTION_CARRYING = 10;

// On the ground; whoever falls is as fast as he is.
Vector3 Shorten(const Vector3& inVelocity, float inFastest)
{
	const float speed = std::hypot(inVelocity.X, inVelocity.Z);
	const float share = speed > inFastest ? std::max(inFastest, 0.0f) / speed : 1.0f;
	return {inVelocity.X * share, inVelocity.Y, inVelocity.Z * share};
}

// Metres a second for a body that pushes against something, so far from where its client has it. The two may slide off
// to different sides; if the server's were drawn back only gently, the player would be put there in the end.
Vector3 PullHindered(const Vector3& inOffset)
{
	constexpr float FREE_WAY = 0.2f;
	constexpr float HASTE = 20.0f; // a second
	const float distance = std::hypot(inOffset.X, inOffset.Z);
	const float haste = std::min(HASTE, 1.0f / engine::Time::Delta()) - 1.0f; // not past him in one long frame
	const float share = distance > FREE_WAY ? 1.0f + haste * (distance - FREE_WAY) / distance : 1.0f;
	return {inOffset.X * share, inOffset.Y, inOffset.Z * share};
}

// Nobody is lifted to where no jump leads, or he would climb on what he can't get over.
bool CanBeLifted(const Vector3& inOffset, const Vector3& inPlace)
{
	constexpr float HIGHEST_JUMP = 1.0f;
	return inOffset.Y <= 0.0f || NetStateUtils::DoCapsuleCast(inPlace, -Vector3::Up(), HIGHEST_JUMP, THIN_BODY);
}

} // namespace

NetPlayerServer::NetPlayerServer(NetPlayerState& inOwner)
    : NetPlayerRole(inOwner), m_ExecutedCommandOwnerTimeStamp(engine::Time::Now() + SECONDS_FOR_FIRST_COMMAND),
      m_SecondsToAnswer(SECONDS_AFTER_LOST_CONTROL)
{
}

NetPlayerServer::~NetPlayerServer() = default;

// --- Life ---

void NetPlayerServer::SetUp()
{
	Body().Status->OnDamageReceived.Add(this, &NetPlayerServer::PlayerStateOnDamageReceived);
	m_Owner.StartTask(UpdateClient());
}

void NetPlayerServer::Begin(const PlayerToken&)
{
	m_RunCheatWatcher = std::make_unique<RunCheatWatcher>(RESPAWN_THRESHOLD2, Body().Controller->m_Movement.m_RunSpeed);
	m_FireCheatWatcher = std::make_unique<FireCheatWatcher>();
	m_InactivityManager = std::make_unique<InactivityManager>(&Entity());
	Body().GameData->SetOnPlayerActive([this] { m_InactivityManager->OnPlayerActive(); });
}

// Tells the roster of the body, first that it is on its way.
engine::Task NetPlayerServer::UpdateClient()
{
	// Its client is given the entity only once that has been made.
	co_await engine::NextFrame();
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->UpdateClientStartCreating(&Entity(), Body().Root.Get());
	}
	const ClientHolder* client = ClientManager::GetClient(&Entity());
	if (client != nullptr && m_RunCheatWatcher != nullptr)
	{
		m_RunCheatWatcher->SetPlayFabID(client->m_PlayFabID);
		m_FireCheatWatcher->SetPlayFabID(client->m_PlayFabID);
	}
}

void NetPlayerServer::HandleCameraLoaded()
{
	m_NetHitboxBody = NetStateUtils::UpdateNetHitBoxes(*Body().Root);
	Body().Status->OnDestruction.Add(this, &NetPlayerServer::PlayerStatusOnDestruction);
	Body().Status->OnReset.Add(this, &NetPlayerServer::PlayerStatusOnReset);
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->UpdateClientSceneObject(&Entity(), Body().Root.Get());
	}
}

void NetPlayerServer::End()
{
	if (Body().Status)
	{
		Body().Status->OnDamageReceived.Remove(this, &NetPlayerServer::PlayerStateOnDamageReceived);
		Body().Status->OnDestruction.Remove(this, &NetPlayerServer::PlayerStatusOnDestruction);
		Body().Status->OnReset.Remove(this, &NetPlayerServer::PlayerStatusOnReset);
	}
	if (m_FireCheatWatcher != nullptr)
	{
		m_FireCheatWatcher->LogCheats();
		m_RunCheatWatcher->LogCheats();
	}
}

// Shots go through the dead.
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

// --- Moving ---

void NetPlayerServer::HandleUpdate()
{
	if (ControllerMove* move = Body().Controller->ControllerMove())
	{
		const bool isBehind = m_SecondsToMove > -MOST_SECONDS_TO_MOVE;
		const float delta = engine::Time::Delta();
		const float step = move->GetMoveSpeed() * delta;
		const Vector3 start = Body().Root->Position();
		m_SecondsToMove = std::max(m_SecondsToMove - delta, -MOST_SECONDS_TO_MOVE);
		m_WayToMakeUp = std::min(m_WayToMakeUp + FASTEST_LEGS * step, LONGEST_JUMP);
		Vector3& offset = m_InputHolder.m_ControllerDirection;
		const bool isHindered = move->IsHindered();
		const Vector3 pull = Shorten(isHindered ? PullHindered(offset) : offset, (m_WayToMakeUp - step) / delta);
		move->UpdateInternal(delta, isBehind ? m_InputHolder.m_InputVector : engine::Vector2(), pull);
		if (isHindered)
		{
			offset -= Vector3(pull.X, 0.0f, pull.Z) * delta;
		}
		const Vector3 way = Body().Root->Position() - start;
		m_WayToMakeUp = std::max(m_WayToMakeUp - std::hypot(way.X, way.Z), 0.0f);
	}
	if (ControllerLook* look = Body().Controller->ControllerLook())
	{
		look->ApplyYawPitchToTransforms(m_InputHolder.m_Yaw, m_InputHolder.m_Pitch);
	}
}

// A client that draws two frames a second lives slowly. If its body ran on between the commands, it would have to be
// put back again and again.
void NetPlayerServer::FollowClock(float inTimeStamp)
{
	const double passed = inTimeStamp - std::exchange(m_ClientTimeStamp, inTimeStamp);
	// Also where that is no number.
	m_SecondsToMove = passed >= 0.0 ? std::min(m_SecondsToMove + passed, MOST_SECONDS_TO_MOVE) : 0.0;
}

void NetPlayerServer::ResetYawPitch(float inYaw, float inPitch)
{
	m_InputHolder = {.m_InputVector = {}, .m_ControllerDirection = {}, .m_Yaw = inYaw, .m_Pitch = inPitch};
	m_LeftPosition = m_LastClientPosition;
	m_PlacementEnd = engine::Time::Now() + PLACEMENT_SECONDS;
	m_LastResetEventTimeStamp = 0.0;
	FireResetMessage(ResetState::PositionAndRotation);
}

void NetPlayerServer::Execute(B_PlayerMoveCommand& outCommand)
{
	const IB_PlayerMoveCommandInput& input = outCommand.Input();
	InactivityCheck(input);
	FollowClock(input.TimeStamp());
	const ResetState kind = HandleOwnerMovement(input, outCommand.ServerFrame());

	IB_PlayerMoveCommandResult& result = outCommand.Result();
	result.SetPosition(Body().Controller->ControllerMove()->State().m_Position);
	result.SetYaw(Body().Controller->GetYaw());
	result.SetTimeStamp(input.TimeStamp());
	if (kind != ResetState::None)
	{
		Body().Controller->ControllerMove()->ForceStop();
		FireResetMessage(kind);
	}
	PlayerGameData& data = *Body().GameData;
	data.ClientInfo()->m_ServerFrame = BelievedFrame(outCommand.ServerFrame());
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
	m_SecondsToAnswer = SECONDS_AFTER_LOST_CONTROL;
}

void NetPlayerServer::InactivityCheck(const IB_PlayerMoveCommandInput& inInput)
{
	if (!Body().Status->IsDeath() && m_IsDead)
	{
		m_ResurrectionTimestamp = engine::Time::Now() + SECONDS_UNWATCHED_AFTER_RESURRECTION;
	}
	m_IsDead = Body().Status->IsDeath();
	if (m_InactivityManager == nullptr)
	{
		return;
	}
	if (!m_IsDead && engine::Time::Now() > m_ResurrectionTimestamp)
	{
		m_InactivityManager->InactivityCheck(inInput);
	}
	else
	{
		m_InactivityManager->UpdateData(inInput);
	}
}

bool NetPlayerServer::IsFromBeforePlacement(const Vector3& inPosition) const
{
	return engine::Time::Now() < m_PlacementEnd &&
	       (inPosition - m_LeftPosition).SquaredLength() < (inPosition - Body().Root->Position()).SquaredLength();
}

ResetState NetPlayerServer::HandleOwnerMovement(const IB_PlayerMoveCommandInput& inInput, int inFrame)
{
	m_LastClientPosition = inInput.ControllerPosition();
	if (IsFromBeforePlacement(m_LastClientPosition))
	{
		return ResetState::None;
	}
	Vector3 offset = TryToSetPositionOfTheController(inInput.ControllerPosition());
	const float distance2 = offset.SquaredLength();
	// No older than his line explains; what got lost goes twice.
	const engine::Connection* client = Entity().Controller();
	const double way = client != nullptr ? 2.0 * client->Ping() : 0.0;
	const int oldest =
	    engine::Network::ServerFrame() - static_cast<int>(std::min(way, 1.0) / engine::Time::SERVER_FRAME);
	const bool isValid = m_RunCheatWatcher->IsEventValid({{std::max(inFrame, oldest)}, offset});
	ControllerMove& move = *Body().Controller->ControllerMove();
	move.m_InputState.m_IsJumpKeyDown = inInput.Jump();
	move.m_InputState.m_IsCrouchKeyDown = inInput.Crouch();
	if (distance2 > TELEPORT_THRESHOLD2)
	{
		// He is put back, and stays as far off until he hears of it: that says nothing of him.
		m_RunCheatWatcher->Clear();
	}
	if (!isValid || distance2 > TELEPORT_THRESHOLD2)
	{
		m_InputHolder.m_InputVector = {};
		m_InputHolder.m_ControllerDirection = {};
		move.UpdateInternal(STEP, {}, {});
		return distance2 > RESPAWN_THRESHOLD2 ? ResetState::PositionAndRotation : ResetState::Position;
	}
	if (!CanBeLifted(offset, inInput.ControllerPosition()))
	{
		offset.Y = 0.0f;
	}
	m_InputHolder = {.m_InputVector = {inInput.MoveAxisHorizontal(), inInput.MoveAxisVertical()},
	                 .m_ControllerDirection = offset,
	                 .m_Yaw = inInput.Yaw(),
	                 .m_Pitch = inInput.Pitch()};
	return ResetState::None;
}

// How far the client is off. Where only an edge keeps the server's body back, it is helped past that.
Vector3 NetPlayerServer::TryToSetPositionOfTheController(const Vector3& inPosition)
{
	const Vector3 start = Body().Root->Position();
	const Vector3 offset = inPosition - start;
	const float distance2 = offset.SquaredLength();
	if (distance2 < LEAST_SNAP2 || distance2 > TELEPORT_THRESHOLD2)
	{
		return offset;
	}
	const float distance = offset.Length();
	const Vector3 direction = offset / distance;
	if (distance <= m_WayToMakeUp && CanBeLifted(offset, inPosition) &&
	    NetStateUtils::DoCapsuleCast(start, direction, distance, Body().Capsule->Radius()) &&
	    !NetStateUtils::DoCapsuleCast(start, direction, distance, THIN_BODY))
	{
		m_WayToMakeUp -= distance;
		Body().Root->SetPosition(inPosition);
		return Vector3::Zero();
	}
	return offset;
}

void NetPlayerServer::FireResetMessage(ResetState inKind)
{
	const Vector3 position = Body().Root->Position();
	if (engine::Time::Now() < m_LastResetEventTimeStamp &&
	    (m_LastResetEventPosition - position).SquaredLength() < SAME_RESET2)
	{
		return;
	}
	m_LastResetEventTimeStamp = engine::Time::Now() + RESET_PAUSE;
	m_LastResetEventPosition = position;
	const auto reset = Player_ResetEvent::Create(&Entity(), engine::EventTargets::EntityOnlyController);
	reset->SetPosition(position);
	reset->SetResetRotation(inKind == ResetState::PositionAndRotation);
	reset->SetYaw(m_InputHolder.m_Yaw);
	engine::Network::Send(reset);
}

// --- Weapons ---

void NetPlayerServer::HandleWeaponSwitch(const IB_PlayerMoveCommandInput& inInput, int inFrame)
{
	const auto wanted = static_cast<WeaponDefs::WeaponID>(inInput.WeaponID());
	if (wanted == WeaponDefs::WeaponID::Hands)
	{
		return;
	}
	// Time goes on, and nobody is ahead of the server, whatever a client says.
	m_CommandedFrame = std::max(m_CommandedFrame, std::min(inFrame, engine::Network::ServerFrame()));
	NoteCommandedWeapon(wanted);
	const WeaponDefs::WeaponID inHand = Body().Weapon.WeaponController()->m_WeaponID;
	// What belongs to an ability is handed out by that alone.
	if (WeaponDefs::GetWeaponClass(wanted) == WeaponDefs::WeaponClass::Ability || Body().Selector->IsChangingWeapon() ||
	    wanted == inHand)
	{
		return;
	}
	// After a throw the client has its gun back at once.
	const bool hasThrown = WeaponDefs::GetWeaponClass(inHand) == WeaponDefs::WeaponClass::Explosive;
	Body().Selector->SelectWeapon(wanted, hasThrown);
	// He may have named one that he does not carry.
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
	// What is thrown makes no shots, and the gun is back in the hand at once.
	if (WeaponDefs::GetWeaponClass(inWeapon) == WeaponDefs::WeaponClass::Explosive ||
	    (!m_CommandedGuns.empty() && m_CommandedGuns.back().Weapon == inWeapon))
	{
		return;
	}
	if (m_CommandedGuns.size() == MOST_COMMANDED_GUNS)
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
	weapon->SetIsHoldingFire(inInput.Shoot() && !Body().Weapon.IsReloading() && item != nullptr &&
	                         item->AmmoCount() > 0);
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
		// It does not say when it was sent: about now, or a lost packet ago.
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
	// It may be in his hand no more.
	const WeaponController* weapon = Body().Selector ? Body().Selector->FindWeaponController(inWeapon) : nullptr;
	const engine::Ref<ReloaderBase> reloader = weapon != nullptr ? weapon->GetComponent<ReloaderBase>() : nullptr;
	if (!reloader)
	{
		co_return;
	}
	// Shells that are told of all at once still go in one after the other.
	start = inAmount > 0 ? Body().Weapon.ReloadEnd(inWeapon) : 0.0;
	if (start > engine::Time::Now() + LONGEST_WAIT)
	{
		co_return; // nobody has so many in his hand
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
	State().SetReload(true);
	co_await engine::Seconds(RELOAD_SHOWN_SECONDS);
	if (inId == m_ReloadHoldTaskID && Entity().IsAttached())
	{
		State().SetReload(false);
	}
}

// --- What the others see ---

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
	state.SetShoot(data.IsShooting());
	state.SetWeaponID(weapon != nullptr ? static_cast<int>(weapon->m_WeaponID) : 0);
	state.SetSPActual(static_cast<int>(std::clamp(status.ActualSP(), 0.0f, MOST_SHIELD)));
	state.SetSPMax(static_cast<int>(std::clamp(status.MaximumSP(), 0.0f, MOST_SHIELD)));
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
	WatchCommands();
}

// --- A client that has fallen silent ---

void NetPlayerServer::WatchCommands()
{
	if (m_Owner.IsPlayerLoaded() && engine::Time::Now() > m_ExecutedCommandOwnerTimeStamp)
	{
		m_Owner.StartTask(ResetControl());
	}
}

engine::Task NetPlayerServer::ResetControl()
{
	engine::Log::Warning("!!! ResetControl !!! Time: " + NetStateUtils::GetTimestampAsString());
	m_ExecutedCommandOwnerTimeStamp = engine::Time::Now() + SECONDS_AFTER_LOST_CONTROL;
	// His last command is no reason to run on for ever.
	m_InputHolder.m_InputVector = {};
	m_InputHolder.m_ControllerDirection = {};
	const engine::Ref<engine::Connection> client = Entity().Controller();
	if (!client)
	{
		co_return;
	}
	Entity().RevokeControl();
	co_await engine::Seconds(SECONDS_WITHOUT_CONTROL);
	// It may have left meanwhile.
	if (client && Entity().IsAttached())
	{
		Entity().AssignControl(*client);
		// A slow one needs a while until it hears of that and answers.
		m_ExecutedCommandOwnerTimeStamp = engine::Time::Now() + m_SecondsToAnswer;
		m_SecondsToAnswer = std::min(2.0 * m_SecondsToAnswer, MOST_SECONDS_TO_ANSWER);
	}
}
