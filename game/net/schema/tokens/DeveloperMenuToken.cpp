#include "game/net/schema/tokens/DeveloperMenuToken.h"

#include "engine/net/BitStream.h"

namespace
{

constexpr bool DeveloperMenuHolder::*FLAGS[] = {
    &DeveloperMenuHolder::InfiniteTime,     &DeveloperMenuHolder::InfiniteAmmo,   &DeveloperMenuHolder::GodMode,
    &DeveloperMenuHolder::DisableBots,      &DeveloperMenuHolder::SingleShooting, &DeveloperMenuHolder::StaticAi,
    &DeveloperMenuHolder::InactivityTimeout};

} // namespace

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

void DeveloperMenuToken::Read(engine::BitReader& inPacket)
{
	NetConnectToken::Read(inPacket);
	Holder = {};
	Holder.Side = static_cast<MultiplayerDefs::Side>(inPacket.ReadByte());
	Holder.LevelName = inPacket.ReadUtf16();
	for (const auto flag : FLAGS)
	{
		Holder.*flag = inPacket.ReadBool();
	}
}
