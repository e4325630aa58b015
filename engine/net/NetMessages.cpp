#include "engine/net/Connection.h"
#include "engine/net/NetCommand.h"
#include "engine/net/NetEvent.h"

namespace engine
{

void NetCommand::Clear()
{
	NetObject::Clear();
	m_ServerFrame = 0;
	m_Number = 0;
}

void NetEvent::SetTargetConnection(Connection* inConnection)
{
	m_TargetConnection = inConnection;
}

void NetEvent::SetRaisedBy(Connection* inConnection)
{
	m_RaisedBy = inConnection;
}

void NetEvent::Clear()
{
	NetObject::Clear();
	m_Targets = EventTargets::None;
	m_TargetConnection = nullptr;
	m_TargetEntity = EntityRef();
	m_Reliability = engine::Reliability::ReliableOrdered;
	m_RaisedBy = nullptr;
	m_FrameOffset = 0.0f;
}

} // namespace engine
