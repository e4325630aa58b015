#pragma once

#include "game/hud/touch/Button.h"

#include <vector>

namespace engine
{
class Image;
}

class AbilityBase;

namespace InputSystem::TouchControls
{

// Touch button that shows the cooldown of an ability, and whether the player has enough power for it.
class SpecialAbilityButton final : public Button
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void SetupAbility();
	void OnAbilityRegistered(Settings::ActionControlType inAction);
	engine::Task HandleReuseTimer(int inId);
	void SetValueTo(float inValue);
	void CheckPower(bool inHasPower);
	bool HasPower() const;

	std::vector<engine::Ref<engine::Image>> m_MainImage;
	std::vector<engine::Ref<engine::Image>> m_SecondaryImage;
	Settings::ActionControlType m_ButtonType{};

	engine::Ref<AbilityBase> m_AbilityBase;
	int m_TaskID = 0;
	bool m_LastHasPower = false;
	float m_AbilityCostPower = 0.0f;
};

} // namespace InputSystem::TouchControls
