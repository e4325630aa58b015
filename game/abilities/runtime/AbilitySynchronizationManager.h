#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"

#include <functional>
#include <memory>
#include <vector>

class AbilityBase3PV;
class Player_AbilityUsedEvent;
enum class AbilityType : int;
namespace WeaponDefs
{
enum class WeaponID : int;
}

// On the body of a player or bot, as other clients see it: shows the abilities that it uses. What each looks like is
// loaded with its first use.
class AbilitySynchronizationManager final : public engine::Component
{
public:
	// Before every use.
	engine::Event<AbilityBase3PV&> OnAbilityLoaded;

	void OnEvent(Player_AbilityUsedEvent& inEvent);
	// Uses are told once, to those who are there. Whoever joins later sees only what somebody holds: when that is a
	// heavy unit's gun, this loads the body that goes with it.
	void LoadHeavyForm(WeaponDefs::WeaponID inHeldWeapon);

private:
	struct AbilityHolder
	{
		AbilityType m_AbilityType;
		engine::Template m_Ability;
		engine::Ref<AbilityBase3PV> m_AbilityBase3Pv; // none before the first use
	};

	using AbilityAction = std::function<void(AbilityBase3PV&)>;

	AbilityHolder* Find(AbilityType inType);
	// At once, or when it has been loaded.
	void ForAbility(AbilityType inType, const AbilityAction& inAction);
	void HandleLoaded(const std::shared_ptr<engine::Template>& inTemplate, AbilityType inType,
	                  const AbilityAction& inAction);
	void Wake(AbilityHolder& outHolder, const AbilityAction& inAction);

	std::vector<AbilityHolder> m_LoadedAbilities;
};
