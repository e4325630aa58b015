#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeindex>

namespace engine
{

class BitReader;
class BitWriter;

// Token: a small object of the game that accompanies connecting, refusing, disconnecting or a new entity, or is a
// property of a state or an event. A received one starts with the defaults of its class and reads its fields. Don't
// change a token once it has been sent, because it is shared.
class ProtocolToken
{
public:
	virtual ~ProtocolToken() = default;

	virtual void Read(BitReader& inPacket) = 0;
	virtual void Write(BitWriter& outPacket) const = 0;

	// Returns the token to connect with if it depends on the connection's Transport::ChannelBinding, or nullptr to send
	// this token itself. So a token can prove a secret without revealing it.
	virtual std::shared_ptr<const ProtocolToken> BindTo(const std::string& /*inChannel*/) const { return nullptr; }
};

using TokenHandle = std::shared_ptr<const ProtocolToken>;

// Registry of the token classes. They are numbered 1, 2, 3 ... in the order of registration, which must be the same on
// both ends, because the number identifies the class in packets. Register them at every start of the network, in the
// `StartBegin` of a listener.
class TokenRegistry
{
public:
	template <class T>
	static void Register()
	{
		Register(typeid(T), [] { return std::make_shared<T>(); });
	}
	// Throws a NetError for the 255th class.
	static void Register(std::type_index inClass, std::function<std::shared_ptr<ProtocolToken>()> inMake);
	// Returns 0 if the class is not registered.
	static int NumberOf(std::type_index inClass);
	static void Clear();

	// Format: a presence bit, the class's number in a byte, the token's own fields.
	static void Write(BitWriter& outPacket, const TokenHandle& inToken);
	static TokenHandle Read(BitReader& inPacket);
};

} // namespace engine
