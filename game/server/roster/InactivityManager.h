#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"
#include "game/defs/match/HostLimits.h"
#include "game/net/schema/SchemaNames.h"

namespace engine
{
class NetEntity;
}
struct ClientHolder;

// On the server, one for each player: whoever does nothing for too long while others play is warned, and then sent
// away.
class InactivityManager final : public InactivityLimits
{
public:
	// Throws without an entity.
	explicit InactivityManager(engine::NetEntity* inPlayer);

	// For each command that the server executes.
	void InactivityCheck(const IB_PlayerMoveCommandInput& inInput);
	// The same, without a judgement: for those who can do nothing.
	void UpdateData(const IB_PlayerMoveCommandInput& inInput);
	void OnPlayerActive() { Reset(); }

private:
	// Any sign of life.
	bool IsPlayerActive(const IB_PlayerMoveCommandInput& inInput);
	void Reset();
	void SendInactivityWarning(bool inIsActive);
	void SendDisconnect();

	engine::Ref<engine::NetEntity> m_NetEntity;
	engine::Ref<ClientHolder> m_ClientHolder; // once it has been idle
	double m_InactivityCheckTimestamp = 0.0;  // game time
	double m_ActivityTimestamp = 0.0;
	bool m_WarningSent = false;
	bool m_IsSentAway = false; // his last commands still arrive
	float m_Pitch = 0.0f;
	float m_Yaw = 0.0f;
	engine::Vector3 m_Position;
};
