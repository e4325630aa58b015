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

// AFK kick (idle kick), on the server, one for each player: warns players who do nothing for too long during a round,
// and then disconnects them.
class InactivityManager final : public InactivityLimits
{
public:
	// Throws std::invalid_argument without an entity.
	explicit InactivityManager(engine::NetEntity* inPlayer);

	// Call it for each command that the server executes.
	void InactivityCheck(const IB_PlayerMoveCommandInput& inInput);
	// Only stores the input, for players who can't act at the moment.
	void UpdateData(const IB_PlayerMoveCommandInput& inInput);
	void OnPlayerActive() { Reset(); }

private:
	// Whether the player has moved, looked around, shot, thrown or used anything.
	bool IsPlayerActive(const IB_PlayerMoveCommandInput& inInput);
	void Reset();
	void SendInactivityWarning(bool inIsActive);
	void SendDisconnect();

	engine::Ref<engine::NetEntity> m_NetEntity;
	engine::Ref<ClientHolder> m_ClientHolder; // set once the player has been idle
	double m_InactivityCheckTimestamp = 0.0;  // game time
	double m_ActivityTimestamp = 0.0;
	bool m_WarningSent = false;
	bool m_IsDisconnected = false; // the player's last commands still arrive
	float m_Pitch = 0.0f;
	float m_Yaw = 0.0f;
	engine::Vector3 m_Position;
};
