#include "game/net/schema/tokens/ProjectileStateToken.h"

#include "engine/core/EnumNames.h"
#include "engine/net/BitStream.h"
#include "game/defs/weapons/WeaponID.h"

namespace
{

constexpr float FARTHEST = 10000.0f; // metres
constexpr float FASTEST = 1000.0f;

} // namespace

void ProjectileStateToken::Write(engine::BitWriter& outPacket) const
{
	outPacket.WriteBool(ContainsDamage);
	if (ContainsDamage)
	{
		outPacket.WriteFloat(RelativeDamage);
	}
	outPacket.WriteBool(ContainsForce);
	if (ContainsForce)
	{
		outPacket.WriteFloat(RelativeForce);
	}
	outPacket.WriteBool(ContainsOwner);
	if (ContainsOwner)
	{
		outPacket.WriteEntity(Owner);
	}
}

void ProjectileStateToken::Read(engine::BitReader& inPacket)
{
	ContainsDamage = inPacket.ReadBool();
	if (ContainsDamage)
	{
		RelativeDamage = inPacket.ReadFloat();
	}
	ContainsForce = inPacket.ReadBool();
	if (ContainsForce)
	{
		RelativeForce = inPacket.ReadFloat();
	}
	ContainsOwner = inPacket.ReadBool();
	if (ContainsOwner)
	{
		Owner = inPacket.ReadEntity();
	}
}

void GrenadeProjectileStateToken::Write(engine::BitWriter& outPacket) const
{
	ProjectileStateToken::Write(outPacket);
	outPacket.WriteVector(Position);
	outPacket.WriteQuaternion(Rotation);
	outPacket.WriteVector(Velocity);
	outPacket.WriteByte(static_cast<int>(BulletWeaponID));
}

void GrenadeProjectileStateToken::Read(engine::BitReader& inPacket)
{
	ProjectileStateToken::Read(inPacket);
	Position = inPacket.ReadVector();
	Rotation = inPacket.ReadQuaternion().Normalized();
	Velocity = inPacket.ReadVector();
	BulletWeaponID = static_cast<WeaponDefs::WeaponID>(inPacket.ReadByte());
	// These values go straight to the physics, which can't handle every number that a float can hold.
	if (!(Position.Length() < FARTHEST) || !(Velocity.Length() < FASTEST) || engine::EnumName(BulletWeaponID).empty())
	{
		throw engine::PacketError("a grenade's position, velocity or weapon is out of range");
	}
}
