#include "game/hud/status/AbilityHUD.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/abilities/effects/AbilityMediShot.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/ColorDefs.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/hud/status/ScreenEffect.h"

#include <cmath>

namespace
{

const engine::Registration<AbilityHUD> ABILITY_HUD_REGISTRATION("AbilityHUD");

constexpr float NOTICE_SECONDS = 3.0f;
constexpr double MAX_WAIT_FOR_HEALTH = 8.0;
constexpr engine::Color IN_USE = ColorDefs::FromBytes(255, 150, 0, 128);

PlayerStatus* CurrentStatus()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	return player != nullptr ? player->PlayerState() : nullptr;
}

bool IsSelfHeal(const AbilityProgressHandler& inHandler)
{
	return inHandler.Ability() != nullptr && inHandler.Ability()->AbilityType() == AbilityType::HealSelf;
}

} // namespace

void AbilityHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_FullHealth", &AbilityHUD::m_FullHealth);
	outType.Field("m_AbilityHeister", &AbilityHUD::m_AbilityHeister);
	outType.Field("m_AbilityCop", &AbilityHUD::m_AbilityCop);
	outType.Field("m_AbilityIcon", &AbilityHUD::m_AbilityIcon);
	outType.Field("m_AbilityProgress", &AbilityHUD::m_AbilityProgress);
	outType.Field("m_AbilityHealText", &AbilityHUD::m_AbilityHealText);
	outType.Field("m_AbilityReady", &AbilityHUD::m_AbilityReady);
	outType.Field("m_AbilityUsed", &AbilityHUD::m_AbilityUsed);
}

// --- Owner of the ability ---

void AbilityHUD::HandleEnabled()
{
	HUDBase::HandleEnabled();
	if (m_FullHealth)
	{
		m_FullHealth->SetActive(false);
	}
}

void AbilityHUD::HandleDisabled()
{
	HUDBase::HandleDisabled();
	// If the player dies while the notice is shown, it must not be there again after the respawn.
	engine::UiManager::Hide(ElementNamesHUD::HUDHeal, true);
	m_AbilityProgressHandler = nullptr;
	m_AbilitySubscriptions.End();
	m_ResetSubscription.End();
	m_DamageSubscription.End();
	m_AbilityManagerInstanceID = 0;
	m_RequestHolder.CleanUpAndAssign(nullptr);
}

engine::Task AbilityHUD::PrepareAbilityManager()
{
	const auto isNew = [this] {
		const AbilityManager* manager = AbilityManager::CurrentClient();
		return manager != nullptr && manager->InstanceId() != m_AbilityManagerInstanceID;
	};
	while (!isNew())
	{
		co_await engine::NextFrame();
	}
	m_AbilityManagerInstanceID = AbilityManager::CurrentClient()->InstanceId();
	PrepareAbilityProgressHandler();
}

void AbilityHUD::PrepareAbilityProgressHandler()
{
	m_AbilityProgressHandler = nullptr;
	m_AbilitySubscriptions.End();
	AbilityManager& manager = *AbilityManager::CurrentClient();
	const std::vector<AbilityManager::AbilityHolder>& holders = manager.GetAbilityHolders();
	// When a client quits, its network entities are destroyed before the HUD.
	if (holders.empty() || !holders.front().m_ProgressHandler)
	{
		m_AbilitySubscriptions.Add(manager.OnAbilityHolderAdded, this, &AbilityHUD::OnAbilityHolderAdded);
		return;
	}
	m_AbilityProgressHandler = holders.front().m_ProgressHandler;
	AbilityBase& ability = *m_AbilityProgressHandler->Ability();
	m_AbilitySubscriptions.Add(m_AbilityProgressHandler->OnButtonUsed, this, &AbilityHUD::OnButtonUsed);
	m_AbilitySubscriptions.Add(ability.OnAbilityUsed, this, &AbilityHUD::OnAbilityUsed);
	if (m_AbilityIcon)
	{
		SetAbilityImage(ability);
		m_AbilitySubscriptions.Add(m_AbilityProgressHandler->OnStateChanged, this,
		                           &AbilityHUD::OnAbilityProgressHandlerStateChanged);
		OnAbilityProgressHandlerStateChanged(m_AbilityProgressHandler->State());
	}
}

void AbilityHUD::SetAbilityImage(const AbilityBase& inAbility)
{
	IsPolice() ? ShowAbilityCop() : ShowAbilityHeister();
	StartTask(SpriteLoader::LoadAbilitySprite(m_AbilityIcon, m_RequestHolder,
	                                          std::string(engine::EnumName(inAbility.AbilityType()))));
}

void AbilityHUD::ShowBackground(bool inIsPolice)
{
	m_AbilityCop->Holder().SetActive(inIsPolice);
	m_AbilityHeister->Holder().SetActive(!inIsPolice);
}

// --- Progress ---

void AbilityHUD::OnAbilityProgressHandlerStateChanged(AbilityState inState)
{
	m_AbilityReady->Stop();
	switch (inState)
	{
	case AbilityState::Using:
		m_AbilityProgress->SetColor(IN_USE);
		m_AbilityUsed->Play();
		StartTask(StartAbilityProgress(AbilityState::Using, false));
		m_AbilityIcon->SetAlpha(0.5f);
		break;
	case AbilityState::Ready:
		m_AbilityProgress->SetColor(ColorDefs::HUDYellow);
		m_AbilityProgress->SetFillAmount(1.0f);
		AbilityUseCheck();
		m_AbilityIcon->SetAlpha(1.0f);
		break;
	case AbilityState::Loading:
		m_AbilityProgress->SetColor(WHITE);
		StartTask(StartAbilityProgress(AbilityState::Loading, true));
		m_AbilityIcon->SetAlpha(1.0f);
		break;
	case AbilityState::Stopped:
		break;
	}
}

engine::Task AbilityHUD::StartAbilityProgress(AbilityState inState, bool inFinal)
{
	while (m_AbilityProgressHandler && m_AbilityProgressHandler->State() == inState)
	{
		m_AbilityProgress->SetFillAmount(m_AbilityProgressHandler->Progress());
		co_await engine::NextFrame();
	}
	m_AbilityProgress->SetFillAmount(inFinal ? 1.0f : 0.0f);
}

// --- Whether the ability is useful now ---

void AbilityHUD::AbilityUseCheck()
{
	PlayerStatus* status = CurrentStatus();
	if (!m_AbilityProgressHandler || m_AbilityProgressHandler->State() != AbilityState::Ready)
	{
		return;
	}
	if (IsSelfHeal(*m_AbilityProgressHandler) && status != nullptr)
	{
		m_ResetSubscription.End();
		m_ResetSubscription.Add(status->OnReset, this, &AbilityHUD::OnReset);
		if (!AbilityMediShot::IsInjured(status))
		{
			m_AbilityReady->Stop();
			m_DamageSubscription.End();
			m_DamageSubscription.Add(status->OnDamageReceived, this, &AbilityHUD::OnDamageReceived);
			return;
		}
	}
	m_AbilityReady->Play();
}

void AbilityHUD::OnDamageReceived(float, float, float, DestructionDefs::DamageType, const HitInfo*, bool)
{
	const bool isReady = m_AbilityProgressHandler && m_AbilityProgressHandler->State() == AbilityState::Ready;
	if (isReady && AbilityMediShot::IsInjured(CurrentStatus()))
	{
		m_AbilityReady->Play();
		m_DamageSubscription.End();
	}
	else
	{
		m_AbilityReady->Stop();
	}
}

void AbilityHUD::OnButtonUsed(AbilityType inType, bool)
{
	const PlayerStatus* status = CurrentStatus();
	const bool isHealthy = status != nullptr && !status->IsDeath() && !AbilityMediShot::IsInjured(status);
	if (inType == AbilityType::HealSelf && isHealthy && m_FullHealth)
	{
		StartTask(FullHealth(++m_TaskID));
	}
}

engine::Task AbilityHUD::FullHealth(int inTaskID)
{
	m_FullHealth->SetActive(true);
	ReadingSeconds hasStood(NOTICE_SECONDS);
	engine::Until isOver([&hasStood] { return hasStood.IsDue() || AbilityMediShot::IsInjured(CurrentStatus()); });
	co_await isOver;
	if (inTaskID == m_TaskID)
	{
		m_FullHealth->SetActive(false);
	}
}

void AbilityHUD::OnAbilityUsed(AbilityBase& inAbility, BasicBrain*)
{
	if (inAbility.AbilityType() == AbilityType::HealSelf && m_AbilityHealText)
	{
		StartTask(ShowHealing());
	}
}

// Shows the health that was really gained. It may arrive much later, after the animation, and the player may be hit in
// between.
engine::Task AbilityHUD::ShowHealing()
{
	const auto health = [] { return CurrentStatus() != nullptr ? CurrentStatus()->ActualHP() : 0.0f; };
	const double end = engine::Time::Now() + MAX_WAIT_FOR_HEALTH;
	float before = health();
	while (health() <= before && engine::Time::Now() < end)
	{
		if (CurrentStatus() == nullptr || CurrentStatus()->IsDeath())
		{
			co_return; // a respawn also restores health
		}
		before = health();
		co_await engine::NextFrame();
	}
	if (health() <= before)
	{
		co_return;
	}
	m_AbilityHealText->SetText(std::to_string(static_cast<int>(std::round(health() - before))));
	engine::UiManager::Show(ElementNamesHUD::HUDHeal);
	co_await ReadingSeconds(NOTICE_SECONDS);
	ElementNamesHUD::Hide(ElementNamesHUD::HUDHeal, m_AbilityHealText.Get());
}
