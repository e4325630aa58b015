#include "tests/support/LossyRelay.h"

#include "tests/support/Processes.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <queue>
#include <random>
#include <stdexcept>
#include <vector>

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>

namespace
{

constexpr double SECONDS_BETWEEN_BREAKS = 6.0;

sockaddr_in Loopback(std::uint16_t inPort)
{
	sockaddr_in address{};
	address.sin_family = AF_INET;
	address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
	address.sin_port = htons(inPort);
	return address;
}

struct Datagram
{
	double Due;
	int Socket;
	sockaddr_in To;
	std::vector<char> Bytes;

	bool operator<(const Datagram& inOther) const { return Due > inOther.Due; }
};

int OpenSocket()
{
	const int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
	const sockaddr_in address = Loopback(0);
	if (socket < 0 || bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) != 0)
	{
		throw std::runtime_error("the relay gets no socket");
	}
	return socket;
}

int PortOf(int inSocket)
{
	sockaddr_in address{};
	socklen_t size = sizeof(address);
	getsockname(inSocket, reinterpret_cast<sockaddr*>(&address), &size);
	return ntohs(address.sin_port);
}

} // namespace

void LossyRelay::Run(Board& outBoard) const
{
	const int server = std::stoi(outBoard.WaitFor("port"));
	const int socket = OpenSocket();
	outBoard.Write("relay", PortOf(socket));
	Carry(socket, static_cast<std::uint16_t>(server));
}

void LossyRelay::Carry(int inSocket, std::uint16_t inServerPort) const
{
	std::mt19937 random(Seed);
	std::uniform_real_distribution<double> chance(0.0, 1.0);
	std::priority_queue<Datagram> onTheirWay;
	// The first socket receives from the clients. Each client gets one more socket, which exchanges packets with the
	// server.
	std::vector<int> sockets{inSocket};
	std::vector<sockaddr_in> clients{{}};
	std::map<std::uint16_t, std::size_t> byPort;
	std::map<std::uint16_t, double> busyUntil; // with the datagrams to each port

	double now = 0.0;
	const auto send = [&](int inThrough, const sockaddr_in& inTo, std::vector<char> inBytes) {
		const bool isLost = chance(random) < Loss || (IsCut && IsCut());
		const int copies = isLost ? 0 : chance(random) < Doubled ? 2 : 1;
		for (int i = 0; i < copies; ++i)
		{
			double& start = busyUntil[inTo.sin_port];
			start = std::max(start, now) + static_cast<double>(inBytes.size()) / BytesPerSecond;
			onTheirWay.push({start + Delay + Jitter * chance(random), inThrough, inTo, inBytes});
		}
	};
	const auto receive = [&](std::size_t inSocketIndex) {
		std::vector<char> bytes(2048);
		sockaddr_in from{};
		socklen_t size = sizeof(from);
		const ssize_t count = recvfrom(sockets[inSocketIndex], bytes.data(), bytes.size(), MSG_DONTWAIT,
		                               reinterpret_cast<sockaddr*>(&from), &size);
		if (count < 0)
		{
			return false;
		}
		bytes.resize(static_cast<std::size_t>(count));
		if (inSocketIndex > 0)
		{
			send(inSocket, clients[inSocketIndex], std::move(bytes));
			return true;
		}
		const auto [client, isNew] = byPort.try_emplace(from.sin_port, sockets.size());
		if (isNew)
		{
			sockets.push_back(OpenSocket());
			clients.push_back(from);
		}
		if (std::fmod(now, SECONDS_BETWEEN_BREAKS) >= Break)
		{
			send(sockets[client->second], Loopback(inServerPort), std::move(bytes));
		}
		return true;
	};
	while (true)
	{
		now = WaitForNextStep();
		for (std::size_t i = 0; i < sockets.size(); ++i)
		{
			while (receive(i))
			{
			}
		}
		for (; !onTheirWay.empty() && onTheirWay.top().Due <= now; onTheirWay.pop())
		{
			const Datagram& datagram = onTheirWay.top();
			sendto(datagram.Socket, datagram.Bytes.data(), datagram.Bytes.size(), 0,
			       reinterpret_cast<const sockaddr*>(&datagram.To), sizeof(datagram.To));
		}
	}
}
