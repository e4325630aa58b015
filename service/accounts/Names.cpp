#include "service/accounts/Names.h"

#include "engine/core/Unicode.h"
#include "game/core/text/TextValues.h"
#include "service/accounts/Account.h"
#include "service/calls/Errors.h"
#include "service/content/Content.h"
#include "service/storage/Database.h"

#include <algorithm>

namespace service
{

namespace
{

constexpr int SHORTEST_NAME = 3;
constexpr int LONGEST_NAME = 25;

struct Range
{
	char32_t First;
	char32_t Last;
};

// Signs that nobody sees, and marks that turn, join or hide what stands beside them: two names could look the same.
constexpr Range HIDDEN[] = {
    {0x00, 0x1F},     {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},
    {0x115F, 0x1160}, {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},
    {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
    {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFF}, {0xE0000, 0xE0FFF},
};

// Commas part the fields of a party's members, and brackets begin the marks of coloured texts.
bool IsAllowed(char32_t inSign)
{
	return inSign != ',' && inSign != '<' && inSign != '>' &&
	       std::none_of(std::begin(HIDDEN), std::end(HIDDEN),
	                    [&](const Range& inRange) { return inSign >= inRange.First && inSign <= inRange.Last; });
}

enum class Alphabet
{
	None, // or one that nobody takes for another
	Latin,
	Greek,
	Cyrillic
};

Alphabet AlphabetOf(char32_t inSign)
{
	const bool isLatin = (inSign >= 'A' && inSign <= 'Z') || (inSign >= 'a' && inSign <= 'z') ||
	                     (inSign >= 0xC0 && inSign <= 0x24F) || (inSign >= 0x1E00 && inSign <= 0x1EFF);
	const bool isGreek = (inSign >= 0x370 && inSign <= 0x3FF) || (inSign >= 0x1F00 && inSign <= 0x1FFF);
	const bool isCyrillic = inSign >= 0x400 && inSign <= 0x52F;
	return isLatin ? Alphabet::Latin : isGreek ? Alphabet::Greek : isCyrillic ? Alphabet::Cyrillic : Alphabet::None;
}

void CheckLetters(std::string_view inName)
{
	int length = 0;
	char32_t last = 0;
	Alphabet alphabet = Alphabet::None;
	while (!inName.empty())
	{
		const char32_t sign = engine::TakeUtf8(inName);
		++length;
		if (!IsAllowed(sign) || (sign == ' ' && last == ' '))
		{
			throw CallError(ErrorCode::BadRequest,
			                "a name holds no commas, angle brackets, hidden signs or gaps of two blanks");
		}
		const Alphabet own = AlphabetOf(sign);
		if (own != Alphabet::None && alphabet != Alphabet::None && own != alphabet)
		{
			throw CallError(ErrorCode::BadRequest, "a name is written in one alphabet");
		}
		alphabet = own != Alphabet::None ? own : alphabet;
		last = sign;
	}
	if (length < SHORTEST_NAME || length > LONGEST_NAME)
	{
		throw CallError(ErrorCode::BadRequest, "a name has 3 to 25 letters");
	}
}

// The same name in the other alphabet's letters; empty when somebody would see the difference.
std::string LookAlike(std::string_view inName)
{
	constexpr std::u32string_view LATIN = U"ABEKMHOPCTYXIJSaeopcyxijs";
	constexpr std::u32string_view CYRILLIC = U"АВЕКМНОРСТУХІЈЅаеорсухіјѕ";
	static_assert(LATIN.size() == CYRILLIC.size());
	std::string other;
	while (!inName.empty())
	{
		const char32_t sign = engine::TakeUtf8(inName);
		const std::size_t latin = LATIN.find(sign);
		const std::size_t cyrillic = CYRILLIC.find(sign);
		if (AlphabetOf(sign) != Alphabet::None && latin == LATIN.npos && cyrillic == CYRILLIC.npos)
		{
			return {};
		}
		engine::AppendUtf8(other, latin != LATIN.npos         ? CYRILLIC[latin]
		                          : cyrillic != CYRILLIC.npos ? LATIN[cyrillic]
		                                                      : sign);
	}
	return other;
}

// Words that begin with a blank are only barred where a word of the name begins: honest names hold them further on.
bool IsBarred(const Content& inGoods, const std::string& inKey)
{
	std::string words = " " + inKey;
	for (char& sign : words)
	{
		const bool isLetter = sign < 0 || (sign >= 'A' && sign <= 'Z');
		sign = isLetter ? sign : ' ';
	}
	return std::any_of(inGoods.BarredWords.begin(), inGoods.BarredWords.end(), [&](const std::string& inWord) {
		const std::string word = engine::ToUpper(inWord);
		return inKey.find(word) != std::string::npos || words.find(word) != std::string::npos;
	});
}

bool IsTaken(const World& inWorld, PlayerId inPlayer, std::string_view inName)
{
	const PlayerId owner = FindByName(inWorld, inName);
	return owner != 0 && owner != inPlayer;
}

} // namespace

PlayerId FindByName(const World& inWorld, std::string_view inName)
{
	Rows rows = inWorld.Data.Ask("SELECT id FROM players WHERE name_key=?", engine::ToUpper(DataParsing::Trim(inName)));
	return rows.Next() ? rows.Number(0) : 0;
}

std::string ShownName(const Account& inAccount)
{
	return inAccount.Name().empty() ? inAccount.IdText() : inAccount.Name();
}

std::string ChangeName(const World& inWorld, Account& inAccount, std::string_view inName)
{
	const std::string name(DataParsing::Trim(inName));
	CheckLetters(name);
	const std::string key = engine::ToUpper(name);
	const auto isIn = [&](const std::vector<std::string>& inNames) {
		return std::any_of(inNames.begin(), inNames.end(),
		                   [&](const std::string& inOther) { return engine::ToUpper(inOther) == key; });
	};
	if (IsBarred(inWorld.Goods, key))
	{
		throw CallError(ErrorCode::ProfaneDisplayName, "a name insults nobody");
	}
	// Those who have no name yet go by their ids.
	const bool isId = PlayerIdFromText(name) != 0;
	const std::string lookAlike = LookAlike(name);
	const bool isTaken =
	    IsTaken(inWorld, inAccount.Id(), name) || (!lookAlike.empty() && IsTaken(inWorld, inAccount.Id(), lookAlike));
	if (isId || isTaken || isIn(inWorld.Goods.BarredNames))
	{
		throw CallError(ErrorCode::NameNotAvailable, "the name is taken");
	}
	inWorld.Data.Do("UPDATE players SET name=?, name_key=? WHERE id=?", name, key, inAccount.Id());
	return name;
}

} // namespace service
