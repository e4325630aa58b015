#include "game/backend/player/PlayerLoadouts.h"

#include "engine/core/EnumNames.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/rules/Equipment.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/JsonRecord.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponID.h"

#include <algorithm>
#include <utility>

namespace
{

// The slots that the player can fill.
struct CardSlot
{
	::Category Category;
	std::string LoadoutBuildData::*Item;
};
constexpr CardSlot CARD_SLOTS[] = {
    {Category::Armor, &LoadoutBuildData::Armor},
    {Category::Primary, &LoadoutBuildData::Primary},
    {Category::Secondary, &LoadoutBuildData::Secondary},
    {Category::Throw, &LoadoutBuildData::Throw},
};

bool Fits(const std::string& inCard, const InventoryItem& inItem, const CardSlot& inSlot,
          const std::string& inCharacter)
{
	const TokenDataPtr* character = PfGameData::TokensData.Find(inCharacter);
	return inItem.Token != nullptr && inItem.Token->Category == inSlot.Category &&
	       Equipment::MayCarry(character != nullptr ? **character : TokenData(), *inItem.Token, inCard);
}

int PowerOf(const InventoryItem& inItem)
{
	return LevelStats::GetPowerLevel(inItem.Level, inItem.Token != nullptr ? inItem.Token->Rarity : Rarity::Standard);
}

template <class Id>
int PowerOf(Id inItem, int inLevel)
{
	return LevelStats::GetPowerLevel(inLevel, PfGameData::GetRarity(std::string(engine::EnumName(inItem))));
}

// Returns the first pose instead if the host has removed this one. The backend refuses builds with removed poses.
int PoseOrFirst(int inPose)
{
	const std::vector<int>& poses = PfPlayerData::PlayerPoseIds;
	const bool isRemoved = !poses.empty() && std::find(poses.begin(), poses.end(), inPose) == poses.end();
	return isRemoved ? poses.front() : inPose;
}

// The builds as last loaded from the backend or saved to it, by character.
OrderedMap<LoadoutBuildData> s_SavedBuilds;

bool HasUnsavedChanges(const LoadoutBuildData& inBuild)
{
	const LoadoutBuildData* saved = s_SavedBuilds.Find(inBuild.Character);
	return saved != nullptr && JsonRecord::ToText(inBuild) != JsonRecord::ToText(*saved);
}

} // namespace

// --- To and from the backend ---

void PlayerLoadouts::GetPlayerLoadouts()
{
	const CloudScriptRequest request{"GetPlayerLoadoutsClient", Json::Object(), true};
	BackendService::Current().ExecuteCloudScript(
	    request,
	    [](const CloudScriptResult& inResult) {
		    if (!PfBridge::IsRefused(inResult))
		    {
			    ProcessGetPlayerLoadouts(inResult.FunctionResult);
		    }
	    },
	    PfBridge::PlayFabErrorCallback);
}

void PlayerLoadouts::ProcessGetPlayerLoadouts(const Json& inResult)
{
	std::vector<LoadoutBuildData> builds;
	JsonRecord::Read(inResult, builds);
	OrderedMap<LoadoutBuildData> merged;
	for (LoadoutBuildData& build : builds)
	{
		build.PoseId = PoseOrFirst(build.PoseId);
		// The response may be older than the player's last changes.
		const LoadoutBuildData* local = PfPlayerData::LoadoutBuilds.Find(build.Character);
		merged.Set(build.Character, local != nullptr && HasUnsavedChanges(*local) ? *local : build);
		s_SavedBuilds.Set(build.Character, build);
	}
	WritableAccount::Player.LoadoutBuilds = std::move(merged);
}

void PlayerLoadouts::SaveLoadouts()
{
	std::vector<LoadoutBuildData> builds;
	for (const auto& [character, build] : PfPlayerData::LoadoutBuilds)
	{
		builds.push_back(build);
	}
	const CloudScriptRequest request{"SaveLoadouts", JsonRecord::ToText(builds), true};
	BackendService::Current().ExecuteCloudScript(
	    request,
	    [builds](const CloudScriptResult& inResult) {
		    // Also if refused, so that the reload below replaces the refused changes.
		    for (const LoadoutBuildData& build : builds)
		    {
			    s_SavedBuilds.Set(build.Character, build);
		    }
		    if (PfBridge::HasRefused(inResult))
		    {
			    PfBridge::ShowRefusal();
			    GetPlayerLoadouts(); // restore the saved ones
		    }
	    },
	    PfBridge::PlayFabErrorCallback);
}

LoadoutBuildData* PlayerLoadouts::EditBuild(const std::string& inCharacter)
{
	return WritableAccount::Player.LoadoutBuilds.Find(inCharacter);
}

void PlayerLoadouts::SetBuild(const std::string& inCharacter, const LoadoutBuildData& inBuild)
{
	WritableAccount::Player.LoadoutBuilds.Set(inCharacter, inBuild);
}

// --- For the match ---

LoadoutItem PlayerLoadouts::GetNewLoadoutItem(const std::string& inItemId)
{
	const InventoryItem* owned = PfPlayerData::TokensInventory.Find(inItemId);
	const TokenDataPtr* token = PfGameData::TokensData.Find(inItemId);
	return {inItemId, owned != nullptr ? owned->Level : 1, token != nullptr ? (*token)->ItemID : std::string()};
}

void PlayerLoadouts::ConvertBuildDataIntoLoadoutData(const LoadoutBuildData& inBuild, LoadoutData& outData)
{
	outData = {};
	outData.Character = GetNewLoadoutItem(inBuild.Character);
	if (inBuild.Armor.empty())
	{
		return;
	}
	outData.Armor = GetNewLoadoutItem(inBuild.Armor);
	outData.Primary = GetNewLoadoutItem(inBuild.Primary);
	outData.Secondary = GetNewLoadoutItem(inBuild.Secondary);
	outData.Mask = GetNewLoadoutItem(inBuild.Mask);
	outData.Ability = GetNewLoadoutItem(inBuild.Ability);
	outData.Throw = GetNewLoadoutItem(inBuild.Throw);
	outData.PrimarySkin = inBuild.PrimarySkin;
	outData.SecondarySkin = inBuild.SecondarySkin;
	outData.ArmorSkin = inBuild.ArmorSkin;
	outData.PoseID = inBuild.PoseId;
}

// --- Power ---

int PlayerLoadouts::GetTotalPowerFromBuild(const LoadoutBuildData& inBuild)
{
	int power = 0;
	for (const std::string& id : inBuild.GetAllIds())
	{
		const InventoryItem* item = PfPlayerData::TokensInventory.Find(id);
		power += item != nullptr ? PowerOf(*item) : 0;
	}
	return power;
}

int PlayerLoadouts::GetTotalPowerFromBuild(const ClassBuild& inBuild)
{
	return PowerOf(inBuild.PlayerCharacter, inBuild.CharacterLevel()) +
	       PowerOf(inBuild.ThrowableID, inBuild.ThrowableLevel()) + PowerOf(inBuild.ArmorID, inBuild.ArmorLevel()) +
	       PowerOf(inBuild.PrimaryID, inBuild.PrimaryLevel()) + PowerOf(inBuild.SecondaryID, inBuild.SecondaryLevel()) +
	       PowerOf(inBuild.AbilityType, inBuild.AbilityLevel());
}

std::string PlayerLoadouts::GetBetterItem(const InventoryItem& inItem, const InventoryItem& inOther,
                                          bool inIsKeepingOther)
{
	const int power = PowerOf(inItem);
	const int otherPower = PowerOf(inOther);
	const bool isBetter = power > otherPower ||
	                      (power == otherPower && !inIsKeepingOther && inItem.Token->Rarity > inOther.Token->Rarity);
	return (isBetter ? inItem : inOther).Token->Token->ItemId;
}

LoadoutBuildData PlayerLoadouts::GetBestEquipForLoadout(const LoadoutBuildData& inBuild)
{
	LoadoutBuildData best = inBuild;
	best.ArmorSkin = best.PrimarySkin = best.SecondarySkin = 0;
	best.PoseId = PoseOrFirst(0);
	for (const CardSlot& slot : CARD_SLOTS)
	{
		for (const auto& [card, item] : PfPlayerData::TokensInventory)
		{
			if (!Fits(card, item, slot, inBuild.Character))
			{
				continue;
			}
			std::string& candidate = best.*slot.Item;
			const InventoryItem* present = PfPlayerData::TokensInventory.Find(candidate);
			candidate = present != nullptr ? GetBetterItem(item, *present, true) : card;
		}
	}
	return best;
}

void PlayerLoadouts::CheckLockedTokensInBuilds()
{
	for (auto& [character, build] : WritableAccount::Player.LoadoutBuilds)
	{
		for (const CardSlot& slot : CARD_SLOTS)
		{
			// Characters that the player does not own have no equipment.
			if (build.Armor.empty() || PfGameData::TokensData.Contains(build.*slot.Item))
			{
				continue;
			}
			for (const auto& [card, item] : PfPlayerData::TokensInventory)
			{
				if (Fits(card, item, slot, build.Character))
				{
					build.*slot.Item = card;
				}
			}
		}
	}
}
