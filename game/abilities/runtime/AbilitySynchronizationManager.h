#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"

#include <memory>
#include <vector>

class AbilityBase3PV;
class Player_AbilityUsedEvent;
enum class AbilityType : int;
struct AbilityUse;

// On the body of a player or bot, as other clients see it: shows the abilities that it uses. What each looks like is
// loaded with its first use.
class AbilitySynchronizationManager final : public engine::Component
{
public:
	// Before every use.
	engine::Event<AbilityBase3PV&> OnAbilityLoaded;

	void OnEvent(Player_AbilityUsedEvent& inEvent);

private:
	struct AbilityHolder
	{
		AbilityType m_AbilityType;
		engine::Template m_Ability;
		engine::Ref<AbilityBase3PV> m_AbilityBase3Pv; // none before the first use
	};

	AbilityHolder* Find(AbilityType inType);
	void HandleLoaded(const std::shared_ptr<engine::Template>& inTemplate, AbilityType inType, const AbilityUse& inUse);
	void UseAbility(AbilityHolder& outHolder, const AbilityUse& inUse);

	std::vector<AbilityHolder> m_LoadedAbilities;
};
