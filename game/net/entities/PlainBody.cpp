#include "game/net/entities/PlainBody.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "engine/physics/CharacterController.h"
#include "game/net/schema/PlayerEvents.h"

using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<PlainBody> REGISTRATION("PlainBody");

constexpr auto STEP = static_cast<float>(engine::Time::SERVER_FRAME);

// How far a client may be off before it is put back, and how fast the server's body is drawn to it until then: slowly,
// or whoever lies about his place would run.
constexpr float RESET_DISTANCE = 3.0f;
constexpr float FOLLOW_SPEED = 1.0f;
constexpr double RESET_PAUSE = 0.2;

constexpr int MAX_STEPS_AHEAD = 4;

constexpr double PAUSE_AFTER_REFUSED_COMMAND = 0.1;

} // namespace

void PlainBody::Describe(engine::TypeDescription& outType)
{
	outType.Field("WalkSpeed", &PlainBody::m_WalkSpeed);
	outType.Field("SprintFactor", &PlainBody::m_SprintFactor);
}

void PlainBody::Attached()
{
	m_Capsule = GetComponent<engine::CharacterController>();
	if (!Entity().IsOwner())
	{
		Holder().SetPosition(State()->Position());
		Holder().SetEuler({0.0f, State()->Yaw(), 0.0f});
	}
}

void PlainBody::Walk(const Vector2& inMove, float inYaw)
{
	Holder().SetEuler({0.0f, inYaw, 0.0f});
	m_FallSpeed += 9.81f * STEP;
	const Vector3 direction = engine::ClampLength({inMove.X, 0.0f, inMove.Y}, 1.0f);
	const Vector3 velocity = Holder().TransformDirection(direction) * m_WalkSpeed - Vector3::Up() * m_FallSpeed;
	if (m_Capsule->Move(velocity * STEP))
	{
		m_FallSpeed = 0.0f;
	}
}

// --- The server ---

void PlainBody::SimulateOwner()
{
	IB_PlayerState& state = *State();
	state.SetPosition(Holder().Position());
	state.SetYaw(Holder().Euler().Y);
	state.SetPitch(m_Pitch);
	state.SetPOIAction(m_IsUsing ? 1 : 0);
	state.SetHPNormalized(1.0f);
}

void PlainBody::ExecuteCommand(engine::NetCommand& inCommand, bool inIsReset)
{
	auto* command = dynamic_cast<B_PlayerMoveCommand*>(&inCommand);
	if (inIsReset || command == nullptr)
	{
		return; // the client does not go back to what the server answers
	}
	const IB_PlayerMoveCommandInput& input = command->Input();
	m_Move = Vector2{input.MoveAxisHorizontal(), input.MoveAxisVertical()} * (input.Sprint() ? m_SprintFactor : 1.0f);
	m_Yaw = input.Yaw();
	if (m_StepsAhead > 0)
	{
		--m_StepsAhead;
	}
	else
	{
		Walk(m_Move, m_Yaw);
	}
	m_Pitch = input.Pitch();
	m_IsUsing = input.Using();
	ServerFollowClient(input);

	IB_PlayerMoveCommandResult& result = command->Result();
	result.SetPosition(Holder().Position());
	result.SetYaw(Holder().Euler().Y);
	result.SetTimeStamp(input.TimeStamp());
}

void PlainBody::MissingCommand()
{
	// Most late commands are only one or two steps late. Waiting for them would make the body halt and jump for all
	// who look at it.
	if (m_StepsAhead < MAX_STEPS_AHEAD)
	{
		++m_StepsAhead;
		Walk(m_Move, m_Yaw);
	}
}

void PlainBody::ServerFollowClient(const IB_PlayerMoveCommandInput& inInput)
{
	const Vector3 offset = inInput.ControllerPosition() - Holder().Position();
	if (offset.Length() < RESET_DISTANCE)
	{
		m_Capsule->Move(engine::ClampLength(offset, FOLLOW_SPEED * STEP));
		return;
	}
	if (engine::Time::Now() >= m_NextReset)
	{
		m_NextReset = engine::Time::Now() + RESET_PAUSE;
		const auto reset = Player_ResetEvent::Create(&Entity(), engine::EventTargets::EntityOnlyController);
		reset->SetPosition(Holder().Position());
		reset->SetYaw(Holder().Euler().Y);
		engine::Network::Send(reset);
	}
}

// --- The client that controls it ---

void PlainBody::SimulateController()
{
	if (!m_Steering)
	{
		m_Steering = engine::FindComponent<BodySteering>();
	}
	BodyWish wish;
	wish.Yaw = Holder().Euler().Y;
	if (m_Steering)
	{
		wish = m_Steering->Steer(Holder());
	}
	Walk(wish.Move * (wish.IsSprinting ? m_SprintFactor : 1.0f), wish.Yaw);
	if (engine::Time::Now() >= m_NextCommand)
	{
		QueueCommand(wish);
	}
}

void PlainBody::QueueCommand(const BodyWish& inWish)
{
	const auto input = B_PlayerMoveCommand::Create();
	input->SetMoveAxisVertical(inWish.Move.Y);
	input->SetMoveAxisHorizontal(inWish.Move.X);
	// A yaw that goes round and round would stop at the end of its range.
	input->SetYaw(engine::DeltaAngle(0.0f, inWish.Yaw));
	input->SetPitch(inWish.Pitch);
	input->SetCrouch(inWish.IsCrouching);
	input->SetSprint(inWish.IsSprinting);
	input->SetShoot(inWish.IsShooting);
	input->SetControllerPosition(Holder().Position());
	input->SetDistance(100.0f);
	input->SetUsing(inWish.IsUsing);
	input->SetTimeStamp(static_cast<float>(engine::Time::Now()));
	if (!Entity().QueueInput(*input))
	{
		m_NextCommand = engine::Time::Now() + PAUSE_AFTER_REFUSED_COMMAND;
	}
}

void PlainBody::OnEvent(Player_ResetEvent& inEvent)
{
	Holder().SetPosition(inEvent.Position());
	m_FallSpeed = 0.0f;
}

// --- Everybody else ---

void PlainBody::HandleUpdate()
{
	if (Entity().IsAttached() && !Entity().IsControllerOrOwner())
	{
		Holder().SetPosition(State()->Position());
		Holder().SetEuler({0.0f, State()->Yaw(), 0.0f});
	}
}
