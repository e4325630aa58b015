#pragma once

#include "engine/net/Transport.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

// A server and a client that send each other a numbered packet in each frame, while an attacker controls the network
// between them.
class AttackedConnection
{
public:
	// Decides what the attacker does next: returns a number below the given one. Empty for an honest network.
	using Choice = std::function<int(int)>;

	AttackedConnection();
	~AttackedConnection();

	// Returns how many packets each end has received from the other, or the lower number.
	int RunFrames(int inCount, const Choice& inChoose);
	// The attacker sends a copy of each packet of the client from another address, where it arrives sooner.
	static int ChooseCopies(int inBelow);

	// Whether an end has accepted a packet that the other has not sent, or not later than the last accepted one.
	bool HasAcceptedForgery() const { return m_HasAcceptedForgery; }
	// Whether an end has noticed a disconnect.
	bool HasEnded() const { return m_HasEnded; }

private:
	struct Datagram
	{
		bool IsFromClient;
		std::vector<std::uint8_t> Bytes;
	};
	struct End
	{
		std::unique_ptr<engine::Transport> Line;
		std::uint32_t Sent = 0;   // number of the newest packet
		std::uint32_t Newest = 0; // number of the newest packet that arrived
		int Received = 0;
	};

	void RunEnd(End& outEnd, const End& inOther);
	void CheckContents(End& outEnd, const End& inOther, const std::vector<std::uint8_t>& inContents);
	std::vector<Datagram> Collect();
	void Attack(Datagram inDatagram, const Choice& inChoose);
	void Deliver(const Datagram& inDatagram, std::size_t inAddress) const;

	End m_Server;
	End m_Client;
	int m_Front;                      // the socket that the client takes for the server
	std::vector<int> m_Addresses;     // sockets that send to the server
	std::size_t m_ClientsAddress = 0; // the others are the attacker's
	std::vector<Datagram> m_Recorded;
	bool m_HasAcceptedForgery = false;
	bool m_HasEnded = false;
};
