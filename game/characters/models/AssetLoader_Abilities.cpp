/*
 * Loads a character's ability as an asset named after its ability type and puts the resulting
 * object below the loader. For a player, enabling starts a task that waits one frame, reads the
 * type from the player data and requests the asset; the load handler then places, sets up and
 * activates it, and disabling clears it away. For a bot, the task starts on the server when the
 * component starts, and the handler ends with an event that hands out the finished ability. Both
 * handlers use the data reference that was looked up before the request.
 */
#include "game/characters/models/AssetLoader_Abilities.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/assets/loading/AssetManager.h"
#include "game/characters/records/PlayerData.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/player/hands/WeaponSelector.h"
#include "game/weapons/bots/AIAbilityBase.h"

#include <vector>

using engine::SceneObject;

namespace Fetchwell::AssetLoading::AssetLoaders
{
namespace
{

const engine::Registration<AssetLoader_Abilities> ABILITY_LOADER_REGISTRATION("AssetLoader_Abilities");
const engine::Registration<AssetLoader_AIAbilities> AI_ABILITY_LOADER_REGISTRATION("AssetLoader_AIAbilities");

template <class Loader>
void RequestAbility(Loader& inLoader, const std::string& inName,
                    void (Loader::*inHandler)(std::shared_ptr<engine::Template>))
{
	AssetManager::GetAssetFromResource<engine::Template>(AssetManager::AssetType::Abilities, inName, LODDefs::LOD::Low,
	                                                     AssetManager::Priority::Abilities, {&inLoader, inHandler});
}

// Below the loader. The templates come switched off, so that the ability can be set up; none when it cannot be made.
template <class Ability>
Ability* PlaceAbility(const std::shared_ptr<engine::Template>& inTemplate, SceneObject& inParent)
{
	// A null template, a failed instantiation and a missing component end in the same branch
	// below, so callers need one null check.
	SceneObject* object = inTemplate != nullptr ? inTemplate->Instantiate(&inParent) : nullptr;
	auto* ability = object != nullptr ? object->GetComponent<Ability>() : nullptr;
	if (ability == nullptr)
	{
		engine::Log::Error("Failed to Load Ability");
		return nullptr;
	}
	Extensions::LinkAndResetPositionAndRotation(*object, &inParent);
	return ability;
}

} // namespace

// --- Players ---

void AssetLoader_Abilities::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_WeaponSelector", &AssetLoader_Abilities::m_WeaponSelector);
}

void AssetLoader_Abilities::HandleCreated()
{
	// The player data is taken from the object that holds the manager, so without a manager both
	// references stay empty and no ability is requested.
	m_AbilityManager = GetComponentInParents<AbilityManager>();
	m_PlayerData = m_AbilityManager ? m_AbilityManager->GetComponent<PlayerData>() : nullptr;
}

void AssetLoader_Abilities::HandleDisabled()
{
	if (m_AbilityManager)
	{
		m_AbilityManager->PurgeAllAbilities();
	}
	// A copy of the child list, because destroying the objects may change the holder's own list
	// during the loop.
	const std::vector<SceneObject*> abilities(Holder().Children().begin(), Holder().Children().end());
	for (SceneObject* ability : abilities)
	{
		ability->Destroy();
	}
}

engine::Task AssetLoader_Abilities::CreateAssetManagerRequests()
{
	co_await engine::NextFrame(); // the character knows its build by then
	if (!m_PlayerData || !m_AbilityManager || m_PlayerData->Ability() == AbilityType::Unknown)
	{
		co_return;
	}
	// The name of the enum value is the asset name, so renaming a value also changes which asset
	// is requested.
	RequestAbility(*this, std::string(engine::EnumName(m_PlayerData->Ability())), &AssetLoader_Abilities::HandleLoaded);
	m_AbilityManager->SetAbilityTypes({m_PlayerData->Ability()});
}

void AssetLoader_Abilities::HandleLoaded(std::shared_ptr<engine::Template> inTemplate)
{
	// Loading can finish after the component was switched off. HandleDisabled has then already
	// cleared the children, and an ability placed now would be left behind.
	AbilityBase* ability = IsEnabled() ? PlaceAbility<AbilityBase>(inTemplate, Holder()) : nullptr;
	if (ability != nullptr)
	{
		ability->SetupAbility(m_PlayerData->Ability());
		ability->Holder().SetActive(true);
	}
}

// --- Bots ---

void AssetLoader_AIAbilities::HandleStarted()
{
	if (NetworkingUtilities::IsServer())
	{
		m_HumanData = GetComponentInParents<HumanData>();
		StartTask(CreateAssetManagerRequests());
	}
}

engine::Task AssetLoader_AIAbilities::CreateAssetManagerRequests()
{
	co_await engine::NextFrame();
	if (m_HumanData && m_HumanData->Ability() != AbilityType::Unknown)
	{
		// Bot abilities are separate assets: where a player loads "X", a bot with the same ability
		// type loads "AI_X".
		RequestAbility(*this, "AI_" + std::string(engine::EnumName(m_HumanData->Ability())),
		               &AssetLoader_AIAbilities::HandleLoaded);
	}
}

void AssetLoader_AIAbilities::HandleLoaded(std::shared_ptr<engine::Template> inTemplate)
{
	AIAbilityBase* ability = IsEnabled() ? PlaceAbility<AIAbilityBase>(inTemplate, Holder()) : nullptr;
	if (ability != nullptr)
	{
		ability->SetupAbility(m_HumanData->Ability());
		ability->Holder().SetActive(true);
		// Raised last, so listeners receive an ability that is already set up and active.
		OnAbilityLoaded(*ability);
	}
}

} // namespace Fetchwell::AssetLoading::AssetLoaders
