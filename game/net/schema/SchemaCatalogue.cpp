#include "game/net/schema/SchemaCatalogue.h"

#include "engine/net/BitStream.h"
#include "game/net/TokenRegister.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/NetSessionInternal_User.h"
#include "game/net/schema/NetTemplates.h"

#include <cstdint>
#include <cstdio>
#include <string_view>

namespace
{

// 64-bit FNV-1a: stands for a difference, not for a secret.
class Digest
{
public:
	void Add(const void* inBytes, std::size_t inSize)
	{
		const auto* bytes = static_cast<const unsigned char*>(inBytes);
		for (std::size_t i = 0; i < inSize; ++i)
		{
			m_Value = (m_Value ^ bytes[i]) * 0x100000001B3u;
		}
	}
	void Add(std::string_view inText)
	{
		Add(inText.data(), inText.size());
		Add(0);
	}
	template <class Number>
	requires std::is_arithmetic_v<Number> || std::is_enum_v<Number>
	void Add(Number inNumber) { Add(&inNumber, sizeof(inNumber)); }

	std::string Text() const
	{
		char text[17];
		std::snprintf(text, sizeof(text), "%016llx", static_cast<unsigned long long>(m_Value));
		return text;
	}

private:
	std::uint64_t m_Value = 0xCBF29CE484222325u;
};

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

} // namespace

std::string SchemaCatalogue::Hash()
{
	Digest digest;
	for (const engine::NetType* type : NetSessionInternal_User::RegisteredTypes())
	{
		Add(digest, *type);
	}
	for (const TokenRegister::TokenClass& token : TokenRegister::Classes())
	{
		// What an empty one writes shows most changes of its form.
		engine::BitWriter packet;
		token.Make()->Write(packet);
		digest.Add(packet.BitCount());
		digest.Add(packet.Bytes().data(), packet.Bytes().size());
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
	return digest.Text();
}

std::string SchemaCatalogue::Text()
{
	return std::to_string(NetSessionInternal_User::RegisteredTypes().size()) + " factories, " +
	       std::to_string(NetTemplates::All().size()) + " templates, " + std::to_string(NetScenes::AllScenes().size()) +
	       " scenes, " + Hash();
}
