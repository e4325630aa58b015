/*
 * Shows an ability's timer as two complementary image fills and tints the main images by whether
 * the player has enough power. Enabling the button looks up the ability and starts a loop that
 * updates the images every frame. If the ability isn't registered yet, the loop runs without it
 * until OnAbilityRegistered supplies it.
 */
#include "unused/hud/touch/SpecialAbilityButton.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"

namespace InputSystem::TouchControls
{

namespace
{

const engine::Registration<SpecialAbilityButton> SPECIAL_ABILITY_BUTTON_REGISTRATION("SpecialAbilityButton");

constexpr engine::Color ENOUGH_POWER{1.0f, 1.0f, 1.0f, 1.0f};
constexpr engine::Color NO_POWER{1.0f, 0.39215687f, 0.39215687f, 0.5f};

} // namespace

void SpecialAbilityButton::Describe(engine::TypeDescription& outType)
{
	Button::Describe(outType);
	outType.Field("m_MainImage", &SpecialAbilityButton::m_MainImage);
	outType.Field("m_SecondaryImage", &SpecialAbilityButton::m_SecondaryImage);
	outType.Field("m_ButtonType", &SpecialAbilityButton::m_ButtonType);
}

void SpecialAbilityButton::HandleCreated()
{
	Button::HandleCreated();
	for (const auto* images : {&m_MainImage, &m_SecondaryImage})
	{
		for (const engine::Ref<engine::Image>& image : *images)
		{
			image->SetSprite(nullptr);
			image->SetEnabled(false);
		}
	}
}

void SpecialAbilityButton::HandleEnabled()
{
	Button::HandleEnabled();
	SetupAbility();
	// Each loop owns the number it was started with. Enabling gives 1, disabling 2 and enabling
	// again 3, so a loop left over from the first time sees that 1 no longer matches and ends.
	StartTask(HandleReuseTimer(++m_TaskID));
}

void SpecialAbilityButton::HandleDisabled()
{
	++m_TaskID;
	Button::HandleDisabled();
}

void SpecialAbilityButton::SetupAbility()
{
	AbilityManager* abilities = AbilityManager::CurrentClient();
	// An ability that was found once is kept when the button is enabled again.
	if (m_AbilityBase || abilities == nullptr)
	{
		return;
	}
	m_AbilityBase = abilities->GetAbility(m_ButtonType);
	if (m_AbilityBase)
	{
		m_AbilityCostPower = m_AbilityBase->GetPowerCost();
	}
	else
	{
		Listen(abilities->OnAbilityRegistered, &SpecialAbilityButton::OnAbilityRegistered);
	}
}

void SpecialAbilityButton::OnAbilityRegistered(Settings::ActionControlType inAction)
{
	// The event comes for every ability, so others are filtered out.
	if (inAction == m_ButtonType)
	{
		m_AbilityBase = AbilityManager::CurrentClient()->GetAbility(inAction);
		m_AbilityCostPower = m_AbilityBase ? m_AbilityBase->GetPowerCost() : 0.0f;
	}
}

bool SpecialAbilityButton::HasPower() const
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	// Power equal to the cost is enough; a missing player or state counts as no power.
	return player != nullptr && player->PlayerState() != nullptr &&
	       player->PlayerState()->ActualPower() >= m_AbilityCostPower;
}

engine::Task SpecialAbilityButton::HandleReuseTimer(int inId)
{
	// Starting from the opposite value makes the first CheckPower of a known ability see a change
	// and set the colour.
	m_LastHasPower = !HasPower();
	while (inId == m_TaskID)
	{
		const TimeManipulation::TimedObject* timer = m_AbilityBase ? &m_AbilityBase->AvailableIn() : nullptr;
		SetValueTo(timer != nullptr ? timer->Normalized01() : 0.0f);
		if (m_AbilityBase)
		{
			CheckPower(HasPower());
		}
		co_await engine::NextFrame();
	}
}

void SpecialAbilityButton::SetValueTo(float inValue)
{
	const auto fill = [this](const std::vector<engine::Ref<engine::Image>>& inImages, float inAmount) {
		for (const engine::Ref<engine::Image>& image : inImages)
		{
			image->SetFillAmount(inAmount);
			// Without an ability both sets stay off, even though the secondary fill is then 1.
			image->SetEnabled(inAmount > 0.0f && m_AbilityBase);
		}
	};
	fill(m_MainImage, inValue);
	// The two fills add up to 1: a value of 0.25 fills the main images to a quarter and the
	// secondary ones to three quarters.
	fill(m_SecondaryImage, 1.0f - inValue);
}

void SpecialAbilityButton::CheckPower(bool inHasPower)
{
	// exchange stores the new state and returns the old one, so the colours are set only when the
	// state flips, not every frame.
	if (std::exchange(m_LastHasPower, inHasPower) != inHasPower)
	{
		for (const engine::Ref<engine::Image>& image : m_MainImage)
		{
			image->SetColor(inHasPower ? ENOUGH_POWER : NO_POWER);
		}
	}
}

} // namespace InputSystem::TouchControls
