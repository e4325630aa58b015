#pragma once

#include "engine/core/Component.h"
#include "unused/defs/abilities/Ability.h"

// An ability with its stats from the backend's catalogue. Its name is the ID in the catalogue.
class PlayFabAbility final : public Ability
{
public:
	explicit PlayFabAbility(std::string inName) : m_Name(std::move(inName)) {}

	const std::string& Name() const { return m_Name; }

private:
	std::string m_Name;
};

// The abilities loaded from the backend.
class PlayFabAbilityRepository
{
public:
	static PlayFabAbilityRepository& Instance();

	// These return nullptr if not found.
	PlayFabAbility* GetAbilityByName(const std::string& inName) const;
	PlayFabAbility* GetAbilityByEnum(AbilityType inType) const;
	// Ignores an ability whose name exists already.
	void AddAbility(std::unique_ptr<PlayFabAbility> inAbility);
	const std::vector<std::unique_ptr<PlayFabAbility>>& GetAbilities() const { return m_Abilities; }

	// The result of the latest load. Both are false while it runs.
	bool m_LoadingFailedFlag = false;
	bool m_Loaded = false;

private:
	std::vector<std::unique_ptr<PlayFabAbility>> m_Abilities;
};

// Loads the abilities once, when it is created.
class PlayFabAbilitySync final : public engine::Component
{
public:
	void HandleCreated() override { StartTask(GetAbilitiesTask()); }

private:
	engine::Task GetAbilitiesTask();
};
