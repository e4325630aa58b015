#include "game/net/schema/SchemaCatalogue.h"

#include "engine/core/EnumNames.h"
#include "engine/net/BitStream.h"
#include "engine/net/Transport.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/TokenRegister.h"
#include "game/net/schema/Digest.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/NetSessionInternal_User.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/TokenForm.h"
#include "game/net/schema/WorldDataHash.h"

namespace
{

void Add(Digest& outDigest, const engine::FloatCompression& inCompression)
{
	for (const float number : {inCompression.Shift, inCompression.Pack, inCompression.Read})
	{
		outDigest.Add(number);
	}
	outDigest.Add(inCompression.Bits);
}

void Add(Digest& outDigest, const engine::NetType& inType)
{
	outDigest.Add(inType.Id());
	outDigest.Add(inType.Key().data(), inType.Key().size());
	Add(outDigest, inType.SpawnPosition());
	Add(outDigest, inType.SpawnRotation());
	for (const engine::Property& property : inType.Properties())
	{
		outDigest.Add(property.Path);
		outDigest.Add(property.Kind);
		outDigest.Add(property.Receivers);
		outDigest.Add(property.Encoding);
		for (const engine::FloatCompression& axis : property.Axes)
		{
			Add(outDigest, axis);
		}
		Add(outDigest, property.Component);
	}
}

// Characters and equipment are sent by ID. A peer that doesn't know an ID shows nothing in its place.
template <class Thing>
void AddMembers(Digest& outDigest)
{
	engine::ForEachEnumerator<Thing>([&](Thing inMember, std::string_view inName) {
		outDigest.Add(inMember);
		outDigest.Add(inName);
	});
}

} // namespace

std::string SchemaCatalogue::Hash()
{
	Digest digest;
	digest.Add(engine::Transport::FORMAT);
	for (const engine::NetType* type : NetSessionInternal_User::RegisteredTypes())
	{
		Add(digest, *type);
	}
	for (const TokenRegister::TokenClass& token : TokenRegister::Classes())
	{
		// The bits of an empty token reveal most changes of its format.
		engine::BitWriter packet;
		token.Make()->Write(packet);
		digest.Add(packet.BitCount());
		digest.Add(packet.Bytes().data(), packet.Bytes().size());
		const std::vector<std::uint8_t> form = FormOfToken(token.Make);
		digest.Add(form.data(), form.size());
	}
	for (const NetTemplates::Entry& entry : NetTemplates::All())
	{
		digest.Add(entry.Id);
		digest.Add(entry.Name);
	}
	for (const std::string& scene : NetScenes::AllScenes())
	{
		digest.Add(NetScenes_Internal::GetSceneIndex(scene));
		digest.Add(scene);
	}
	AddMembers<WeaponDefs::WeaponID>(digest);
	AddMembers<PlayerDefs::PlayerCharacter>(digest);
	AddMembers<ArmorDefs::ArmorID>(digest);
	AddMembers<MaskDefs::MaskID>(digest);
	AddMembers<AbilityType>(digest);
	return digest.Text();
}

std::string SchemaCatalogue::HashOfBuild()
{
	return Hash() + WorldDataHash::Hash();
}

std::string SchemaCatalogue::Text()
{
	return std::to_string(NetSessionInternal_User::RegisteredTypes().size()) + " factories, " +
	       std::to_string(NetTemplates::All().size()) + " templates, " + std::to_string(NetScenes::AllScenes().size()) +
	       " scenes, " + Hash();
}
