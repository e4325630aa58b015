#include "game/server/roster/InactivityManager.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/defs/match/GameMode.h"
#include "game/match/modes/GameManager.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/net/schema/MoveCommand.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/server/roster/ClientManager.h"

#include <cmath>
#include <stdexcept>

InactivityManager::InactivityManager(engine::NetEntity* inPlayer) : m_NetEntity(inPlayer)
{
	if (inPlayer == nullptr)
	{
		throw std::invalid_argument("The player's entity is null");
	}
}

void InactivityManager::InactivityCheck(const IB_PlayerMoveCommandInput& inInput)
{
	if (GameDefs::GameMode::IsTutorial())
	{
		return;
	}
	const double now = engine::Time::Now();
	const double gap = std::ceil(now - std::exchange(m_InactivityCheckTimestamp, now));
	// Start over after a time in which the player could not act, such as death, and between the rounds.
	if (gap > s_InactivityTolerance / 2 || !GameManager::IsGameRunning() || IsPlayerActive(inInput))
	{
		UpdateData(inInput);
		Reset();
		return;
	}
	if (!m_ClientHolder)
	{
		m_ClientHolder = ClientManager::GetClient(m_NetEntity.Get());
	}
	const double idle = now - m_ActivityTimestamp;
	if (idle > s_InactivityWarningTolerance && !m_WarningSent)
	{
		SendInactivityWarning(true);
	}
	if (idle > s_InactivityTolerance && !std::exchange(m_IsDisconnected, true))
	{
		SendDisconnect();
	}
}

void InactivityManager::UpdateData(const IB_PlayerMoveCommandInput& inInput)
{
	m_Pitch = inInput.Pitch();
	m_Yaw = inInput.Yaw();
	m_Position = inInput.ControllerPosition();
}

bool InactivityManager::IsPlayerActive(const IB_PlayerMoveCommandInput& inInput)
{
	return inInput.Pitch() != m_Pitch || inInput.Yaw() != m_Yaw ||
	       engine::Distance(inInput.ControllerPosition(), m_Position) > 0.0f || inInput.Explosive() ||
	       inInput.Shoot() || inInput.Using();
}

void InactivityManager::Reset()
{
	m_ActivityTimestamp = engine::Time::Now();
	if (m_WarningSent)
	{
		SendInactivityWarning(false);
	}
}

void InactivityManager::SendInactivityWarning(bool inIsActive)
{
	if (m_ClientHolder && m_ClientHolder->m_Connection)
	{
		const auto warning = NetDisconnectWarningEvent::Create(m_ClientHolder->m_Connection.Get());
		warning->SetSetActive(inIsActive);
		engine::Network::Send(warning);
	}
	m_WarningSent = inIsActive;
}

void InactivityManager::SendDisconnect()
{
	if (m_ClientHolder)
	{
		engine::Log::Information("Disconnecting player due to inactivity, PlayFabID ==  " +
		                         m_ClientHolder->m_PlayFabID);
		ClientManager::DisconnectClient(m_ClientHolder->m_Connection.Get(),
		                                NetDisconnectToken("Error_Sync_Inactivity_Message"));
	}
}
