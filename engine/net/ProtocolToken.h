#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeindex>

namespace engine
{

class BitReader;
class BitWriter;

// A small object of the game that travels with connecting, refusing, disconnecting, with a new entity, or as a property
// of a state or an event. A received one starts from the defaults of its class and reads its fields. Once sent it is
// not changed any more: everybody shares it.
class ProtocolToken
{
public:
	virtual ~ProtocolToken() = default;

	virtual void Read(BitReader& inPacket) = 0;
	virtual void Write(BitWriter& outPacket) const = 0;

	// What goes to a server that has given this number to the connection, if that differs. So a token can prove a
	// secret that it does not show.
	virtual std::shared_ptr<const ProtocolToken> AnswerChallenge(const std::string& /*inNumber*/) const
	{
		return nullptr;
	}
};

using TokenHandle = std::shared_ptr<const ProtocolToken>;

// The token classes that both ends know, numbered 1, 2, 3 ... in the order of their registration; that number is the
// class's name on the wire. They are registered anew at every start of the network, from `StartBegin` of a listener.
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
	// 0 when the class is not registered.
	static int NumberOf(std::type_index inClass);
	static void Clear();

	// A presence bit, the class's number in a byte, the token's own fields.
	static void Write(BitWriter& outPacket, const TokenHandle& inToken);
	static TokenHandle Read(BitReader& inPacket);
};

} // namespace engine
