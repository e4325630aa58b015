#include "engine/net/Connection.h"

#include "engine/core/Time.h"
#include "engine/net/Session.h"

namespace engine
{

namespace
{

Link* LinkOf(const Connection& inConnection)
{
	const Session* session = Session::Get();
	return session != nullptr ? session->LinkOf(inConnection) : nullptr;
}

} // namespace

Connection::Connection(std::uint32_t inId, const engine::EndPoint& inEndPoint, TokenHandle inConnectToken)
    : m_Id(inId), m_EndPoint(inEndPoint), m_ConnectToken(std::move(inConnectToken))
{
}

void Connection::Disconnect(TokenHandle inToken)
{
	if (Session* session = Session::Get())
	{
		session->Disconnect(*this, std::move(inToken));
	}
}

float Connection::Ping() const
{
	const Link* link = LinkOf(*this);
	return link != nullptr ? static_cast<float>(link->RoundTrip()) : 0.0f;
}

double Connection::SilentSeconds() const
{
	const Link* link = LinkOf(*this);
	return link != nullptr ? Time::UnscaledNow() - link->LastArrival() : 0.0;
}

int Connection::BitsPerSecondIn() const
{
	const Link* link = LinkOf(*this);
	return link != nullptr ? link->BitsPerSecondIn() : 0;
}

int Connection::BitsPerSecondOut() const
{
	const Link* link = LinkOf(*this);
	return link != nullptr ? link->BitsPerSecondOut() : 0;
}

bool Connection::HasLoadedScene() const
{
	Link* link = LinkOf(*this);
	return link != nullptr && link->Entities().IsOpen;
}

} // namespace engine
