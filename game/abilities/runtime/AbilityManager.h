#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/settings/controls/ActionControlType.h"

#include <vector>

namespace DestructionDefs
{
enum class DamageType : int;
}

namespace engine
{
class Connection;
class NetEntity;
} // namespace engine

class AbilityBase;
class AbilityProgressHandler;
class BasicBrain;
class PlayerGameData;
struct ClientHolder;
struct HitInfo;

// The abilities of a player's character, one per button. On the server each has a network entity, through which the
// player's client sees its progress and requests its use.
class AbilityManager final : public engine::Component
{
public:
	struct AbilityHolder
	{
		engine::Ref<AbilityBase> m_AbilityBase;
		engine::Ref<AbilityProgressHandler> m_ProgressHandler;
		engine::Ref<engine::NetEntity> m_Entity; // on the server
	};

	// Raised one frame after the registration, with the ability's button. `OnAbilityHolderAdded` is one frame late,
	// too.
	engine::Event<Settings::ActionControlType> OnAbilityRegistered;
	engine::Event<> OnAbilityHolderAdded;
	engine::Event<AbilityType> OnAbilityUnregistered;

	// Returns the local player's AbilityManager, or nullptr.
	static AbilityManager* CurrentClient() { return s_CurrentClient.Get(); }

	// --- Called by the abilities ---
	// Returns the ability's index.
	int RegisterActiveAbility(AbilityBase& inAbility);
	void UnregisterActiveAbility(AbilityBase& inAbility);
	void PurgeAllAbilities();
	void SetAbilityTypes(std::vector<AbilityType> inTypes) { m_AbilityTypes = std::move(inTypes); }
	// While an ability is being prepared, no other can be used.
	bool IsAnyAbilityPreparing() const { return bool(m_PreparingAbility); }

	void AddAbilityHolder(AbilityBase& inAbility, AbilityProgressHandler& inHandler,
	                      engine::NetEntity* inEntity = nullptr);
	const std::vector<AbilityHolder>& GetAbilityHolders() const { return m_AbilityHolders; }
	const std::vector<engine::Ref<AbilityBase>>& Abilities() const { return m_Abilities; }

	// --- Buttons ---
	// Returns nullptr if the button has no ability.
	AbilityBase* GetAbility(Settings::ActionControlType inControl) const;
	// Throws for any index but 0 and 1.
	static Settings::ActionControlType GetAbilityActionControlFromIndex(int inIndex);

	void HandleCreated() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	// Returns `Unknown` if the button has no ability. Throws for controls that aren't ability buttons.
	AbilityType GetAbilityTypeFromActionControl(Settings::ActionControlType inControl) const;

private:
	engine::Task RaiseAbilityRegistered(Settings::ActionControlType inControl);
	engine::Task RaiseAbilityHolderAdded();
	engine::Task CreateSynchronization(engine::Ref<AbilityBase> inAbility);
	void DestroySynchronization(const AbilityBase& inAbility);
	static void SendRegisterEventTo(engine::Connection& inClient, AbilityType inType);
	static void SendRegisterEventToOthers(AbilityType inType);

	void HandleUsed(AbilityBase& inAbility, BasicBrain*);
	void HandleFinishedPreparing(AbilityBase&) { m_PreparingAbility = nullptr; }
	void HandleFinished(AbilityBase& inAbility);
	void HandleClientCreated(ClientHolder& inClient);
	void HandleDeath(float, DestructionDefs::DamageType, const HitInfo*);

	static inline engine::Ref<AbilityManager> s_CurrentClient;

	std::vector<engine::Ref<AbilityBase>> m_Abilities; // by index
	std::vector<AbilityHolder> m_AbilityHolders;
	engine::Ref<AbilityBase> m_PreparingAbility;
	std::vector<AbilityType> m_AbilityTypes;      // of the character's build
	engine::Ref<PlayerGameData> m_PlayerGameData; // on the server
};
