#include "service/accounts/PlayerId.h"

#include <charconv>
#include <cstdio>

namespace service
{

constexpr std::size_t PLAYER_ID_DIGITS = 16;

std::string PlayerIdText(PlayerId inPlayer)
{
	char text[PLAYER_ID_DIGITS + 1];
	std::snprintf(text, sizeof(text), "%016llX", static_cast<unsigned long long>(inPlayer));
	return text;
}

PlayerId PlayerIdFromText(std::string_view inText)
{
	PlayerId player = 0;
	const char* end = inText.data() + inText.size();
	const bool isWhole =
	    inText.size() == PLAYER_ID_DIGITS && std::from_chars(inText.data(), end, player, 16).ptr == end && player > 0;
	return isWhole ? player : 0;
}

} // namespace service
