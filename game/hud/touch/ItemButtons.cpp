/*
 * Extends the touch button for throwables and for the ability. The throwables button waits for the
 * player's inventory after being enabled, loads the icons of the current throwable, and then
 * follows its ammunition through a subscription until it is disabled. The ability button scales
 * its particles to the placed size and plays an effect if the ability is ready at the moment the
 * button is enabled.
 */
#include "game/hud/touch/ItemButtons.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/abilities/runtime/AbilityProgressHandler.h"
#include "game/characters/records/PlayerData.h"
#include "game/defs/items/CharacterInventory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/hud/status/TouchButtonLook.h"

namespace InputSystem::TouchControls
{

namespace
{

const engine::Registration<ExplosivesButton> EXPLOSIVES_BUTTON_REGISTRATION("ExplosivesButton");
const engine::Registration<AbilityButton> ABILITY_BUTTON_REGISTRATION("AbilityButton");

constexpr engine::Color WHITE{1.0f, 1.0f, 1.0f, 1.0f};
constexpr engine::Color NONE_LEFT{1.0f, 0.0f, 0.0f, 0.5f};
constexpr const char* READY_EFFECT = "Ability_Button_FX";

} // namespace

// --- Throwables ---

void ExplosivesButton::Describe(engine::TypeDescription& outType)
{
	Button::Describe(outType);
	outType.Field("m_CountTexts", &ExplosivesButton::m_CountTexts);
	outType.Field("m_PrimaryImage", &ExplosivesButton::m_PrimaryImage);
	outType.Field("m_SecondaryImage", &ExplosivesButton::m_SecondaryImage);
}

void ExplosivesButton::HandleEnabled()
{
	Button::HandleEnabled();
	StartTask(HandleStartInitialize());
}

engine::Task ExplosivesButton::HandleStartInitialize()
{
	// The player and the inventory may appear later than the HUD, so this waits a frame at a time
	// until both exist.
	while (!m_Initialized &&
	       (PlayerData::CurrentClient() == nullptr || PlayerData::CurrentClient()->CharacterInventory() == nullptr))
	{
		co_await engine::NextFrame();
	}
	if (!m_Initialized)
	{
		// The button may have been disabled during the wait. It then stays uninitialized, and the
		// next enabling looks up the throwable again.
		m_Initialized = IsEnabled();
		m_WeaponItem = PlayerData::CurrentClient()->Throwable();
		m_WantEnable = m_WeaponItem != nullptr;
		if (m_WantEnable)
		{
			const std::string name(engine::EnumName(m_WeaponItem->WeaponID));
			StartTask(SpriteLoader::LoadTouchIconSprite(m_PrimaryImage, m_RequestHolder, name));
			StartTask(SpriteLoader::LoadThrowableSprite(m_SecondaryImage, m_RequestHolderSecondary, name));
		}
		else
		{
			// -1 stands for having no throwable at all, unlike 0 for one that has run out.
			UpdateAmmo(-1);
			EnableDetails(false);
		}
	}
	if (IsEnabled())
	{
		Init();
	}
}

void ExplosivesButton::Init()
{
	if (m_Initialized && m_WantEnable)
	{
		EnableDetails(true);
		// Ending the old subscription first keeps a repeated call from registering twice.
		m_AmmoSubscription.End();
		m_AmmoSubscription.Add(m_WeaponItem->OnAmmoCountInWeaponChanged, this, &ExplosivesButton::OnAmmoChange);
		// The argument is ignored. The call only shows the current count at once instead of
		// waiting for the first change.
		OnAmmoChange(0);
	}
}

void ExplosivesButton::OnAmmoChange(int)
{
	UpdateAmmo(m_WeaponItem->RoundsLeft());
}

void ExplosivesButton::UpdateAmmo(int inCount)
{
	for (const engine::Ref<engine::Label>& text : m_CountTexts)
	{
		if (text)
		{
			// With 0 rounds the text stays visible in red, while -1 hides it.
			text->SetEnabled(inCount >= 0);
			text->SetText(std::to_string(inCount));
			text->SetColor(inCount != 0 ? WHITE : NONE_LEFT);
		}
	}
	if (m_SecondaryImage)
	{
		m_SecondaryImage->SetColor({1.0f, 1.0f, 1.0f, inCount != 0 ? 1.0f : 0.5f});
	}
	if (m_PrimaryImage)
	{
		// The comparison differs from the ones above on purpose of the value -1: both 0 and -1
		// make the background invisible.
		ButtonImageUtilities::SetButtonImageAlpha(*m_PrimaryImage, inCount > 0);
	}
}

void ExplosivesButton::EnableDetails(bool inIsEnabled)
{
	if (m_SecondaryImage)
	{
		m_SecondaryImage->SetEnabled(inIsEnabled);
	}
	for (const engine::Ref<engine::Label>& text : m_CountTexts)
	{
		if (text)
		{
			text->SetEnabled(inIsEnabled);
		}
	}
}

void ExplosivesButton::HandleDisabled()
{
	// Makes the next enabling start over, so a throwable that changed in the meantime is picked
	// up.
	m_Initialized = false;
	Button::HandleDisabled();
	EnableDetails(false);
	// Without this, a later ammunition change would make UpdateAmmo enable the count texts again
	// on a disabled button.
	m_AmmoSubscription.End();
}

void ExplosivesButton::HandleDestroyed()
{
	m_RequestHolder.CleanUpAndAssign(nullptr);
	m_RequestHolderSecondary.CleanUpAndAssign(nullptr);
}

// --- Effect for a ready ability ---

void AbilityButton::HandleCreated()
{
	Button::HandleCreated();
	// Width before the layout is applied. HandleStarted needs it for comparison, so it has to be
	// read here, before the base class places the button.
	m_ButtonSizeDelta = m_Button ? m_Button->Size().X : 0.0f;
}

void AbilityButton::HandleStarted()
{
	Button::HandleStarted();
	// If placing widened the button from 100 to 150, the factor is 1.5 and the particles grow by
	// half. A width of 0 before placing gives 1, which avoids a division by zero.
	const float factor = m_ButtonSizeDelta > 0.0f ? m_Button->Size().X / m_ButtonSizeDelta : 1.0f;
	for (engine::ParticleSystem* particles : m_Button->Holder().GetComponentsInChildren<engine::ParticleSystem>())
	{
		particles->SetStartSize(particles->StartSizeMin() * factor, particles->StartSizeMax() * factor);
	}
}

void AbilityButton::HandleEnabled()
{
	Button::HandleEnabled();
	// The search by name is repeated on each enabling until a particle system has been found, and
	// then the reference is reused.
	if (!m_ParticleSystem)
	{
		m_AbilityParticles = engine::FindObject(READY_EFFECT);
		m_ParticleSystem = m_AbilityParticles ? m_AbilityParticles->GetComponent<engine::ParticleSystem>() : nullptr;
	}
	const AbilityManager* abilities = AbilityManager::CurrentClient();
	if (abilities == nullptr || abilities->GetAbilityHolders().empty())
	{
		return;
	}
	// Only the first ability is considered, and the emptiness check above makes front() valid.
	m_AbilityProgressHandler = abilities->GetAbilityHolders().front().m_ProgressHandler;
	const AbilityBase* ability = m_AbilityProgressHandler ? m_AbilityProgressHandler->Ability() : nullptr;
	// Self-healing abilities get no effect, and neither does an ability that is not ready yet.
	if (m_ParticleSystem && ability != nullptr && ability->AbilityType() != AbilityType::HealSelf &&
	    m_AbilityProgressHandler->State() == AbilityProgressHandler::AbilityState::Ready)
	{
		m_ParticleSystem->Play();
	}
}

} // namespace InputSystem::TouchControls
