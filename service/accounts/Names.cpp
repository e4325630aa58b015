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

// Commas part the fields of a party's members, and brackets begin the marks of coloured texts.
bool IsAllowed(char32_t inSign)
{
	const bool isControl = inSign < 0x20 || (inSign >= 0x7F && inSign < 0xA0);
	// Marks that turn, join or hide what stands beside them: two names could look the same.
	const bool isHidden = inSign == 0xAD || (inSign >= 0x200B && inSign <= 0x200F) ||
	                      (inSign >= 0x2028 && inSign <= 0x202E) || (inSign >= 0x2060 && inSign <= 0x206F) ||
	                      inSign == 0xFEFF || inSign == 0xFFFD;
	return !isControl && !isHidden && inSign != ',' && inSign != '<' && inSign != '>';
}

void CheckLetters(std::string_view inName)
{
	int length = 0;
	while (!inName.empty())
	{
		++length;
		if (!IsAllowed(engine::TakeUtf8(inName)))
		{
			throw CallError(ErrorCode::BadRequest, "a name holds no commas, angle brackets or control signs");
		}
	}
	if (length < SHORTEST_NAME || length > LONGEST_NAME)
	{
		throw CallError(ErrorCode::BadRequest, "a name has 3 to 25 letters");
	}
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
	const auto& words = inWorld.Goods.BarredWords;
	if (std::any_of(words.begin(), words.end(),
	                [&](const std::string& inWord) { return key.find(engine::ToUpper(inWord)) != std::string::npos; }))
	{
		throw CallError(ErrorCode::ProfaneDisplayName, "a name insults nobody");
	}
	const PlayerId owner = FindByName(inWorld, name);
	// Those who have no name yet go by their ids.
	const bool isId = PlayerIdFromText(name) != 0;
	if (isId || isIn(inWorld.Goods.BarredNames) || (owner != 0 && owner != inAccount.Id()))
	{
		throw CallError(ErrorCode::NameNotAvailable, "the name is taken");
	}
	inWorld.Data.Do("UPDATE players SET name=?, name_key=? WHERE id=?", name, key, inAccount.Id());
	return name;
}

} // namespace service
