#pragma once

#include "game/defs/match/DeveloperMenuHolder.h"
#include "game/net/schema/tokens/NetConnectToken.h"

namespace engine
{
class Connection;
}

// A connect token that also says what a developer wants of the match. Forced matchmaking and scaling stay at home.
// Anybody could send one: no server does what it says.
struct DeveloperMenuToken final : NetConnectToken
{
	// To be read.
	DeveloperMenuToken() = default;
	DeveloperMenuToken(DeveloperMenuHolder inHolder, std::string inPlayFabId, std::string inPlayerName,
	                   std::string inNetHash);
	// With the present choice.
	DeveloperMenuToken(std::string inPlayFabId, std::string inPlayerName, std::string inNetHash);
	DeveloperMenuToken(std::string inPlayFabId, std::string inPlayerName, int inRankId, int inElitePosition,
	                   int inIconId, std::string inMatchmakingTicket, std::string inNetHash);

	// That a client asked for; none unless he came with such a token.
	static MultiplayerDefs::Side GetSide(const engine::Connection& inClient);

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;
	engine::TokenHandle AnswerChallenge(const std::string& inNumber) const override;

	DeveloperMenuHolder Holder;
};
