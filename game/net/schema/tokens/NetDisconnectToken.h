#pragma once

#include "engine/net/BitStream.h"
#include "engine/net/ProtocolToken.h"

#include <string>

// Why the server rejects or drops a client.
struct NetDisconnectToken final : engine::ProtocolToken
{
	NetDisconnectToken() = default;
	explicit NetDisconnectToken(std::string inErrorMessage) : ErrorMessage(std::move(inErrorMessage)) {}

	void Read(engine::BitReader& inPacket) override { ErrorMessage = inPacket.ReadAscii(); }
	void Write(engine::BitWriter& outPacket) const override { outPacket.WriteAscii(ErrorMessage); }

	std::string ErrorMessage; // a text key, which the client looks up
};
