#include "game/net/entities/player/NetPlayerMovement.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "engine/physics/CharacterController.h"
#include "game/characters/health/HumanStatus.h"
#include "game/net/entities/combat/NetBody.h"
#include "game/net/entities/player/CheatWatcher.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/player/control/PlayerController.h"

#include <algorithm>
#include <cmath>
#include <utility>

using engine::Vector3;
using NetPlayerStateUtilities::ResetState;

namespace
{

constexpr auto STEP = static_cast<float>(engine::Time::SERVER_FRAME);

constexpr float MIN_SNAP2 = 0.04f;          // 0.2 m
constexpr float TELEPORT_THRESHOLD2 = 9.0f; // 3 m: beyond it, the client is corrected
constexpr float RESPAWN_THRESHOLD2 = 25.0f; // 5 m: beyond it, the rotation as well
constexpr float THIN_BODY = 0.1f;
constexpr float SQUEEZED_BODY = 0.8f; // fraction of the body's radius
// Limits the body's speed, with all pulling and all help past edges, to this multiple of the player's own speed.
constexpr float MAX_SPEED_FACTOR = 1.25f;
constexpr float MAX_JUMP = 3.0f;
// By how much the body may be ahead of the client's clock, or behind it.
constexpr double MAX_SECONDS_TO_MOVE = 0.25;
constexpr float SAME_RESET2 = 0.01f;
constexpr double RESET_PAUSE = 0.2;
constexpr double PLACEMENT_SECONDS = 1.0;
// Longer than the commands of one press report it. The press for another jump is still reported after that.
constexpr float MAX_JUMP_KEY = 0.25f;

// Limits the horizontal speed only, not that of falling.
Vector3 LimitHorizontalSpeed(const Vector3& inVelocity, float inFastest)
{
	const float speed = std::hypot(inVelocity.X, inVelocity.Z);
	const float share = speed > inFastest ? std::max(inFastest, 0.0f) / speed : 1.0f;
	return {inVelocity.X * share, inVelocity.Y, inVelocity.Z * share};
}

// The pull in metres a second on a body that is blocked by an obstacle. Client and server may slide off it to different
// sides; with a gentle pull, the player would have to be put back in the end.
Vector3 ComputeBlockedPull(const Vector3& inOffset)
{
	constexpr float FREE_WAY = 0.2f;
	constexpr float HASTE = 20.0f; // per second
	const float distance = std::hypot(inOffset.X, inOffset.Z);
	const float haste = std::min(HASTE, 1.0f / engine::Time::Delta()) - 1.0f; // no overshoot in a long frame
	const float share = distance > FREE_WAY ? 1.0f + haste * (distance - FREE_WAY) / distance : 1.0f;
	return {inOffset.X * share, inOffset.Y, inOffset.Z * share};
}

// Whether a jump leads that high. Otherwise players could climb onto what they can't get over.
bool CanBeLifted(const Vector3& inOffset, const Vector3& inPlace)
{
	constexpr float HIGHEST_JUMP = 1.0f;
	return inOffset.Y <= 0.0f || NetStateUtils::DoCapsuleCast(inPlace, -Vector3::Up(), HIGHEST_JUMP, THIN_BODY);
}

} // namespace

NetPlayerMovement::NetPlayerMovement(NetPlayerState& inOwner) : m_Owner(inOwner)
{
}

NetPlayerMovement::~NetPlayerMovement() = default;

void NetPlayerMovement::Begin(float inRunSpeed)
{
	m_RunCheatWatcher = std::make_unique<RunCheatWatcher>(RESPAWN_THRESHOLD2, inRunSpeed);
}

void NetPlayerMovement::SetPlayFabID(const std::string& inId)
{
	m_RunCheatWatcher->SetPlayFabID(inId);
}

void NetPlayerMovement::LogCheats() const
{
	m_RunCheatWatcher->LogCheats();
}

// --- For each command ---

ResetState NetPlayerMovement::Execute(const IB_PlayerMoveCommandInput& inInput, int inFrame)
{
	FollowClock(inInput.TimeStamp());
	if (m_Owner.Body().Status->IsDeath())
	{
		// The dead only fall. Their client stops in the air.
		Stop();
		m_Owner.Body().Controller->ControllerMove()->m_InputState.m_IsJumpKeyDown = false;
		return ResetState::None;
	}
	m_LastClientPosition = inInput.ControllerPosition();
	if (IsFromBeforePlacement(m_LastClientPosition))
	{
		return ResetState::None;
	}
	Vector3 offset = TryToSetPositionOfTheController(m_LastClientPosition);
	const bool isFarOff = IsFarOff(offset, inFrame);
	ControllerMove& move = *m_Owner.Body().Controller->ControllerMove();
	move.m_InputState.m_IsJumpKeyDown = inInput.Jump();
	move.m_InputState.m_IsJumpKeyUp = inInput.TimeStamp() >= m_JumpKeyEnd;
	move.m_InputState.m_IsCrouchKeyDown = inInput.Crouch();
	if (isFarOff)
	{
		Stop();
		Step(STEP, {}, {});
		return offset.SquaredLength() > RESPAWN_THRESHOLD2 ? ResetState::PositionAndRotation : ResetState::Position;
	}
	if (!CanBeLifted(offset, m_LastClientPosition))
	{
		offset.Y = 0.0f;
	}
	m_InputHolder = {.m_InputVector = {inInput.MoveAxisHorizontal(), inInput.MoveAxisVertical()},
	                 .m_ControllerDirection = offset,
	                 .m_Yaw = inInput.Yaw(),
	                 .m_Pitch = inInput.Pitch()};
	return ResetState::None;
}

// Moves the body for as long as the client's own clock has advanced. Otherwise a client at 2 frames a second would have
// to be put back all the time.
void NetPlayerMovement::FollowClock(float inTimeStamp)
{
	const double passed = inTimeStamp - std::exchange(m_ClientTimeStamp, inTimeStamp);
	// NaN becomes 0, too.
	m_SecondsToMove = passed >= 0.0 ? std::min(m_SecondsToMove + passed, MAX_SECONDS_TO_MOVE) : 0.0;
}

bool NetPlayerMovement::IsFromBeforePlacement(const Vector3& inPosition) const
{
	const Vector3 place = m_Owner.Body().Root->Position();
	return engine::Time::Now() < m_PlacementEnd &&
	       (inPosition - m_LeftPosition).SquaredLength() < (inPosition - place).SquaredLength();
}

// Returns how far the client is off; zero if the body could be moved past the edge that held it back.
Vector3 NetPlayerMovement::TryToSetPositionOfTheController(const Vector3& inPosition)
{
	const NetPlayerBody& body = m_Owner.Body();
	const Vector3 start = body.Root->Position();
	const Vector3 offset = inPosition - start;
	const float distance2 = offset.SquaredLength();
	if (distance2 < MIN_SNAP2 || distance2 > TELEPORT_THRESHOLD2)
	{
		return offset;
	}
	const float distance = offset.Length();
	const Vector3 direction = offset / distance;
	if (distance <= m_CatchUpDistance && CanBeLifted(offset, inPosition) &&
	    NetStateUtils::DoCapsuleCast(start, direction, distance, body.Capsule->Radius()) &&
	    !NetStateUtils::DoCapsuleCast(start, direction, distance, THIN_BODY) &&
	    // Otherwise physics would push the body out of a narrow gap, perhaps through a wall.
	    NetStateUtils::HasRoom(inPosition, body.Capsule->Height(), SQUEEZED_BODY * body.Capsule->Radius()))
	{
		m_CatchUpDistance -= distance;
		body.Root->SetPosition(inPosition);
		return Vector3::Zero();
	}
	return offset;
}

bool NetPlayerMovement::IsFarOff(const Vector3& inOffset, int inFrame)
{
	const engine::Connection* client = m_Owner.Entity().Controller();
	const bool isValid =
	    m_RunCheatWatcher->IsEventValid({{inFrame}, inOffset, client != nullptr ? client->Ping() : 0.0});
	const bool isFar = inOffset.SquaredLength() > TELEPORT_THRESHOLD2;
	if (isFar)
	{
		// The client stays this far off until it receives the correction, which is no sign of cheating.
		m_RunCheatWatcher->Clear();
	}
	if (isFar || !isValid)
	{
		LogCorrection(isFar ? CorrectionRule::FarOff : m_RunCheatWatcher->BrokenRule(), inOffset);
	}
	return isFar || !isValid;
}

void NetPlayerMovement::LogCorrection(CorrectionRule inRule, const Vector3& inOffset)
{
	// A modified client breaks a rule with each command.
	constexpr double SECONDS_BETWEEN_LINES = 5.0;
	constexpr float SKY = 500.0f; // higher than any roof
	const double now = engine::Time::Now();
	// A player who enters a round waits up there until the client receives their position, which takes a while on a
	// slow connection.
	if (m_LastClientPosition.Y < SKY && now >= m_NextCorrectionLog)
	{
		m_NextCorrectionLog = now + SECONDS_BETWEEN_LINES;
		engine::Log::Information("Position of player {} corrected by rule {} of NetPlayerMovement.h: {:.1f} m off",
		                         m_RunCheatWatcher->PlayFabID(), static_cast<int>(inRule), inOffset.Length());
	}
}

void NetPlayerMovement::CorrectClient(ResetState inKind)
{
	const Vector3 position = m_Owner.Body().Root->Position();
	if (engine::Time::Now() < m_LastResetEventTimeStamp &&
	    (m_LastResetEventPosition - position).SquaredLength() < SAME_RESET2)
	{
		return;
	}
	m_LastResetEventTimeStamp = engine::Time::Now() + RESET_PAUSE;
	m_LastResetEventPosition = position;
	const auto reset = Player_ResetEvent::Create(&m_Owner.Entity(), engine::EventTargets::EntityOnlyController);
	reset->SetPosition(position);
	reset->SetResetRotation(inKind == ResetState::PositionAndRotation);
	reset->SetYaw(m_InputHolder.m_Yaw);
	if (m_ClientTimeStamp == 0.0f)
	{
		// The client has sent no command yet. Unreliable events can overtake the creation of its character, and would
		// be dropped.
		reset->SetReliability(engine::Reliability::ReliableOrdered);
	}
	engine::Network::Send(reset);
}

// --- Between commands ---

void NetPlayerMovement::HandleUpdate()
{
	const NetPlayerBody& body = m_Owner.Body();
	if (ControllerMove* move = body.Controller->ControllerMove())
	{
		const bool isBehind = m_SecondsToMove > -MAX_SECONDS_TO_MOVE;
		const float delta = engine::Time::Delta();
		const float step = move->GetMoveSpeed() * delta;
		const Vector3 start = body.Root->Position();
		m_SecondsToMove = std::max(m_SecondsToMove - delta, -MAX_SECONDS_TO_MOVE);
		m_CatchUpDistance = std::min(m_CatchUpDistance + MAX_SPEED_FACTOR * step, MAX_JUMP);
		Vector3& offset = m_InputHolder.m_ControllerDirection;
		const bool isHindered = move->WasBlocked();
		const Vector3 pull =
		    LimitHorizontalSpeed(isHindered ? ComputeBlockedPull(offset) : offset, (m_CatchUpDistance - step) / delta);
		Step(delta, isBehind ? m_InputHolder.m_InputVector : engine::Vector2(), pull);
		if (isHindered)
		{
			offset -= Vector3(pull.X, 0.0f, pull.Z) * delta;
		}
		const Vector3 way = body.Root->Position() - start;
		m_CatchUpDistance = std::max(m_CatchUpDistance - std::hypot(way.X, way.Z), 0.0f);
	}
	if (ControllerLook* look = body.Controller->ControllerLook())
	{
		look->ApplyYawPitchToTransforms(m_InputHolder.m_Yaw, m_InputHolder.m_Pitch);
	}
}

// If the next command is late, the body lands with the jump key still down, and must not jump again.
void NetPlayerMovement::Step(float inDelta, const engine::Vector2& inInput, const Vector3& inPull)
{
	ControllerMove& move = *m_Owner.Body().Controller->ControllerMove();
	const bool jumps = move.IsAboutToJump();
	move.UpdateInternal(inDelta, inInput, inPull);
	if (jumps)
	{
		m_JumpKeyEnd = m_ClientTimeStamp + MAX_JUMP_KEY;
		move.m_InputState.m_IsJumpKeyUp = false;
	}
}

void NetPlayerMovement::ResetYawPitch(float inYaw, float inPitch)
{
	m_InputHolder = {.m_InputVector = {}, .m_ControllerDirection = {}, .m_Yaw = inYaw, .m_Pitch = inPitch};
	m_LeftPosition = m_LastClientPosition;
	m_PlacementEnd = engine::Time::Now() + PLACEMENT_SECONDS;
	m_LastResetEventTimeStamp = 0.0;
	CorrectClient(ResetState::PositionAndRotation);
}

void NetPlayerMovement::Stop()
{
	m_InputHolder.m_InputVector = {};
	m_InputHolder.m_ControllerDirection = {};
}
