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

// The abilities of one player's character, each with its button. On the server each has a networked entity, by which
// the player's client sees how far it is and asks for its use.
class AbilityManager final : public engine::Component
{
public:
	struct AbilityHolder
	{
		engine::Ref<AbilityBase> m_AbilityBase;
		engine::Ref<AbilityProgressHandler> m_ProgressHandler;
		engine::Ref<engine::NetEntity> m_Entity; // on the server
	};

	// Both a frame later, with the ability's button.
	engine::Event<Settings::ActionControlType> OnAbilityRegistered;
	engine::Event<> OnAbilityHolderAdded;
	engine::Event<AbilityType> OnAbilityUnregistered;

	// Of the player at this machine; none while there is none.
	static AbilityManager* CurrentClient() { return s_CurrentClient.Get(); }

	// --- For the abilities ---
	// Gives its place.
	int RegisterActiveAbility(AbilityBase& inAbility);
	void UnregisterActiveAbility(AbilityBase& inAbility);
	void PurgeAllAbilities();
	void SetAbilityTypes(std::vector<AbilityType> inTypes) { m_AbilityTypes = std::move(inTypes); }
	// One that is still being prepared keeps all others waiting.
	bool IsAnyAbilityPreparing() const { return bool(m_PreparingAbility); }

	void AddAbilityHolder(AbilityBase& inAbility, AbilityProgressHandler& inHandler,
	                      engine::NetEntity* inEntity = nullptr);
	const std::vector<AbilityHolder>& GetAbilityHolders() const { return m_AbilityHolders; }
	const std::vector<engine::Ref<AbilityBase>>& Abilities() const { return m_Abilities; }

	// --- Buttons ---
	// None when there are too few.
	AbilityBase* GetAbility(Settings::ActionControlType inControl) const;
	// `Unknown` when there are too few.
	AbilityType GetAbilityTypeFromActionControl(Settings::ActionControlType inControl) const;
	// Throws for any place but the first two.
	static Settings::ActionControlType GetAbilityActionControlFromIndex(int inIndex);

	void HandleCreated() override;
	void HandleDestroyed() override;

private:
	engine::Task TellOfRegistration(Settings::ActionControlType inControl);
	engine::Task TellOfHolder();
	engine::Task CreateSynchronization(engine::Ref<AbilityBase> inAbility);
	void DestroySynchronization(const AbilityBase& inAbility);
	static void SendRegisterEventTo(engine::Connection& inClient, AbilityType inType);
	static void SendRegisterEventToOthers(AbilityType inType);

	void HandleUsed(AbilityBase& inAbility, BasicBrain*) { m_PreparingAbility = inAbility; }
	void HandleFinishedPreparing(AbilityBase&) { m_PreparingAbility = nullptr; }
	void HandleFinished(AbilityBase& inAbility);
	void HandleClientCreated(ClientHolder& inClient);
	void HandleDeath(float, DestructionDefs::DamageType, const HitInfo*);

	static inline engine::Ref<AbilityManager> s_CurrentClient;

	std::vector<engine::Ref<AbilityBase>> m_Abilities; // by their places
	std::vector<AbilityHolder> m_AbilityHolders;
	engine::Ref<AbilityBase> m_PreparingAbility;
	std::vector<AbilityType> m_AbilityTypes; // of the character's build
	engine::Ref<PlayerGameData> m_PlayerGameData;
};
