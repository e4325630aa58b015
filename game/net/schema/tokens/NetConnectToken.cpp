/*
 * Holds what a client sends when it connects, and converts it to a packet and back in one fixed
 * field order. Names are repaired on the way: an empty one becomes "Error" in the constructors and
 * in Write, and CutName limits the length in both Write and Read. Separately, it keeps one
 * developer value for the whole process, shared by all tokens.
 */
#include "game/net/schema/tokens/NetConnectToken.h"

#include "engine/core/Unicode.h"
#include "engine/net/BitStream.h"
#include "game/defs/match/TicketProof.h"

namespace
{

std::string& TheDeveloperValue()
{
	// Created on first use, so it also works when called while other files' globals are being
	// initialized.
	static std::string value;
	return value;
}

std::string NameOrError(std::string inName)
{
	return inName.empty() ? "Error" : std::move(inName);
}

} // namespace

std::string NetConnectToken::CutName(const std::string& inName)
{
	return std::string(engine::TruncateUtf16(inName, MAX_NAME_LENGTH));
}

NetConnectToken::NetConnectToken(std::string inPlayFabId, std::string inPlayerName, std::string inNetHash)
    : PlayFabId(std::move(inPlayFabId)), PlayerName(NameOrError(std::move(inPlayerName))), NetHash(std::move(inNetHash))
{
}

// The icon is narrowed to 16 bits, so 40000 would be stored as -25536.
NetConnectToken::NetConnectToken(std::string inPlayFabId, std::string inPlayerName, int inRankId, int inElitePosition,
                                 int inIconId, std::string inMatchmakingTicket, std::string inNetHash)
    : PlayFabId(std::move(inPlayFabId)), PlayerName(NameOrError(std::move(inPlayerName))), RankId(inRankId),
      ElitePosition(inElitePosition), IconId(static_cast<std::int16_t>(inIconId)),
      MatchmakingTicket(std::move(inMatchmakingTicket)), NetHash(std::move(inNetHash))
{
}

void NetConnectToken::Write(engine::BitWriter& outPacket) const
{
	outPacket.WriteAscii(PlayFabId);
	// Replaced again here, in case PlayerName was emptied after construction.
	outPacket.WriteUtf16(CutName(NameOrError(PlayerName)));
	outPacket.WriteInt(RankId);
	outPacket.WriteInt(ElitePosition);
	outPacket.WriteShort(IconId);
	outPacket.WriteAscii(MatchmakingTicket);
	outPacket.WriteAscii(NetHash);
	outPacket.WriteAscii(LobbyId);
}

void NetConnectToken::Read(engine::BitReader& inPacket)
{
	PlayFabId = inPacket.ReadAscii();
	// Cut again, because the sender decides how long the text is. An empty name stays empty here.
	PlayerName = CutName(inPacket.ReadUtf16());
	RankId = inPacket.ReadInt();
	ElitePosition = inPacket.ReadInt();
	IconId = static_cast<std::int16_t>(inPacket.ReadShort());
	MatchmakingTicket = inPacket.ReadAscii();
	NetHash = inPacket.ReadAscii();
	LobbyId = inPacket.ReadAscii();
}

engine::TokenHandle NetConnectToken::BindTo(const std::string& inChannel) const
{
	// The ticket is replaced in a copy, so this token keeps the original and can be bound to
	// another channel later.
	const auto token = std::make_shared<NetConnectToken>(*this);
	token->MatchmakingTicket = TicketProof::Make(MatchmakingTicket, inChannel);
	return token;
}

void NetConnectToken::SetDeveloperValue(std::string inValue)
{
	TheDeveloperValue() = std::move(inValue);
}

const std::string& NetConnectToken::DeveloperValue()
{
	return TheDeveloperValue();
}

bool NetConnectToken::IsDeveloperValue(std::string_view inText)
{
	// Without the first condition, an empty text would match as long as no value has been set.
	return !DeveloperValue().empty() && inText == DeveloperValue();
}
