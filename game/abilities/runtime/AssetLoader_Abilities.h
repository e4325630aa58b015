#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"

#include <memory>
#include <vector>

class AbilityManager;
class AIAbilityBase;
class HumanData;
class WeaponSelector;
enum class AbilityType : int;

namespace Fetchwell::AssetLoading::AssetLoaders
{

// Puts the abilities of a character below itself.
class AbilityLoaderBase : public engine::Component
{
public:
	// The one of its build.
	void LoadAbilitiesFromCharacter();
	void ForceLoadAbility(AbilityType inType);
	// All that it has loaded, once more.
	void ForceLoadAbilities();

protected:
	explicit AbilityLoaderBase(const char* inPrefix) : m_Prefix(inPrefix) {}

	// Sets it up and switches it on. False when there is no ability in it.
	virtual bool Begin(engine::SceneObject& outAbility, AbilityType inType) = 0;

	engine::Ref<HumanData> m_HumanData;
	std::vector<AbilityType> m_Abilities;
	int m_Life = 0; // counts how often it was switched off: what was asked for before comes too late

private:
	void OnLoadingFinished(const std::shared_ptr<engine::Template>& inTemplate, AbilityType inType);

	const char* const m_Prefix; // of the templates' names
};

// For a player, and takes them away when it is switched off.
class AssetLoader_Abilities final : public AbilityLoaderBase
{
public:
	AssetLoader_Abilities() : AbilityLoaderBase("") {}

	WeaponSelector* Selector() const { return m_WeaponSelector.Get(); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override { StartTask(CreateAssetManagerRequests()); }
	void HandleDisabled() override;

protected:
	bool Begin(engine::SceneObject& outAbility, AbilityType inType) override;

private:
	engine::Task CreateAssetManagerRequests();

	engine::Ref<WeaponSelector> m_WeaponSelector;

	engine::Ref<AbilityManager> m_AbilityManager;
};

// For a bot, on the server alone.
class AssetLoader_AIAbilities final : public AbilityLoaderBase
{
public:
	AssetLoader_AIAbilities() : AbilityLoaderBase("AI_") {}

	engine::Event<AIAbilityBase&> OnAbilityLoaded;

	void HandleStarted() override;

protected:
	bool Begin(engine::SceneObject& outAbility, AbilityType inType) override;

private:
	engine::Task CreateAssetManagerRequests();
};

} // namespace Fetchwell::AssetLoading::AssetLoaders
