#pragma once

#include "engine/core/Component.h"
#include "game/defs/abilities/Ability.h"

// An ability as the backend's catalogue has it: its figures under the id of the catalogue's item.
class PlayFabAbility final : public Ability
{
public:
	explicit PlayFabAbility(std::string inName) : m_Name(std::move(inName)) {}

	const std::string& Name() const { return m_Name; }

private:
	std::string m_Name;
};

// The abilities that were fetched from the backend.
class PlayFabAbilityRepository
{
public:
	static PlayFabAbilityRepository& Instance();

	// None when there is none.
	PlayFabAbility* GetAbilityByName(const std::string& inName) const;
	PlayFabAbility* GetAbilityByEnum(AbilityType inType) const;
	// The first of a name stays.
	void AddAbility(std::unique_ptr<PlayFabAbility> inAbility);
	const std::vector<std::unique_ptr<PlayFabAbility>>& GetAbilities() const { return m_Abilities; }

	// How the latest fetch ended; neither while it runs.
	bool m_LoadingFailedFlag = false;
	bool m_Loaded = false;

private:
	std::vector<std::unique_ptr<PlayFabAbility>> m_Abilities;
};

// Fetches the abilities once, when it is created.
class PlayFabAbilitySync final : public engine::Component
{
public:
	void HandleCreated() override { StartTask(GetAbilitiesTask()); }

private:
	engine::Task GetAbilitiesTask();
};
