/*
 * Replays the use of an ability on the body of the character that made it. The listener finds the
 * manager on the source's body, and the manager turns the event's entities into brains and hands.
 * It then wakes the effect that it already holds, or requests the template first. Both ways end in
 * Wake, which creates the effect object if there is none and runs the action that came with the
 * request. The heavy form for late joiners takes the same path with another action.
 */
#include "game/abilities/runtime/AbilitySynchronizationManager.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/abilities/effects/AbilityBulldozer3PV.h"
#include "game/assets/loading/AssetManager.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/PlayerEvents.h"

#include <algorithm>

using engine::SceneObject;
using Fetchwell::AssetLoading::AssetManager;

namespace
{

const engine::Registration<AbilitySynchronizationManager> ABILITY_SYNC_REGISTRATION("AbilitySynchronizationManager");

// Forwards the event of a use to the body of its user.
class NetAbilitySynchronizationEventListener final : public GlobalEventListener
{
public:
	void OnEvent(Player_AbilityUsedEvent& inEvent) override
	{
		const SceneObject* body = NetworkingEventSupport::GetSceneObjectFromNetEntity(inEvent.Source().Get());
		// An event whose source has no body here, or a body without a manager, is dropped.
		if (auto* manager = body != nullptr ? body->GetComponent<AbilitySynchronizationManager>() : nullptr)
		{
			manager->OnEvent(inEvent);
		}
	}
};

const engine::Registration<NetAbilitySynchronizationEventListener>
    ABILITY_SYNC_LISTENER_REGISTRATION("NetAbilitySynchronizationEventListener");

} // namespace

AbilitySynchronizationManager::AbilityHolder* AbilitySynchronizationManager::Find(AbilityType inType)
{
	const auto found = std::find_if(m_LoadedAbilities.begin(), m_LoadedAbilities.end(),
	                                [&](const AbilityHolder& inEach) { return inEach.m_AbilityType == inType; });
	return found != m_LoadedAbilities.end() ? &*found : nullptr;
}

void AbilitySynchronizationManager::OnEvent(Player_AbilityUsedEvent& inEvent)
{
	AbilityUse use;
	use.Source = NetworkingEventSupport::GetBrainFromNetEntity(inEvent.Source().Get());
	use.Target = NetworkingEventSupport::GetBrainFromNetEntity(inEvent.Target().Get());
	use.Duration = inEvent.Duration();
	use.ForceMultiplier = inEvent.ForceMultiplier();
	// Without a body there are no hands to look for. The target is not tested, so an effect must
	// cope with an empty one.
	if (!use.Source || !use.Source->Memory().RootTransform)
	{
		return;
	}
	const SceneObject& body = *use.Source->Memory().RootTransform;
	use.AbilityHand = TransformUtilities::FindDeepChild(body, "a_weapon_left_front");
	use.WeaponHand = TransformUtilities::FindDeepChild(body, "a_weapon_right_front");
	if (inEvent.UseRightHand())
	{
		std::swap(use.AbilityHand, use.WeaponHand);
	}

	// The action may run after the event is gone, so it holds a copy of the use. The source is
	// tested again because it may disappear during loading.
	LoadAndRun(static_cast<AbilityType>(inEvent.AbilityID()), [use](AbilityBase3PV& outAbility) {
		if (use.Source)
		{
			outAbility.UseAbility(use);
		}
	});
}

void AbilitySynchronizationManager::LoadHeavyForm(WeaponDefs::WeaponID inHeldWeapon)
{
	if (WeaponDefs::IsHeavyUnitsWeapon(inHeldWeapon))
	{
		const bool isPolice = inHeldWeapon == WeaponDefs::WeaponID::Bulldozer;
		// Each heavy weapon other than the Bulldozer gets the Gravebreaker's body, so a third one
		// would need its own case here.
		LoadAndRun(isPolice ? AbilityType::Bulldozer : AbilityType::Gravebreaker,
		           [body = engine::Ref(Holder())](AbilityBase3PV& outAbility) {
			           // The cast is unchecked: the effects of both types must be an
			           // AbilityBulldozer3PV.
			           static_cast<AbilityBulldozer3PV&>(outAbility).LoadBody(*body);
		           });
	}
}

void AbilitySynchronizationManager::LoadAndRun(AbilityType inType, const AbilityAction& inAction)
{
	if (AbilityHolder* holder = Find(inType))
	{
		Wake(*holder, inAction);
		return;
	}
	// Loading may outlast this component, so the callback tests a reference instead of using a
	// bare `this`.
	const engine::Ref<AbilitySynchronizationManager> self = this;
	AssetManager::GetAssetFromResource<engine::Template>(
	    AssetManager::AssetType::Abilities, "3PV_" + std::string(engine::EnumName(inType)), LODDefs::LOD::Low,
	    AssetManager::Priority::Weapons, [self, inType, inAction](const std::shared_ptr<engine::Template>& inTemplate) {
		    if (self)
		    {
			    self->HandleLoaded(inTemplate, inType, inAction);
		    }
	    });
}

void AbilitySynchronizationManager::HandleLoaded(const std::shared_ptr<engine::Template>& inTemplate,
                                                 AbilityType inType, const AbilityAction& inAction)
{
	// Two uses may have requested it, so it may be there already.
	AbilityHolder* holder = Find(inType);
	// The first result adds the holder; a second one finds it and only runs its own action. That
	// keeps one holder per type.
	if (holder == nullptr && inTemplate != nullptr)
	{
		holder = &m_LoadedAbilities.emplace_back(AbilityHolder{inType, *inTemplate, nullptr});
	}
	if (holder == nullptr)
	{
		engine::Log::Error("Failed to Load Ability");
		return;
	}
	Wake(*holder, inAction);
}

void AbilitySynchronizationManager::Wake(AbilityHolder& outHolder, const AbilityAction& inAction)
{
	if (!outHolder.m_AbilityBase3Pv)
	{
		SceneObject& object = *outHolder.m_Ability.Instantiate(&Holder());
		Extensions::LinkAndResetTransform(object, &Holder());
		outHolder.m_AbilityBase3Pv = object.GetComponent<AbilityBase3PV>();
	}
	// From here on only this copy is used: a handler that adds another ability could move the
	// elements of the vector, and outHolder with them.
	if (const engine::Ref<AbilityBase3PV> ability = outHolder.m_AbilityBase3Pv)
	{
		OnAbilityLoaded(*ability);
		ability->Holder().SetActive(true);
		inAction(*ability);
	}
}
