#include "service/functions/Loadouts.h"

#include "game/backend/rules/Equipment.h"
#include "service/calls/Errors.h"
#include "service/content/Content.h"
#include "service/functions/Function.h"
#include "service/functions/Progress.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <set>
#include <span>

namespace service
{

namespace
{

constexpr const char* BUILDS_KEY = "_Loadouts";

// Members of a build that contain a card's ID, with the category of the card.
constexpr std::pair<const char*, Category> BUILD_ITEMS[] = {
    {"Secondary", Category::Secondary}, {"Primary", Category::Primary}, {"Throw", Category::Throw},
    {"Ability", Category::Ability},     {"Armor", Category::Armor},     {"Mask", Category::Mask},
};

Document MakeBuild(const Content& inGoods, const Token& inCharacter)
{
	return {{"Character", inCharacter.Id},
	        {"Secondary", inCharacter.Secondary.front()},
	        {"Primary", inCharacter.Primary.front()},
	        {"Throw", inGoods.StartThrow},
	        {"Ability", inCharacter.Ability},
	        {"Armor", inGoods.StartArmor},
	        {"Mask", inCharacter.Mask},
	        {"ArmorSkin", 0},
	        {"PrimarySkin", 0},
	        {"SecondarySkin", 0},
	        {"PoseId", inGoods.Poses.front()}};
}

// The first digit of an armour skin is the side that can wear it.
bool HasArmorSkin(const Content& inGoods, const Token& inCharacter, int inSkin)
{
	int side = inSkin;
	while (side >= 10)
	{
		side /= 10;
	}
	const auto owned = inGoods.Skins.find("Armor");
	return inSkin == 0 || (side == (inCharacter.Group == Group::Heister ? 1 : 2) && owned != inGoods.Skins.end() &&
	                       std::find(owned->second.begin(), owned->second.end(), inSkin) != owned->second.end());
}

bool HasWeaponSkin(const Content& inGoods, const std::string& inWeapon, int inSkin)
{
	const auto owned = inGoods.Skins.find(inWeapon);
	return inSkin == 0 || (owned != inGoods.Skins.end() &&
	                       std::find(owned->second.begin(), owned->second.end(), inSkin) != owned->second.end());
}

// --- Repairs after the host has changed the content ---

bool IsUsable(const Content& inGoods, const Token& inCharacter, const Token* inItem, Category inCategory)
{
	return inItem != nullptr && inItem->Category == inCategory && !inGoods.IsLocked(inItem->Id) &&
	       Equipment::MayCarry(inCharacter, *inItem, inItem->Id);
}

// Returns the suitable item that the player got last, as the client's menus do. If there is none, gives the player a
// suitable one. Returns nullptr if the character can't carry anything of the category.
const Token* Replacement(const Content& inGoods, Account& outAccount, const Token& inCharacter, Category inCategory)
{
	const std::vector<Account::Card>& cards = outAccount.Cards();
	for (auto card = cards.rbegin(); card != cards.rend(); ++card)
	{
		const Token* item = inGoods.FindToken(card->Item);
		if (IsUsable(inGoods, inCharacter, item, inCategory))
		{
			return item;
		}
	}
	for (const Token& item : inGoods.Tokens())
	{
		if (IsUsable(inGoods, inCharacter, &item, inCategory))
		{
			outAccount.AddCards(item.Id, 1);
			return &item;
		}
	}
	return nullptr;
}

void RepairBuild(const Content& inGoods, Account& outAccount, const Token& inCharacter, Document& outBuild)
{
	for (const auto& [slot, category] : BUILD_ITEMS)
	{
		const std::string id = outBuild.at(slot);
		const Token* item = inGoods.FindToken(id);
		if (IsUsable(inGoods, inCharacter, item, category) && outAccount.Owns(id))
		{
			continue;
		}
		if (const Token* other = Replacement(inGoods, outAccount, inCharacter, category))
		{
			outBuild[slot] = other->Id;
		}
	}
	const auto takeOffSkin = [&](const char* inSkin, bool inIsOwned) {
		outBuild[inSkin] = inIsOwned ? outBuild.at(inSkin) : Document(0);
	};
	takeOffSkin("ArmorSkin", HasArmorSkin(inGoods, inCharacter, outBuild.at("ArmorSkin")));
	takeOffSkin("PrimarySkin", HasWeaponSkin(inGoods, outBuild.at("Primary"), outBuild.at("PrimarySkin")));
	takeOffSkin("SecondarySkin", HasWeaponSkin(inGoods, outBuild.at("Secondary"), outBuild.at("SecondarySkin")));
	const bool hasPose =
	    std::find(inGoods.Poses.begin(), inGoods.Poses.end(), outBuild.at("PoseId").get<int>()) != inGoods.Poses.end();
	outBuild["PoseId"] = hasPose ? outBuild.at("PoseId") : Document(inGoods.Poses.front());
}

// Validates a build from a client. Copies only the known members.
Document CheckedBuild(FunctionCall& inCall, const Document& inBuild)
{
	const Content& goods = inCall.Context.GameContent;
	const Parameters given(inBuild);
	const Token* character = goods.FindToken(given.Text("Character"));
	Enforce(character != nullptr && character->Category == Category::Character && inCall.Player.Owns(character->Id));
	Document build = MakeBuild(goods, *character);
	for (const auto& [slot, category] : BUILD_ITEMS)
	{
		const Token* item = goods.FindToken(given.Text(slot));
		Enforce(item != nullptr && item->Category == category && inCall.Player.Owns(item->Id) &&
		        Equipment::MayCarry(*character, *item, item->Id));
		build[slot] = item->Id;
	}
	for (const char* number : {"ArmorSkin", "PrimarySkin", "SecondarySkin", "PoseId"})
	{
		build[number] = given.Number(number);
	}
	Enforce(HasArmorSkin(goods, *character, build["ArmorSkin"]) &&
	        HasWeaponSkin(goods, build["Primary"], build["PrimarySkin"]) &&
	        HasWeaponSkin(goods, build["Secondary"], build["SecondarySkin"]) &&
	        std::find(goods.Poses.begin(), goods.Poses.end(), build["PoseId"].get<int>()) != goods.Poses.end());
	return build;
}

Document GetPlayerLoadoutsClient(FunctionCall& inCall)
{
	return Builds(inCall.Player);
}

Document SaveLoadouts(FunctionCall& inCall)
{
	const Document& text = inCall.Params.Whole();
	const Document given = text.is_string() ? ParseUntrusted(text.get_ref<const std::string&>()) : Document();
	if (!given.is_array())
	{
		throw ScriptError("the parameter must be a list of builds, as JSON text");
	}
	Document builds = Builds(inCall.Player);
	std::set<std::string> seen;
	for (const Document& build : given)
	{
		const Document checked = CheckedBuild(inCall, build);
		Enforce(seen.insert(checked.at("Character")).second);
		const auto old = std::find_if(builds.begin(), builds.end(), [&](const Document& inBuild) {
			return inBuild.at("Character") == checked.at("Character");
		});
		Enforce(old != builds.end());
		*old = checked;
	}
	inCall.Player.SetValue(BUILDS_KEY, builds);
	return {};
}

Document LoadoutItem(FunctionCall& inCall, const std::string& inItem)
{
	const Token* token = inCall.Context.GameContent.FindToken(inItem);
	const Account::Card* card = inCall.Player.FindCard(inItem);
	return {{"Name", inItem},
	        {"Lvl", card != nullptr ? card->Level : 1},
	        {"CatalogItem", token != nullptr ? token->ItemID : ""}};
}

Document LoadoutOf(FunctionCall& inCall, const Document& inBuilds, const Token& inCharacter)
{
	Document loadout = {{"Character", LoadoutItem(inCall, inCharacter.Id)}};
	const auto build = std::find_if(inBuilds.begin(), inBuilds.end(),
	                                [&](const Document& inBuild) { return inBuild.at("Character") == inCharacter.Id; });
	if (build == inBuilds.end())
	{
		return loadout; // the player does not own the character
	}
	for (const auto& [slot, category] : BUILD_ITEMS)
	{
		loadout[slot] = LoadoutItem(inCall, build->at(slot));
	}
	loadout["PrimarySkin"] = build->at("PrimarySkin");
	loadout["SecondarySkin"] = build->at("SecondarySkin");
	loadout["ArmorSkin"] = build->at("ArmorSkin");
	loadout["PoseID"] = build->at("PoseId");
	return loadout;
}

Document GetPlayerLoadoutsServer(FunctionCall& inCall)
{
	ReconcileWithContent(inCall.Context, inCall.Player); // the content may have changed since the login
	const Document builds = Builds(inCall.Player);
	Document loadouts = Document::array();
	for (const Group side : {Group::Heister, Group::Cop})
	{
		for (const Token& token : inCall.Context.GameContent.Tokens())
		{
			if (token.Category == Category::Character && token.Group == side)
			{
				loadouts.push_back(LoadoutOf(inCall, builds, token));
			}
		}
	}
	Account& player = inCall.Player;
	return {{"Loadouts", loadouts},
	        {"RankID", player.Number("RankID")},
	        {"ACVP", player.Statistic("TotalCasualVictories")},
	        {"AccumulatedVictories", player.Statistic("VictoriesGlobalCounter")},
	        {"Name", player.Name()},
	        {"Icon", player.Icon()}};
}

constexpr Function LOADOUT_FUNCTIONS[] = {
    {"GetPlayerLoadoutsClient", FunctionCaller::Player, GetPlayerLoadoutsClient},
    {"SaveLoadouts", FunctionCaller::Player, SaveLoadouts},
    {"GetPlayerLoadoutsServer", FunctionCaller::Server, GetPlayerLoadoutsServer, "PlayerId"},
};

} // namespace

Document Builds(Account& inAccount)
{
	Document builds = inAccount.Value(BUILDS_KEY);
	return builds.is_array() ? builds : Document::array();
}

void AddBuild(const RequestContext& inContext, Account& inAccount, const Token& inCharacter)
{
	Document builds = Builds(inAccount);
	const bool hasOne = std::any_of(builds.begin(), builds.end(),
	                                [&](const Document& inBuild) { return inBuild.at("Character") == inCharacter.Id; });
	if (!hasOne)
	{
		builds.push_back(MakeBuild(inContext.GameContent, inCharacter));
		inAccount.SetValue(BUILDS_KEY, builds);
	}
}

void RepairBuilds(const RequestContext& inContext, Account& inAccount)
{
	const Document builds = Builds(inAccount);
	Document kept = Document::array();
	for (Document build : builds)
	{
		const Token* character = inContext.GameContent.FindToken(build.at("Character").get<std::string>());
		if (character != nullptr && character->Category == Category::Character && inAccount.Owns(character->Id))
		{
			RepairBuild(inContext.GameContent, inAccount, *character, build);
			kept.push_back(std::move(build));
		}
	}
	if (kept != builds)
	{
		inAccount.SetValue(BUILDS_KEY, kept);
	}
}

std::span<const Function> LoadoutFunctions()
{
	return LOADOUT_FUNCTIONS;
}

} // namespace service
