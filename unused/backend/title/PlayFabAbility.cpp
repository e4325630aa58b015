/*
 * Loads abilities from the backend's catalogue into a repository shared by the whole program.
 * GetAbilitiesTask requests the items, MakeAbility converts each one and AddAbility stores it. The
 * repository owns the abilities and nothing here removes them, so pointers returned by the lookups
 * stay valid when the list grows.
 */
#include "unused/backend/title/PlayFabAbility.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "game/backend/services/ActionResults.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/DataNode.h"
#include "game/defs/items/CustomData.h"

#include <algorithm>

namespace
{

const engine::Registration<PlayFabAbilitySync> PLAY_FAB_ABILITY_SYNC_REGISTRATION("PlayFabAbilitySync");

// Passes each stat's current value as the fallback, so a stat that the custom data lacks keeps its
// default.
std::unique_ptr<PlayFabAbility> MakeAbility(const CatalogItem& inItem)
{
	auto ability = std::make_unique<PlayFabAbility>(inItem.ItemId);
	ReadCustomData(inItem.CustomData, [&](const DataParsing::DataNode& inNode) {
		ability->Damage = inNode.FindFloatValue("Damage", ability->Damage);
		ability->Duration = inNode.FindFloatValue("Duration", ability->Duration);
		ability->Amount = inNode.FindFloatValue("Amount", ability->Amount);
		ability->Cooldown = inNode.FindFloatValue("Cooldown", ability->Cooldown);
		ability->Range = inNode.FindFloatValue("Range", ability->Range);
		ability->PowerCost = inNode.FindFloatValue("PowerCost", ability->PowerCost);
		ability->LevelUpgradeMultiplier =
		    inNode.FindFloatValue("LevelUpgradeMultiplier", ability->LevelUpgradeMultiplier);
	});
	return ability;
}

} // namespace

PlayFabAbilityRepository& PlayFabAbilityRepository::Instance()
{
	static PlayFabAbilityRepository instance;
	return instance;
}

// Compares the whole name, including case. The repository keeps ownership of the result, so
// callers must not delete it.
PlayFabAbility* PlayFabAbilityRepository::GetAbilityByName(const std::string& inName) const
{
	const auto found = std::find_if(m_Abilities.begin(), m_Abilities.end(),
	                                [&](const auto& inAbility) { return inAbility->Name() == inName; });
	return found != m_Abilities.end() ? found->get() : nullptr;
}

// Works only where the enumerator is spelled like the catalogue ID, so renaming one breaks its
// lookup.
PlayFabAbility* PlayFabAbilityRepository::GetAbilityByEnum(AbilityType inType) const
{
	return GetAbilityByName(std::string(engine::EnumName(inType)));
}

// The first ability of a name wins, so loading again does not update stats already stored.
// inAbility must not be null.
void PlayFabAbilityRepository::AddAbility(std::unique_ptr<PlayFabAbility> inAbility)
{
	if (GetAbilityByName(inAbility->Name()) == nullptr)
	{
		m_Abilities.push_back(std::move(inAbility));
	}
}

engine::Task PlayFabAbilitySync::GetAbilitiesTask()
{
	// The flags are cleared after this wait, so until then they still show an earlier load.
	co_await engine::NextFrame();
	PlayFabAbilityRepository& repository = PlayFabAbilityRepository::Instance();
	repository.m_LoadingFailedFlag = false;
	repository.m_Loaded = false;

	const auto result = std::make_shared<PlayFabActionResult<CatalogResult>>();
	const PendingAction<CatalogResult> action(result);
	BackendService::Current().GetCatalogItems({"Abilities"}, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	repository.m_LoadingFailedFlag = !result->m_IsSuccessful;
	if (result->m_IsSuccessful)
	{
		for (const CatalogItem& item : result->m_ActionResult->Catalog)
		{
			repository.AddAbility(MakeAbility(item));
		}
		// Set after the loop, so true means that the whole catalogue was processed, even if it was
		// empty.
		repository.m_Loaded = true;
	}
}
