/*
 * Extends the connect token with a copy of the developer menu's settings. The packet starts with
 * the fields of NetConnectToken, followed by the side, the level name and one bool for each entry
 * of FLAGS. Read takes them in the same order, and GetSide looks up the side in the token of a
 * connected client.
 */
#include "game/net/schema/tokens/DeveloperMenuToken.h"

#include "engine/net/BitStream.h"
#include "engine/net/Connection.h"
#include "game/defs/match/TicketProof.h"

namespace
{

// The order is part of the packet format, since Write and Read both loop over this list. A new
// flag needs only an entry here, but both ends of a connection must have the same list.
constexpr bool DeveloperMenuHolder::*FLAGS[] = {
    &DeveloperMenuHolder::InfiniteTime,     &DeveloperMenuHolder::InfiniteAmmo,   &DeveloperMenuHolder::GodMode,
    &DeveloperMenuHolder::DisableBots,      &DeveloperMenuHolder::SingleShooting, &DeveloperMenuHolder::StaticAi,
    &DeveloperMenuHolder::InactivityTimeout};

} // namespace

DeveloperMenuToken::DeveloperMenuToken(DeveloperMenuHolder inHolder, std::string inPlayFabId, std::string inPlayerName,
                                       std::string inNetHash)
    : NetConnectToken(std::move(inPlayFabId), std::move(inPlayerName), std::move(inNetHash)),
      Holder(std::move(inHolder))
{
}

// Holder is the token's own object, so later changes in the menu don't reach a token that already
// exists.
DeveloperMenuToken::DeveloperMenuToken(std::string inPlayFabId, std::string inPlayerName, std::string inNetHash)
    : DeveloperMenuToken(DeveloperMenuHolder::Instance(), std::move(inPlayFabId), std::move(inPlayerName),
                         std::move(inNetHash))
{
}

DeveloperMenuToken::DeveloperMenuToken(std::string inPlayFabId, std::string inPlayerName, int inRankId,
                                       int inElitePosition, int inIconId, std::string inMatchmakingTicket,
                                       std::string inNetHash)
    : NetConnectToken(std::move(inPlayFabId), std::move(inPlayerName), inRankId, inElitePosition, inIconId,
                      std::move(inMatchmakingTicket), std::move(inNetHash)),
      Holder(DeveloperMenuHolder::Instance())
{
}

MultiplayerDefs::Side DeveloperMenuToken::GetSide(const engine::Connection& inClient)
{
	// The cast gives null both for a client without a token and for one with a plain
	// NetConnectToken, so both count as NoSide.
	const auto* token = dynamic_cast<const DeveloperMenuToken*>(inClient.ConnectToken().get());
	return token != nullptr ? token->Holder.Side : MultiplayerDefs::Side::NoSide;
}

void DeveloperMenuToken::Write(engine::BitWriter& outPacket) const
{
	NetConnectToken::Write(outPacket);
	outPacket.WriteByte(static_cast<int>(Holder.Side));
	outPacket.WriteUtf16(Holder.LevelName);
	for (const auto flag : FLAGS)
	{
		outPacket.WriteBool(Holder.*flag);
	}
}

engine::TokenHandle DeveloperMenuToken::BindTo(const std::string& inChannel) const
{
	// Copies the derived class. The inherited BindTo would create a plain NetConnectToken and lose
	// Holder.
	const auto token = std::make_shared<DeveloperMenuToken>(*this);
	token->MatchmakingTicket = TicketProof::Make(MatchmakingTicket, inChannel);
	return token;
}

void DeveloperMenuToken::Read(engine::BitReader& inPacket)
{
	NetConnectToken::Read(inPacket);
	// Resets the settings that the packet doesn't contain, so a token that is read twice keeps
	// nothing from the first time.
	Holder = {};
	Holder.Side = static_cast<MultiplayerDefs::Side>(inPacket.ReadByte());
	Holder.LevelName = inPacket.ReadUtf16();
	for (const auto flag : FLAGS)
	{
		Holder.*flag = inPacket.ReadBool();
	}
}
