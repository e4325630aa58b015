#include "game/hud/feed/AbilityNoticesHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/text/RichText.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/hud/round/DrillUpdaterHUD.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/hud/status/ScreenEffect.h"
#include "game/input/actions/InputManager.h"
#include "game/stats/feed/MessageManager.h"

namespace
{

const engine::Registration<JammerHUD> JAMMER_REGISTRATION("JammerHUD");
const engine::Registration<ExtraAmmoHUD> EXTRA_AMMO_REGISTRATION("ExtraAmmoHUD");

constexpr double SECONDS_BETWEEN_NOTICES = 3.0;
constexpr float EXTRA_AMMO_SECONDS = 6.0f;
constexpr float SECONDS_TO_FADE = 1.0f;

int CountExplosives()
{
	const PlayerData* player = PlayerData::CurrentClient();
	const std::shared_ptr<WeaponItem> weapon = player != nullptr ? player->Throwable() : nullptr;
	return weapon != nullptr ? weapon->RoundsLeft() : 0;
}

void SwitchAll(const std::vector<engine::Ref<engine::SceneObject>>& inObjects, bool inIsOn)
{
	for (const engine::Ref<engine::SceneObject>& object : inObjects)
	{
		object->SetActive(inIsOn);
	}
}

} // namespace

// --- Shared by both notices ---

void AbilityNoticeHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_NameText", &AbilityNoticeHUD::m_NameText);
	outType.Field("m_Sprite", &AbilityNoticeHUD::m_Sprite);
	outType.Field("m_Frame", &AbilityNoticeHUD::m_Frame);
}

void AbilityNoticeHUD::HandleDisabled()
{
	HUDBase::HandleDisabled();
	// Disabling also ends the tasks that would have hidden the notice.
	++m_PersonalMessageTaskID;
	HideNotification();
	Empty();
}

float AbilityNoticeHUD::ReserveTime()
{
	const double passed = engine::Time::Now() - m_TimeStamp;
	if (m_TimeStamp > 0.0 && passed <= SECONDS_BETWEEN_NOTICES)
	{
		// One frame longer, because exactly at the limit it would have to wait again.
		return static_cast<float>(SECONDS_BETWEEN_NOTICES - passed) + engine::Time::Delta();
	}
	m_TimeStamp = engine::Time::Now();
	return 0.0f;
}

void AbilityNoticeHUD::ShowNotification(const std::string& inName, int inSpriteIndex)
{
	using MultiplayerDefs::Side;
	const Side side = IsPolice() != m_IsOfEnemy ? Side::SideBlue : Side::SideRed;
	m_NameText->SetText(HUDTexts::Fill(m_Key, m_IsOfEnemy ? HUDTexts::Name(inName, side)
	                                                      : RichText::Coloured(ColorDefs::HUDGreenHex, inName)));
	StartTask(SpriteLoader::LoadNextPlayerIcon(m_Sprite, m_RequestHolder, inSpriteIndex));
	m_Frame->SetColor(side == Side::SideBlue ? ColorDefs::CopBlue : ColorDefs::HeisterRed);
	ElementNamesHUD::ShowInRound(m_Element);
}

void AbilityNoticeHUD::HideNotification()
{
	ElementNamesHUD::Hide(m_Element, m_Sprite.Get());
}

void AbilityNoticeHUD::Empty()
{
	m_NameText->SetText("");
	m_RequestHolder.CleanUpAndAssign(nullptr);
}

engine::Task AbilityNoticeHUD::EmptyWhenGone(int inTaskID)
{
	co_await engine::Seconds(SECONDS_TO_FADE);
	if (inTaskID == m_PersonalMessageTaskID)
	{
		Empty();
	}
}

// --- Jammer ---

JammerHUD::JammerHUD() : AbilityNoticeHUD("HUD_JAMMER", ElementNamesHUD::Jammer, true)
{
}

void JammerHUD::Describe(engine::TypeDescription& outType)
{
	AbilityNoticeHUD::Describe(outType);
	outType.Field("m_DrillUpdaterHUD", &JammerHUD::m_DrillUpdaterHUD);
	outType.Field("m_ParticleSystems", &JammerHUD::m_ParticleSystems);
	outType.Field("m_ParticleSystemsButtons", &JammerHUD::m_ParticleSystemsButtons);
	outType.Field("m_GOsToActivate", &JammerHUD::m_GOsToActivate);
	outType.Field("m_GOsToActivateAndDeactivate", &JammerHUD::m_GOsToActivateAndDeactivate);
}

void JammerHUD::HandleEnabled()
{
	AbilityNoticeHUD::HandleEnabled();
	StartTask(RegisterToMessages());
}

engine::Task JammerHUD::RegisterToMessages()
{
	while (engine::Network::IsRunning() && !MessageManager::ListenForMessage(this, &JammerHUD::JammerMessageReceived))
	{
		co_await engine::NextFrame();
	}
}

void JammerHUD::HandleDisabled()
{
	AbilityNoticeHUD::HandleDisabled();
	FollowPlayer(nullptr);
	if (m_IsECMJammed)
	{
		// Otherwise the controls would stay blocked.
		m_IsECMJammed = false;
		m_DrillUpdaterHUD->SetIsECMJammed(false);
		BlockControls(false);
		SwitchAll(m_GOsToActivateAndDeactivate, false);
	}
}

void JammerHUD::InitCurrentClientPlayerGameData()
{
	FollowPlayer(PlayerGameData::CurrentClient()->PlayerState());
}

void JammerHUD::FollowPlayer(PlayerStatus* inStatus)
{
	m_PlayerSubscriptions.End();
	m_PlayerState = inStatus;
	if (m_PlayerState)
	{
		m_PlayerSubscriptions.Add(m_PlayerState->OnReset, this, &JammerHUD::OnReset);
		m_PlayerSubscriptions.Add(m_PlayerState->OnDestruction, this, &JammerHUD::OnDestruction);
	}
}

void JammerHUD::JammerMessageReceived(const JammerMessageHolder& inMessage)
{
	const float wait = ReserveTime();
	if (wait > 0.0f)
	{
		StartTask(InvokePersonalMessage(inMessage, wait));
	}
	else
	{
		StartTask(AddPersonalMessage(inMessage, ++m_PersonalMessageTaskID));
	}
}

engine::Task JammerHUD::InvokePersonalMessage(JammerMessageHolder inMessage, float inDelay)
{
	co_await engine::Seconds(inDelay);
	JammerMessageReceived(inMessage);
}

engine::Task JammerHUD::AddPersonalMessage(JammerMessageHolder inMessage, int inTaskID)
{
	ShowNotification(inMessage.Name, inMessage.SpriteIndex);
	EnableECMJam(true);
	co_await engine::Seconds(inMessage.Duration);
	if (inTaskID == m_PersonalMessageTaskID)
	{
		EnableECMJam(false);
		HideNotification();
		co_await EmptyWhenGone(inTaskID);
	}
}

void JammerHUD::EnableECMJam(bool inIsOn)
{
	m_IsECMJammed = inIsOn;
	m_DrillUpdaterHUD->SetIsECMJammed(inIsOn);
	BlockControls(inIsOn);
	for (const engine::Ref<ScreenEffect>& effect : m_ParticleSystems)
	{
		effect->Play();
	}
	if (m_PlayerState && !m_PlayerState->IsDeath())
	{
		ShowOnControls(inIsOn);
	}
}

void JammerHUD::BlockControls(bool inBlock)
{
	if (InputSystem::InputManager* input = InputSystem::InputManager::Instance())
	{
		input->BlockExplosives(inBlock, *this);
		input->BlockAbility(inBlock, *this);
	}
}

void JammerHUD::ShowOnControls(bool inIsOn)
{
	const bool hasExplosives = CountExplosives() > 0;
	for (std::size_t i = hasExplosives ? 0 : 1; i < m_ParticleSystemsButtons.size(); ++i)
	{
		m_ParticleSystemsButtons[i]->Play();
	}
	SwitchAll(m_GOsToActivate, true);
	for (std::size_t i = 0; i < m_GOsToActivateAndDeactivate.size(); ++i)
	{
		m_GOsToActivateAndDeactivate[i]->SetActive(inIsOn && (i != 0 || hasExplosives));
	}
}

void JammerHUD::OnReset()
{
	if (m_IsECMJammed)
	{
		EnableECMJam(true);
	}
}

void JammerHUD::OnDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	SwitchAll(m_GOsToActivate, false);
	SwitchAll(m_GOsToActivateAndDeactivate, false);
}

// --- Ammo bag ---

ExtraAmmoHUD::ExtraAmmoHUD() : AbilityNoticeHUD("HUD_EXTRA_AMMO", ElementNamesHUD::ExtraAmmo, false)
{
}

void ExtraAmmoHUD::Describe(engine::TypeDescription& outType)
{
	AbilityNoticeHUD::Describe(outType);
	outType.Field("m_AbilityAmmo", &ExtraAmmoHUD::m_AbilityAmmo);
}

void ExtraAmmoHUD::HandleEnabled()
{
	AbilityNoticeHUD::HandleEnabled();
	StartTask(RegisterToMessages());
}

engine::Task ExtraAmmoHUD::RegisterToMessages()
{
	while (engine::Network::IsRunning() &&
	       !MessageManager::ListenForMessage(this, &ExtraAmmoHUD::ExtraAmmoMessageReceived))
	{
		co_await engine::NextFrame();
	}
}

void ExtraAmmoHUD::ExtraAmmoMessageReceived(const ExtraAmmoMessageHolder& inMessage)
{
	const float wait = ReserveTime();
	if (wait > 0.0f)
	{
		StartTask(InvokePersonalMessage(inMessage, wait));
	}
	else
	{
		StartTask(AddPersonalMessage(inMessage, ++m_PersonalMessageTaskID));
	}
}

engine::Task ExtraAmmoHUD::InvokePersonalMessage(ExtraAmmoMessageHolder inMessage, float inDelay)
{
	co_await engine::Seconds(inDelay);
	ExtraAmmoMessageReceived(inMessage);
}

engine::Task ExtraAmmoHUD::AddPersonalMessage(ExtraAmmoMessageHolder inMessage, int inTaskID)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	// For the player's own bag, only the effect on the ammunition is shown.
	const bool isFromOther = player == nullptr || player->PlayerName() != inMessage.Name;
	m_AbilityAmmo->Play();
	if (isFromOther)
	{
		ShowNotification(inMessage.Name, inMessage.SpriteIndex);
		co_await engine::Seconds(EXTRA_AMMO_SECONDS);
	}
	if (inTaskID == m_PersonalMessageTaskID)
	{
		HideNotification();
		co_await EmptyWhenGone(inTaskID);
	}
}
