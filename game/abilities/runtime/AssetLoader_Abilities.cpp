#include "game/abilities/runtime/AssetLoader_Abilities.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/assets/loading/AssetManager.h"
#include "game/characters/records/PlayerData.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/weapons/bots/AIAbilityBase.h"

#include <vector>

using engine::SceneObject;

namespace Fetchwell::AssetLoading::AssetLoaders
{
namespace
{

const engine::Registration<AssetLoader_Abilities> ABILITY_LOADER_REGISTRATION("AssetLoader_Abilities");
const engine::Registration<AssetLoader_AIAbilities> AI_ABILITY_LOADER_REGISTRATION("AssetLoader_AIAbilities");

} // namespace

// --- Common ---

void AbilityLoaderBase::LoadAbilitiesFromCharacter()
{
	ForceLoadAbility(m_HumanData->Ability());
	m_Abilities = {m_HumanData->Ability()};
}

void AbilityLoaderBase::ForceLoadAbilities()
{
	for (const AbilityType ability : m_Abilities)
	{
		ForceLoadAbility(ability);
	}
}

void AbilityLoaderBase::ForceLoadAbility(AbilityType inType)
{
	// The loader may be destroyed before the template has been loaded.
	const engine::Ref<AbilityLoaderBase> self = this;
	AssetManager::GetAssetFromResource<engine::Template>(
	    AssetManager::AssetType::Abilities, m_Prefix + std::string(engine::EnumName(inType)), LODDefs::LOD::Low,
	    AssetManager::Priority::Abilities,
	    [self, inType, life = m_RequestGeneration](const std::shared_ptr<engine::Template>& inTemplate) {
		    if (self && life == self->m_RequestGeneration)
		    {
			    self->OnLoadingFinished(inTemplate, inType);
		    }
	    });
}

void AbilityLoaderBase::OnLoadingFinished(const std::shared_ptr<engine::Template>& inTemplate, AbilityType inType)
{
	if (!IsEnabled())
	{
		return;
	}
	// The templates are inactive, so that the ability can be set up first.
	SceneObject* object = inTemplate != nullptr ? inTemplate->Instantiate(&Holder()) : nullptr;
	if (object != nullptr)
	{
		Extensions::LinkAndResetPositionAndRotation(*object, &Holder());
	}
	if (object == nullptr || !Begin(*object, inType))
	{
		engine::Log::Error("Failed to Load Ability");
	}
}

// --- Players ---

void AssetLoader_Abilities::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_WeaponSelector", &AssetLoader_Abilities::m_WeaponSelector);
}

void AssetLoader_Abilities::HandleCreated()
{
	m_AbilityManager = GetComponentInParents<AbilityManager>();
	m_HumanData = m_AbilityManager ? m_AbilityManager->GetComponent<PlayerData>() : nullptr;
}

void AssetLoader_Abilities::HandleDisabled()
{
	++m_RequestGeneration;
	if (m_AbilityManager)
	{
		m_AbilityManager->PurgeAllAbilities();
	}
	const std::vector<SceneObject*> abilities(Holder().Children().begin(), Holder().Children().end());
	for (SceneObject* ability : abilities)
	{
		ability->Destroy();
	}
}

engine::Task AssetLoader_Abilities::CreateAssetManagerRequests()
{
	co_await engine::NextFrame(); // the character knows its build by then
	if (m_HumanData && m_AbilityManager && m_HumanData->Ability() != AbilityType::Unknown)
	{
		LoadAbilitiesFromCharacter();
		m_AbilityManager->SetAbilityTypes(m_Abilities);
	}
}

bool AssetLoader_Abilities::Begin(SceneObject& outAbility, AbilityType inType)
{
	auto* ability = outAbility.GetComponent<AbilityBase>();
	if (ability != nullptr)
	{
		ability->SetupAbility(inType);
		outAbility.SetActive(true);
	}
	return ability != nullptr;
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
		LoadAbilitiesFromCharacter();
	}
}

bool AssetLoader_AIAbilities::Begin(SceneObject& outAbility, AbilityType inType)
{
	auto* ability = outAbility.GetComponent<AIAbilityBase>();
	if (ability != nullptr)
	{
		ability->SetupAbility(inType);
		outAbility.SetActive(true);
		OnAbilityLoaded(*ability);
	}
	return ability != nullptr;
}

} // namespace Fetchwell::AssetLoading::AssetLoaders
