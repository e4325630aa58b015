#pragma once

#include "engine/core/Trackable.h"
#include "game/net/entities/BodySteering.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/MoveCommand.h"

namespace engine
{
class CharacterController;
}

// A player without looks: a capsule that walks and turns by the move command. The controlling client walks it at once;
// the server repeats every step and keeps the client's body near its own; the others see what the server has.
class PlainBody final : public EntityEventListener<IB_PlayerState>
{
public:
	float WalkSpeed() const { return m_WalkSpeed; }

	void Attached() override;
	void SimulateOwner() override;
	void SimulateController() override;
	void ExecuteCommand(engine::NetCommand& inCommand, bool inIsReset) override;
	void MissingCommand() override;
	void HandleUpdate() override;
	void OnEvent(Player_ResetEvent& inEvent) override;

	static void Describe(engine::TypeDescription& outType);

private:
	// One simulation step, the same on server and client.
	void Walk(const engine::Vector2& inMove, float inYaw);
	void ServerFollowClient(const IB_PlayerMoveCommandInput& inInput);
	void QueueCommand(const BodyWish& inWish);

	float m_WalkSpeed = 5.0f; // metres a second
	float m_SprintFactor = 1.5f;

	engine::Ref<engine::CharacterController> m_Capsule;
	engine::Ref<BodySteering> m_Steering;
	float m_FallSpeed = 0.0f;
	double m_NextCommand = 0.0; // game time

	// Of the latest command, on the server.
	engine::Vector2 m_Move;
	float m_Yaw = 0.0f;
	float m_Pitch = 0.0f;
	bool m_IsUsing = false;
	int m_StepsAhead = 0; // walked before their commands came
	double m_NextReset = 0.0;
};
