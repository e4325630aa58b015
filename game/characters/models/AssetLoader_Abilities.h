#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"

#include <memory>

class AbilityManager;
class AIAbilityBase;
class HumanData;
class PlayerData;
class WeaponSelector;

namespace Fetchwell::AssetLoading::AssetLoaders
{

// Puts the ability of a player's character below it, and takes it away when it is switched off.
class AssetLoader_Abilities final : public engine::Component
{
public:
	WeaponSelector* Selector() const { return m_WeaponSelector.Get(); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override { StartTask(CreateAssetManagerRequests()); }
	void HandleDisabled() override;

private:
	engine::Task CreateAssetManagerRequests();
	void HandleLoaded(std::shared_ptr<engine::Template> inTemplate);

	engine::Ref<WeaponSelector> m_WeaponSelector;

	engine::Ref<AbilityManager> m_AbilityManager;
	engine::Ref<PlayerData> m_PlayerData;
};

// The same for a bot, on the server alone.
class AssetLoader_AIAbilities final : public engine::Component
{
public:
	engine::Event<AIAbilityBase&> OnAbilityLoaded;

	void HandleStarted() override;

private:
	engine::Task CreateAssetManagerRequests();
	void HandleLoaded(std::shared_ptr<engine::Template> inTemplate);

	engine::Ref<HumanData> m_HumanData;
};

} // namespace Fetchwell::AssetLoading::AssetLoaders
