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

// Shows the abilities that a player or bot uses, on its body on other clients. The third-person effects of an ability
// are loaded with its first use.
class AbilitySynchronizationManager final : public engine::Component
{
public:
	// Raised before every use.
	engine::Event<AbilityBase3PV&> OnAbilityLoaded;

	void OnEvent(Player_AbilityUsedEvent& inEvent);
	// Uses are only sent to the clients that are connected at that moment. Late joiners only see the held weapon: if it
	// is a heavy unit's, this loads the matching body.
	void LoadHeavyForm(WeaponDefs::WeaponID inHeldWeapon);

private:
	struct AbilityHolder
	{
		AbilityType m_AbilityType;
		engine::Template m_Ability;
		engine::Ref<AbilityBase3PV> m_AbilityBase3Pv; // nullptr before the first use
	};

	using AbilityAction = std::function<void(AbilityBase3PV&)>;

	AbilityHolder* Find(AbilityType inType);
	// Runs the action immediately, or as soon as the ability has been loaded.
	void LoadAndRun(AbilityType inType, const AbilityAction& inAction);
	void HandleLoaded(const std::shared_ptr<engine::Template>& inTemplate, AbilityType inType,
	                  const AbilityAction& inAction);
	void Wake(AbilityHolder& outHolder, const AbilityAction& inAction);

	std::vector<AbilityHolder> m_LoadedAbilities;
};
