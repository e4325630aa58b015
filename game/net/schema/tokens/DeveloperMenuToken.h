#pragma once

#include "game/defs/match/DeveloperMenuHolder.h"
#include "game/net/schema/tokens/NetConnectToken.h"

namespace engine
{
class Connection;
}

// Unused: clients connect with a NetConnectToken. This one also contains a developer's settings for the match, except
// for forced matchmaking and scaling. Servers ignore them, because any modified client could send some.
struct DeveloperMenuToken final : NetConnectToken
{
	// For reading.
	DeveloperMenuToken() = default;
	DeveloperMenuToken(DeveloperMenuHolder inHolder, std::string inPlayFabId, std::string inPlayerName,
	                   std::string inNetHash);
	// With the current choices of the developer menu.
	DeveloperMenuToken(std::string inPlayFabId, std::string inPlayerName, std::string inNetHash);
	DeveloperMenuToken(std::string inPlayFabId, std::string inPlayerName, int inRankId, int inElitePosition,
	                   int inIconId, std::string inMatchmakingTicket, std::string inNetHash);

	// The side that a client has asked for; NoSide if it connected without such a token.
	static MultiplayerDefs::Side GetSide(const engine::Connection& inClient);

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;
	engine::TokenHandle BindTo(const std::string& inChannel) const override;

	DeveloperMenuHolder Holder;
};
