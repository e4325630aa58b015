#include "game/core/data/JsonRecord.h"
#include "unused/backend/protocol/UnreadRecords.h"

#include <gtest/gtest.h>

#include <string>

namespace
{

template <class T>
std::string ReadAndWrite(const std::string& inText)
{
	return JsonRecord::ToText(JsonRecord::Parse<T>(inText));
}

} // namespace

TEST(JsonRecordTest, UnreadBackendRecordsSurviveARoundTrip)
{
	struct Case
	{
		std::string (*Copy)(const std::string&);
		std::string Text;
	};
	const Case cases[] = {
	    {ReadAndWrite<PreferredCharsWeaponsAndPassiveAbilities>,
	     R"({"Chars":[{"Name":"Rigby","PreferredWeapon":1,"DamageMultiplier":1.5,"PreferredAbility":"Armour","PreferredAbilityValue":40.0}]})"},
	    {ReadAndWrite<NMMMatchmakeRequestResponseData>,
	     R"({"LobbyId":"l","Ticket":"A-1","GameMode":"GMV","Status":"Waiting","ServerHost":"h","ServerPort":"7001"})"},
	    {ReadAndWrite<SkinData>, R"({"Id":4,"Name":"Gold","ImagePath":"Gui-Skins-Gold"})"},
	    {ReadAndWrite<ResultPurchaseDailyCard>, R"({"Spend":12})"},
	};
	for (const Case& record : cases)
	{
		EXPECT_EQ(record.Copy(record.Text), record.Text);
	}
}
