#include "engine/net/Network.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/NetListener.h"

namespace engine
{

// Everything here still answers as a process without a network.

void Network::SetUp(NetworkSetup) {}
void Network::StartServer(const EndPoint&, int) {}
void Network::StartClient(const EndPoint&) {}
void Network::Connect(const EndPoint&, TokenHandle) {}
void Network::Shutdown() {}
bool Network::IsRunning()
{
	return false;
}
bool Network::IsServer()
{
	return false;
}
bool Network::IsClient()
{
	return false;
}
bool Network::IsConnected()
{
	return false;
}
Connection* Network::Server()
{
	return nullptr;
}
std::vector<Connection*> Network::Clients()
{
	return {};
}
int Network::ServerFrame()
{
	return 0;
}
void Network::Send(const Pooled<NetEvent>&) {}
void Network::Destroy(SceneObject& inObject)
{
	inObject.Destroy();
}
void Network::LoadScene(const std::string&) {}

EntityRef::EntityRef(const NetEntity* inEntity) : m_Id(inEntity != nullptr ? inEntity->Id() : 0) {}
NetEntity* EntityRef::Get() const
{
	return nullptr;
}

NetEntity::NetEntity() = default;
NetEntity::~NetEntity() = default;
std::string NetEntity::ToString() const
{
	return Holder().Name() + " " + std::to_string(m_Id);
}
void NetEntity::HandleDestroyed() {}

NetListener::NetListener() = default;
NetListener::~NetListener() = default;

Connection::Connection(std::uint32_t inId, const engine::EndPoint& inEndPoint) : m_Id(inId), m_EndPoint(inEndPoint) {}
Connection::~Connection() = default;

} // namespace engine
