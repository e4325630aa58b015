#include "service/accounts/Names.h"

#include "engine/core/Unicode.h"
#include "game/backend/rules/AccountRules.h"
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

constexpr int MAX_NAME_LENGTH = 25;

struct Range
{
	char32_t First;
	char32_t Last;
};

// Characters that the game's font contains and that can't be mistaken for others. All others would show as gaps, so
// that two names could look the same, or empty.
constexpr Range DRAWN[] = {
    {0x20, 0x7E},     {0xA1, 0xAC},     {0xAE, 0x17F},    {0x218, 0x21B},   {0x386, 0x386}, {0x388, 0x38A},
    {0x38C, 0x38C},   {0x38E, 0x3A1},   {0x3A3, 0x3CE},   {0x400, 0x45F},   {0x48A, 0x4F9}, {0x1E80, 0x1E85},
    {0x1EF2, 0x1EF3}, {0x20AC, 0x20AC}, {0x2116, 0x2116}, {0x2122, 0x2122},
};

// Commas separate the fields of a party member, and angle brackets begin rich text tags.
bool IsAllowed(char32_t inSign)
{
	return inSign != ',' && inSign != '<' && inSign != '>' &&
	       std::any_of(std::begin(DRAWN), std::end(DRAWN),
	                   [&](const Range& inRange) { return inSign >= inRange.First && inSign <= inRange.Last; });
}

enum class Alphabet
{
	None, // or one without homoglyphs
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
		const char32_t sign = engine::DecodeUtf8(inName);
		++length;
		if (!IsAllowed(sign) || (sign == ' ' && last == ' '))
		{
			throw ApiError(ErrorCode::BadRequest,
			               "a name holds no commas, angle brackets, signs that cannot be drawn or gaps of two blanks");
		}
		const Alphabet own = AlphabetOf(sign);
		if (own != Alphabet::None && alphabet != Alphabet::None && own != alphabet)
		{
			throw ApiError(ErrorCode::BadRequest, "a name must not mix alphabets");
		}
		alphabet = own != Alphabet::None ? own : alphabet;
		last = sign;
	}
	if (length < AccountRules::MIN_NAME_LENGTH || length > MAX_NAME_LENGTH)
	{
		throw ApiError(ErrorCode::BadRequest, "a name must have 3 to 25 characters");
	}
}

// Homoglyphs: letters that look the same are in the same column. A dot if an alphabet has none.
constexpr std::u32string_view HOMOGLYPHS[] = {
    U"ABEZHIKMNOPTYXCJSaeiopcyxjsvku",
    U"ΑΒΕΖΗΙΚΜΝΟΡΤΥΧ......ορ..χ..νκυ",
    U"АВЕ.НІКМ.ОРТУХСЈЅаеіорсухјѕ...",
};
static_assert(HOMOGLYPHS[0].size() == HOMOGLYPHS[1].size() && HOMOGLYPHS[0].size() == HOMOGLYPHS[2].size());

// Returns the name in look-alike letters of the given alphabet, or an empty string if it has no such letter.
std::string ReplaceHomoglyphs(std::string_view inName, std::u32string_view inAlphabet)
{
	std::string other;
	while (!inName.empty())
	{
		char32_t sign = engine::DecodeUtf8(inName);
		if (AlphabetOf(sign) != Alphabet::None)
		{
			const auto own =
			    std::find_if(std::begin(HOMOGLYPHS), std::end(HOMOGLYPHS),
			                 [sign](std::u32string_view inTwins) { return inTwins.find(sign) != inTwins.npos; });
			sign = own != std::end(HOMOGLYPHS) ? inAlphabet[own->find(sign)] : U'.';
			if (sign == U'.')
			{
				return {};
			}
		}
		engine::AppendUtf8(other, sign);
	}
	return other;
}

// Profanity filter. Barred words that begin with a space match only at the start of a word, because harmless names
// contain them further on.
bool IsBarred(const Content& inGoods, const std::string& inKey)
{
	std::string words = " " + inKey;
	for (char& sign : words)
	{
		const bool isLetter = static_cast<unsigned char>(sign) >= 0x80 || (sign >= 'A' && sign <= 'Z');
		sign = isLetter ? sign : ' ';
	}
	return std::any_of(inGoods.BarredWords.begin(), inGoods.BarredWords.end(), [&](const std::string& inWord) {
		const std::string word = engine::ToUpper(inWord);
		return inKey.find(word) != std::string::npos || words.find(word) != std::string::npos;
	});
}

bool IsTaken(const RequestContext& inContext, PlayerId inPlayer, std::string_view inName)
{
	const PlayerId owner = FindByName(inContext, inName);
	return owner != 0 && owner != inPlayer;
}

} // namespace

PlayerId FindByName(const RequestContext& inContext, std::string_view inName)
{
	Rows rows =
	    inContext.Data.Query("SELECT id FROM players WHERE name_key=?", engine::ToUpper(DataParsing::Trim(inName)));
	return rows.Next() ? rows.Number(0) : 0;
}

std::string ShownName(const Account& inAccount)
{
	return inAccount.Name().empty() ? inAccount.IdText() : inAccount.Name();
}

std::string ChangeName(const RequestContext& inContext, Account& inAccount, std::string_view inName)
{
	const std::string name(DataParsing::Trim(inName));
	CheckLetters(name);
	const std::string key = engine::ToUpper(name);
	const auto isIn = [&](const std::vector<std::string>& inNames) {
		return std::any_of(inNames.begin(), inNames.end(),
		                   [&](const std::string& inOther) { return engine::ToUpper(inOther) == key; });
	};
	if (IsBarred(inContext.GameContent, key))
	{
		throw ApiError(ErrorCode::ProfaneDisplayName, "the name contains a barred word");
	}
	// Players without a name are shown by their IDs.
	const bool isId = PlayerIdFromText(name) != 0;
	const bool isTaken = IsTaken(inContext, inAccount.Id(), name) ||
	                     std::any_of(std::begin(HOMOGLYPHS), std::end(HOMOGLYPHS), [&](std::u32string_view inAlphabet) {
		                     return IsTaken(inContext, inAccount.Id(), ReplaceHomoglyphs(name, inAlphabet));
	                     });
	if (isId || isTaken || isIn(inContext.GameContent.BarredNames))
	{
		throw ApiError(ErrorCode::NameNotAvailable, "the name is taken");
	}
	inContext.Data.ExecuteUpdate("UPDATE players SET name=?, name_key=? WHERE id=?", name, key, inAccount.Id());
	return name;
}

} // namespace service
