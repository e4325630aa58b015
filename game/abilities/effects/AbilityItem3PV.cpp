#include "game/abilities/effects/AbilityItem3PV.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Fields.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/records/BasicBrain.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"

using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;
using Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader;

namespace
{

const engine::Registration<AbilityMediShot3PV> MEDI_SHOT_3PV_REGISTRATION("AbilityMediShot3PV");
const engine::Registration<AbilityTripMine3PV> TRIP_MINE_3PV_REGISTRATION("AbilityTripMine3PV");

void SetFlag(engine::Animator* outAnimator, const std::string& inFlag, bool inValue)
{
	if (outAnimator != nullptr && outAnimator->HasParameter(inFlag))
	{
		outAnimator->SetBool(inFlag, inValue);
	}
}

} // namespace

void AbilityItem3PV::UseAbility(const AbilityUse& inUse)
{
	m_Source = inUse.Source->Memory().RootTransform;
	AbilityWithHandAnimation3PV::UseAbility(inUse);
	if (!m_Source)
	{
		return;
	}
	const std::vector<WeaponDataHolder> items{{m_Item, 0, "", 0, 0, 0.0f}};
	// Bots have the first component, players the second.
	if (auto* holder = m_Source->GetComponentInChildren<Weapon3PVManipulatorWithLoader>())
	{
		holder->LoadWeapons(items, {this, &AbilityItem3PV::HandleItemLoaded}, *m_Source);
	}
	else if (auto* loader = m_Source->GetComponentInChildren<AssetLoader_3pvModel>();
	         loader != nullptr && loader->PlayerModel() != nullptr)
	{
		loader->LoadWeapons(items, *loader->PlayerModel(), {this, &AbilityItem3PV::HandleItemLoaded}, {});
	}
}

bool AbilityItem3PV::IsBot() const
{
	return m_Source && m_Source->GetComponentInChildren<Weapon3PVManipulatorWithLoader>() != nullptr;
}

// A player's request arrives later than a bot's decision.
float AbilityItem3PV::Lateness() const
{
	constexpr float LATENESS_OF_PLAYERS = 0.4f;
	return IsBot() ? 0.0f : LATENESS_OF_PLAYERS;
}

bool AbilityItem3PV::IsInterrupted() const
{
	const auto* status = m_Source ? m_Source->GetComponent<HumanStatus>() : nullptr;
	return status != nullptr && status->IsDeath();
}

void AbilityItem3PV::HandleItemLoaded(WeaponDefs::WeaponID, engine::SceneObject& inItem)
{
	StartTask(ShowItem(inItem));
}

engine::Task AbilityItem3PV::ShowItem(engine::Ref<engine::SceneObject> inItem)
{
	inItem->SetActive(false);
	const engine::Ref<engine::Animator> animator =
	    m_Source ? m_Source->GetComponentInChildren<engine::Animator>() : nullptr;
	// Players lower their gun first. That of bots is hidden.
	SetFlag(animator.Get(), "Holster", !IsBot());
	co_await engine::Seconds(m_ShowAfter - Lateness());
	if (inItem && !IsInterrupted())
	{
		SetFlag(animator.Get(), m_AnimatorFlag, true);
		inItem->SetActive(true);
	}
	co_await engine::Seconds(m_ShownFor);
	SetFlag(animator.Get(), m_AnimatorFlag, false);
	SetFlag(animator.Get(), "Holster", false);
	if (inItem)
	{
		inItem->Destroy();
	}
}
