#pragma once

#include "engine/net/ProtocolToken.h"

#include <cstdint>
#include <string>
#include <string_view>

// With what a client asks to be let in.
struct NetConnectToken : engine::ProtocolToken
{
	// As long as names may be on their way, in UTF-16 units.
	static constexpr std::size_t MAX_NAME_LENGTH = 20;
	static std::string CutName(const std::string& inName);

	NetConnectToken() = default;
	NetConnectToken(std::string inPlayFabId, std::string inPlayerName, std::string inNetHash);
	NetConnectToken(std::string inPlayFabId, std::string inPlayerName, int inRankId, int inElitePosition, int inIconId,
	                std::string inMatchmakingTicket, std::string inNetHash);

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;
	// With a proof in the ticket's place.
	engine::TokenHandle AnswerChallenge(const std::string& inNumber) const override;

	// Accepted in place of the build hash, so that development builds can join. A setting of both ends; while there is
	// none it admits nobody.
	static void SetDeveloperValue(std::string inValue);
	// On a client of a development build: what it presents instead of its hash.
	static const std::string& DeveloperValue();
	static bool IsDeveloperValue(std::string_view inText);

	std::string PlayFabId;
	std::string PlayerName;
	std::int32_t RankId = 0;
	std::int32_t ElitePosition = 0;
	std::int16_t IconId = 0;       // 0: none was sent
	std::string MatchmakingTicket; // never to be logged; a server gets its proof
	std::string NetHash = "Invalid";
	std::string LobbyId;
};
