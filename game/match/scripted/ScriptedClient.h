#pragma once

#include "engine/core/Event.h"
#include "game/net/entities/player/BodySteering.h"
#include "game/net/schema/EventListeners.h"

#include <optional>

namespace engine
{
class NetEntity;
}

// Plays without hands: joins a server, chooses a character and steers its body, step by step as its user's task says.
//
//     client.Join(server, token);
//     co_await client.WalkTo({3, 0, 8});
//     client.Hold(&BodyWish::IsUsing);
class ScriptedClient final : public GlobalEventListener, public BodySteering
{
public:
	// Refused, not reached, or no longer connected.
	engine::Event<> OnEnded;

	// On a process whose network runs as a client.
	void Join(const engine::EndPoint& inServer, engine::TokenHandle inToken);
	// Which of the offered characters it takes; 0 to 3.
	void SetChoice(int inSlot) { m_Choice = inSlot; }

	// Waits for a body, and ends when that stands there. It stays until it is sent elsewhere.
	engine::Task WalkTo(engine::Vector3 inPoint);
	// The same without waiting.
	void GoTo(const engine::Vector3& inPoint);
	void Stop() { m_HasTarget = false; }
	// While it stands.
	void LookAt(const engine::Vector3& inPoint) { m_View = inPoint; }
	void Hold(bool BodyWish::*inButton) { m_Wish.*inButton = true; }
	void Release(bool BodyWish::*inButton) { m_Wish.*inButton = false; }

	// None before the server has given it one.
	engine::NetEntity* Entity() const { return m_Entity.Get(); }
	engine::SceneObject* Body() const;

	BodyWish Steer(const engine::SceneObject& inBody) override;

	void Connected(engine::Connection& inServer) override;
	void ConnectRefused(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken) override;
	void ConnectFailed(const engine::EndPoint& inEndPoint) override;
	void Disconnected(engine::Connection& inServer) override;
	void ControlOfEntityGained(engine::NetEntity& inEntity) override;
	void ControlOfEntityLost(engine::NetEntity& inEntity) override;
	void OnEvent(CHS_ShowSelectionEvent& inEvent) override;
	void OnEvent(CHS_ChosenBuildEvent& inEvent) override;

private:
	int m_Choice = 0;
	engine::Ref<engine::NetEntity> m_Entity;
	BodyWish m_Wish;
	engine::Vector3 m_Target;
	bool m_HasTarget = false;
	std::optional<engine::Vector3> m_View;
};
