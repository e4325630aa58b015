#include "game/defs/match/TicketProof.h"

#include <sodium.h>

namespace
{

constexpr char CHANNEL_SEPARATOR = '.';
constexpr std::size_t SIDE = 2; // "A-" or "B-"

} // namespace

std::string TicketProof::Make(const std::string& inTicket, const std::string& inChannel)
{
	if (inTicket.empty())
	{
		return {};
	}
	const std::string both = inTicket + CHANNEL_SEPARATOR + inChannel;
	unsigned char hash[crypto_generichash_BYTES];
	crypto_generichash(hash, sizeof(hash), reinterpret_cast<const unsigned char*>(both.data()), both.size(), nullptr,
	                   0);
	char text[2 * sizeof(hash) + 1];
	return inTicket.substr(0, SIDE) + sodium_bin2hex(text, sizeof(text), hash, sizeof(hash));
}

std::string TicketProof::WithChannel(const std::string& inProof, const std::string& inChannel)
{
	return inProof + CHANNEL_SEPARATOR + inChannel;
}

bool TicketProof::Verify(const std::string& inTicket, std::string_view inProofWithChannel)
{
	const std::size_t end = inProofWithChannel.rfind(CHANNEL_SEPARATOR);
	if (inTicket.empty() || end == std::string_view::npos || end + 1 == inProofWithChannel.size())
	{
		return false;
	}
	const std::string expected = Make(inTicket, std::string(inProofWithChannel.substr(end + 1)));
	return expected.size() == end && sodium_memcmp(expected.data(), inProofWithChannel.data(), end) == 0;
}
