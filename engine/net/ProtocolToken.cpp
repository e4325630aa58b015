#include "engine/net/ProtocolToken.h"

#include "engine/core/Log.h"
#include "engine/net/BitStream.h"
#include "engine/net/Network.h"

#include <algorithm>
#include <vector>

namespace engine
{

namespace
{

constexpr std::size_t MAX_CLASSES = 254;

struct TokenClass
{
	std::type_index Class;
	std::function<std::shared_ptr<ProtocolToken>()> Make;
};

std::vector<TokenClass>& Classes()
{
	static std::vector<TokenClass> classes;
	return classes;
}

} // namespace

void TokenRegistry::Register(std::type_index inClass, std::function<std::shared_ptr<ProtocolToken>()> inMake)
{
	if (Classes().size() == MAX_CLASSES)
	{
		throw NetError("Can only register 254 different token types");
	}
	Classes().push_back({inClass, std::move(inMake)});
}

int TokenRegistry::NumberOf(std::type_index inClass)
{
	const std::vector<TokenClass>& classes = Classes();
	const auto found = std::find_if(classes.begin(), classes.end(),
	                                [&](const TokenClass& inEntry) { return inEntry.Class == inClass; });
	return found != classes.end() ? static_cast<int>(found - classes.begin()) + 1 : 0;
}

void TokenRegistry::Clear()
{
	Classes().clear();
}

void TokenRegistry::Write(BitWriter& outPacket, const TokenHandle& inToken)
{
	// A faulty token is omitted, but what it accompanies is still sent.
	BitWriter written;
	int number = 0;
	if (inToken != nullptr)
	{
		const ProtocolToken& token = *inToken;
		try
		{
			number = NumberOf(typeid(token));
			if (number == 0)
			{
				throw NetError("this token class is not registered");
			}
			token.Write(written);
		}
		catch (const std::exception& error)
		{
			Log::Exception(typeid(token).name(), error);
			number = 0;
		}
	}
	outPacket.WriteBool(number != 0);
	if (number != 0)
	{
		outPacket.WriteByte(number);
		outPacket.Append(written);
	}
}

TokenHandle TokenRegistry::Read(BitReader& inPacket)
{
	if (!inPacket.ReadBool())
	{
		return nullptr;
	}
	const auto number = static_cast<std::size_t>(inPacket.ReadByte());
	if (number == 0 || number > Classes().size())
	{
		throw PacketError("an unknown token");
	}
	std::shared_ptr<ProtocolToken> token = Classes()[number - 1].Make();
	token->Read(inPacket);
	return token;
}

} // namespace engine
