#include "game/net/schema/tokens/ProjectileStateToken.h"

#include "engine/net/BitStream.h"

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
	Rotation = inPacket.ReadQuaternion();
	Velocity = inPacket.ReadVector();
	BulletWeaponID = static_cast<WeaponDefs::WeaponID>(inPacket.ReadByte());
}
