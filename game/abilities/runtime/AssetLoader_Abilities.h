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

// Loads the abilities of a character, as its own children.
class AbilityLoaderBase : public engine::Component
{
public:
	// Loads the ability of the character's build.
	void LoadAbilitiesFromCharacter();
	void ForceLoadAbility(AbilityType inType);

	// --- Not called yet ---
	// Loads all abilities again.
	void ForceLoadAbilities();

protected:
	explicit AbilityLoaderBase(const char* inPrefix) : m_Prefix(inPrefix) {}

	// Sets up the ability and activates it. Returns false if the object has none.
	virtual bool Begin(engine::SceneObject& outAbility, AbilityType inType) = 0;

	engine::Ref<HumanData> m_HumanData;
	std::vector<AbilityType> m_Abilities;
	int m_RequestGeneration = 0; // incremented when disabled, to discard outstanding requests

private:
	void OnLoadingFinished(const std::shared_ptr<engine::Template>& inTemplate, AbilityType inType);

	const char* const m_Prefix; // of the templates' names
};

// Loads the abilities of a player, and destroys them when it is disabled.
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

// Loads the abilities of a bot, on the server only.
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
