#pragma once

#include "engine/net/ProtocolToken.h"

#include <cstdint>
#include <string>
#include <string_view>

// The token with which a client asks to connect.
struct NetConnectToken : engine::ProtocolToken
{
	// Longest name that is sent, in UTF-16 units.
	static constexpr std::size_t MAX_NAME_LENGTH = 20;
	static std::string CutName(const std::string& inName);

	NetConnectToken() = default;
	NetConnectToken(std::string inPlayFabId, std::string inPlayerName, std::string inNetHash);
	NetConnectToken(std::string inPlayFabId, std::string inPlayerName, int inRankId, int inElitePosition, int inIconId,
	                std::string inMatchmakingTicket, std::string inNetHash);

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;
	// Returns a copy with the proof in place of the matchmaking ticket.
	engine::TokenHandle BindTo(const std::string& inChannel) const override;

	// Accepted in place of the build hash, so that development builds can join. Has to be set on both ends; an empty
	// value admits no client.
	static void SetDeveloperValue(std::string inValue);
	// On a client of a development build: what it sends instead of its hash.
	static const std::string& DeveloperValue();
	static bool IsDeveloperValue(std::string_view inText);

	std::string PlayFabId;
	std::string PlayerName;
	std::int32_t RankId = 0;
	std::int32_t ElitePosition = 0;
	std::int16_t IconId = 0;       // 0: not sent
	std::string MatchmakingTicket; // never log it; servers only get its proof
	std::string NetHash = "Invalid";
	std::string LobbyId;
};
