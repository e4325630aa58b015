#include "tests/support/AttackedConnection.h"

#include "engine/core/Time.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <iterator>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

using engine::EndPoint;
using engine::Transport;
using engine::TransportEvent;

namespace
{

constexpr std::size_t ADDRESSES = 3;
constexpr std::size_t REPEATS = 8; // of its number in a packet

enum class AttackKind
{
	Drop,
	Damage,
	Relabel,
	Shorten,
	Replay,
	CopyFirst,
	Invent,
	ChangeAddress
};
constexpr int ATTACKS = 12; // the higher numbers only forward the datagram

sockaddr_in LoopbackAddress(std::uint16_t inPort)
{
	return {AF_INET, htons(inPort), {htonl(INADDR_LOOPBACK)}, {}};
}

int OpenNonBlockingSocket()
{
	const int file = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
	const sockaddr_in address = LoopbackAddress(0);
	bind(file, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
	return file;
}

} // namespace

AttackedConnection::AttackedConnection() : m_Front(OpenNonBlockingSocket())
{
	Transport::FollowGameTime();
	std::generate_n(std::back_inserter(m_Addresses), ADDRESSES, &OpenNonBlockingSocket);
	m_Server.Line = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 4, true);
	m_Client.Line = Transport::Open({EndPoint::LOOPBACK, 0, {}}, 1, false);
	sockaddr_in front{};
	socklen_t size = sizeof(front);
	getsockname(m_Front, reinterpret_cast<sockaddr*>(&front), &size);
	m_Client.Line->Connect({EndPoint::LOOPBACK, ntohs(front.sin_port), {}});
}

AttackedConnection::~AttackedConnection()
{
	close(m_Front);
	std::for_each(m_Addresses.begin(), m_Addresses.end(), &close);
}

int AttackedConnection::RunFrames(int inCount, const Choice& inChoose)
{
	const auto received = [this] { return std::min(m_Server.Received, m_Client.Received); };
	const int before = received();
	for (int i = 0; i < inCount; ++i)
	{
		engine::Time::Advance(engine::Time::SERVER_FRAME);
		RunEnd(m_Server, m_Client);
		RunEnd(m_Client, m_Server);
		for (Datagram& datagram : Collect())
		{
			inChoose ? Attack(std::move(datagram), inChoose) : Deliver(datagram, m_ClientsAddress);
		}
	}
	return received() - before;
}

int AttackedConnection::ChooseCopies(int inBelow)
{
	return inBelow == ATTACKS ? static_cast<int>(AttackKind::CopyFirst) : 1;
}

void AttackedConnection::RunEnd(End& outEnd, const End& inOther)
{
	while (const std::optional<TransportEvent> event = outEnd.Line->Poll())
	{
		m_HasEnded = m_HasEnded || event->What == TransportEvent::Kind::Disconnected;
		if (event->What == TransportEvent::Kind::Received)
		{
			CheckContents(outEnd, inOther, event->Bytes);
		}
	}
	std::array<std::uint32_t, REPEATS> contents;
	contents.fill(++outEnd.Sent);
	outEnd.Line->Send(0, {reinterpret_cast<const std::uint8_t*>(contents.data()), sizeof(contents)});
}

void AttackedConnection::CheckContents(End& outEnd, const End& inOther, const std::vector<std::uint8_t>& inContents)
{
	std::array<std::uint32_t, REPEATS> numbers{};
	if (inContents.size() == sizeof(numbers))
	{
		std::memcpy(numbers.data(), inContents.data(), sizeof(numbers));
	}
	const bool isWhole = std::ranges::count(numbers, numbers[0]) == REPEATS;
	const bool isNew = numbers[0] > outEnd.Newest && numbers[0] <= inOther.Sent;
	m_HasAcceptedForgery = m_HasAcceptedForgery || !isWhole || !isNew;
	outEnd.Newest = numbers[0];
	++outEnd.Received;
}

std::vector<AttackedConnection::Datagram> AttackedConnection::Collect()
{
	std::vector<Datagram> toForward;
	const auto read = [&](int inSocket, std::vector<Datagram>& outList) {
		std::array<std::uint8_t, 2048> bytes;
		for (ssize_t size = 0; (size = recv(inSocket, bytes.data(), bytes.size(), 0)) >= 0;)
		{
			outList.push_back({inSocket == m_Front, {bytes.begin(), bytes.begin() + size}});
		}
	};
	read(m_Front, toForward);
	// The client's own address comes last: the attacker is faster.
	for (std::size_t i = 1; i <= ADDRESSES; ++i)
	{
		const std::size_t address = (m_ClientsAddress + i) % ADDRESSES;
		std::vector<Datagram> arrived;
		read(m_Addresses[address], arrived);
		for (Datagram& datagram : arrived)
		{
			// The attacker keeps contents for their own addresses, but lets the client respond to address checks.
			constexpr std::uint8_t CONTENTS = 3;
			const bool isKept = address != m_ClientsAddress && datagram.Bytes[0] == CONTENTS;
			(isKept ? m_Recorded : toForward).push_back(std::move(datagram));
		}
	}
	return toForward;
}

void AttackedConnection::Attack(Datagram inDatagram, const Choice& inChoose)
{
	const auto draw = [&](std::size_t inBelow) {
		return static_cast<std::size_t>(inChoose(static_cast<int>(inBelow)));
	};
	m_Recorded.push_back(inDatagram);
	switch (static_cast<AttackKind>(inChoose(ATTACKS)))
	{
	case AttackKind::Drop:
		return;
	case AttackKind::Damage:
		inDatagram.Bytes[draw(inDatagram.Bytes.size())] ^= static_cast<std::uint8_t>(1 << draw(8));
		break;
	case AttackKind::Relabel:
		inDatagram.Bytes[0] = static_cast<std::uint8_t>(draw(8));
		break;
	case AttackKind::Shorten:
		inDatagram.Bytes.resize(draw(inDatagram.Bytes.size()));
		break;
	case AttackKind::Replay:
	{
		Datagram older = m_Recorded[draw(m_Recorded.size())];
		older.IsFromClient = draw(2) == 0;
		Deliver(older, draw(ADDRESSES));
		break;
	}
	case AttackKind::CopyFirst:
		Deliver(inDatagram, draw(ADDRESSES));
		break;
	case AttackKind::Invent:
		std::ranges::generate(inDatagram.Bytes, [&] { return static_cast<std::uint8_t>(draw(256)); });
		break;
	case AttackKind::ChangeAddress:
		m_ClientsAddress = draw(ADDRESSES);
		break;
	default:
		break;
	}
	Deliver(inDatagram, m_ClientsAddress);
}

void AttackedConnection::Deliver(const Datagram& inDatagram, std::size_t inAddress) const
{
	const End& to = inDatagram.IsFromClient ? m_Server : m_Client;
	const sockaddr_in address = LoopbackAddress(to.Line->LocalEndPoint().Port);
	sendto(inDatagram.IsFromClient ? m_Addresses[inAddress] : m_Front, inDatagram.Bytes.data(), inDatagram.Bytes.size(),
	       0, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
}
