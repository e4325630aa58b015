#include "game/player/shooters/ReloaderBase.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/backend/title/PassiveBonus.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/input/actions/InputManager.h"
#include "game/match/modes/BattleManager.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/options/GameSettings.h"

#include <algorithm>
#include <limits>

using InputSystem::InputManager;
using Settings::Controlls;
using Action = Settings::ActionControlType;

namespace
{

const engine::Registration<ReloaderStandart> RELOADER_STANDART_REGISTRATION("ReloaderStandart");
const engine::Registration<ReloaderShotgun> RELOADER_SHOTGUN_REGISTRATION("ReloaderShotgun");

constexpr double REQUEST_SECONDS = 1.5;
constexpr double SECONDS_BETWEEN_SOUNDS = 0.1;
constexpr double SECONDS_BETWEEN_REFILLS = 0.001;
// The server finishes a little earlier, so that no honest shot comes too soon.
constexpr float SERVER_RELOAD_SHARE = 0.8f;

constexpr float MIN_AUTO_RELOAD_DELAY = 1.0f;
constexpr float MAX_AUTO_RELOAD_DELAY = 10.0f;
constexpr double SECONDS_BETWEEN_CHECKS = 0.3;
constexpr float ENEMY_RANGE = 15.0f;
constexpr float NEAR_ENEMY = 5.0f;
constexpr float STRAIGHT_AHEAD = 0.95f;

constexpr double SHOTGUN_UNINTERRUPTED_SECONDS = 0.5;
constexpr float SHOTGUN_HIT_RANGE = 15.0f;
constexpr float SHOTGUN_NEAR_RANGE = 10.0f;

} // namespace

void ReloaderBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MinimalAmmoForReload", &ReloaderBase::m_MinimalAmmoForReload);
	outType.Field("m_AudioSource", &ReloaderBase::m_AudioSource);
	outType.Field("m_ReloadSound", &ReloaderBase::m_ReloadSound);
	outType.Field("m_ReloadLength", &ReloaderBase::m_ReloadLength);
}

// --- Creation and destruction ---

void ReloaderBase::HandleCreated()
{
	m_PlayerData = GetComponentInParents<::PlayerData>();
	m_PlayerGameData = m_PlayerData ? m_PlayerData->GetComponent<::PlayerGameData>() : nullptr;
	if (m_PlayerGameData && m_PlayerGameData->PlayerState() != nullptr)
	{
		m_PlayerGameData->PlayerState()->SetReloaderBase(this);
	}
	// Removes those of destroyed weapons.
	std::erase_if(AudioSourceList, [](const engine::Ref<engine::AudioSource>& inSource) { return !inSource; });
	AudioSourceList.push_back(m_AudioSource);
	const auto* controller = GetComponent<WeaponController>();
	if (controller != nullptr && m_PlayerData && m_PlayerData->CharacterInventory() != nullptr)
	{
		m_WeaponItem = m_PlayerData->CharacterInventory()->GetWeapon(controller->m_WeaponID, false);
	}
	m_WeaponAnimator = GetComponent<FirearmWeaponAnimator>();
	ComputeReloadMultiplier();
}

void ReloaderBase::ComputeReloadMultiplier()
{
	if (!m_PlayerData || m_WeaponItem == nullptr)
	{
		return;
	}
	const float bonus = PassiveBonus(m_PlayerData->CurrentCharacter(), m_PlayerData->CurrentCharacterLevel(),
	                                 PassiveAbilityType::ReloadSpeed);
	const float time = m_WeaponItem->ReloadTime > 0.0f ? ClipTime(*m_WeaponItem) : m_ReloadLength;
	m_ReloadMultiplier = (1.0f + bonus) * (m_ReloadLength / time);
}

float ReloaderBase::ClipTime(const WeaponItem& inItem) const
{
	return inItem.ReloadTime;
}

void ReloaderBase::HandleStarted()
{
	m_WeaponSelector = GetComponentInParents<WeaponSelector>();
}

void ReloaderBase::HandleEnabled()
{
	Listen(m_WeaponAnimator->OnReloadStateChanged, &ReloaderBase::WeaponAnimatorOnReloadStateChanged);
	InputManager::ListenToButton(this, Action::Reload, &ReloaderBase::OnReloadButtonStateChanged);
	InputManager::ListenToButton(this, Action::Fire, &ReloaderBase::HandleFireButton);
	InputManager::ListenToButton(this, Action::Fire2, &ReloaderBase::HandleFireButton);
	m_IsAutoFireEnabled = Settings::GameSettings::AutoFire();
	Listen(Controlls::m_ShootMode.OnValueChanged, &ReloaderBase::HandleShootMode<Controlls::ShootMode>);
	if (BattleManager* battle = BattleManager::Instance())
	{
		Listen(battle->OnBattleEnd, &ReloaderBase::HandleBattleEnd);
		Listen(battle->OnDeath, &ReloaderBase::HandleDeath);
	}
	if (m_WeaponItem != nullptr)
	{
		Listen(m_WeaponItem->OnAmmoCountInWeaponChanged, &ReloaderBase::WeaponItemOnAmmoCountChanged);
		Listen(m_WeaponItem->OnTotalAmmoCountChanged, &ReloaderBase::HandleReserveChanged);
		WeaponItemOnAmmoCountChanged(m_WeaponItem->AmmoCount());
	}
}

void ReloaderBase::HandleDisabled()
{
	++m_AutoReloadTaskID;
	SetIsReloading(false);
}

template <class ShootMode>
void ReloaderBase::HandleShootMode(ShootMode)
{
	m_IsAutoFireEnabled = Settings::GameSettings::AutoFire();
}

bool ReloaderBase::IsReloading() const
{
	return m_PlayerGameData && m_PlayerGameData->IsReloading();
}

void ReloaderBase::SetIsReloading(bool inValue)
{
	if (m_PlayerGameData)
	{
		m_PlayerGameData->SetIsReloading(inValue);
	}
}

bool ReloaderBase::IsAutomatic() const
{
	return m_IsAutoFireEnabled && m_PlayerGameData && m_PlayerGameData->IsUsingTouch();
}

bool ReloaderBase::CanReload() const
{
	return m_WeaponItem != nullptr && m_WeaponItem->CanReload(m_MinimalAmmoForReload);
}

bool ReloaderBase::IsDead() const
{
	const HumanStatus* status = m_PlayerGameData ? m_PlayerGameData->HumanState() : nullptr;
	return status != nullptr && status->IsDeath();
}

float ReloaderBase::GetReloadLength() const
{
	const float share = NetworkingUtilities::IsServer() ? SERVER_RELOAD_SHARE : 1.0f;
	return share * (m_ReloadMultiplier > 0.0f ? m_ReloadLength / m_ReloadMultiplier : 1.0f);
}

// --- Requests to the animator ---

void ReloaderBase::SetAnimatorValues(bool inWantReload, bool inInterruptReloading)
{
	m_WeaponAnimator->SetWantReload(inWantReload);
	if (inWantReload)
	{
		m_WeaponAnimator->SetActualReloadSpeed(m_ReloadMultiplier);
	}
	m_WeaponAnimator->SetInterruptReloading(inInterruptReloading);
}

void ReloaderBase::SetReloadValueToAnimator(bool inWants)
{
	const bool wants = inWants && CanReload();
	m_WeaponAnimator->SetWantReload(wants);
	m_WeaponAnimator->SetActualReloadSpeed(m_ReloadMultiplier);
	if (wants)
	{
		m_WeaponAnimator->SetInterruptReloading(false);
	}
}

engine::Task ReloaderBase::PressReload(bool inWants, bool inInterrupt)
{
	const int request = ++m_ReloadRequestID;
	SetAnimatorValues(inWants, inInterrupt);
	co_await engine::Seconds(REQUEST_SECONDS);
	if (request == m_ReloadRequestID)
	{
		// Doesn't reset the interruption, because the player may have pressed fire meanwhile.
		m_WeaponAnimator->SetWantReload(false);
	}
}

void ReloaderBase::OnReloadButtonStateChanged(const ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began)
	{
		StartTask(PressReload(CanReload(), false));
	}
}

void ReloaderBase::HandleFireButton(const ButtonStateInfo& inState)
{
	if (inState.m_Phase != engine::TouchPhase::Began || !CanReload() || !CanStopReloading())
	{
		return;
	}
	if (IsReloading())
	{
		SetAnimatorValues(false, true);
	}
	else if (m_WeaponItem->AmmoCount() > 0)
	{
		SetAnimatorValues(false, false);
	}
	else
	{
		StartTask(PressReload(true, false));
	}
}

void ReloaderBase::WeaponItemOnAmmoCountChanged(int inCount)
{
	if (NetworkingUtilities::IsServer())
	{
		return; // the player's client reports its reloads
	}
	++m_AutoReloadTaskID;
	if (inCount > 0)
	{
		if (IsAutomatic())
		{
			StartAutoReload(inCount);
		}
		return;
	}
	StartTask(PressReload(CanReload(), false));
	if (!CanReload() && m_WeaponSelector && m_WeaponItem != nullptr &&
	    m_WeaponItem->Category != WeaponDefs::WeaponSlot::Explosive)
	{
		m_WeaponSelector->SelectBestWeapon(false);
	}
}

void ReloaderBase::HandleReserveChanged(int inCount)
{
	if (!m_IgnoreInventoryEvents && inCount != 0 && m_WeaponItem->AmmoCount() == 0 && !IsReloading())
	{
		WeaponItemOnAmmoCountChanged(0);
	}
}

// --- Automatic reloads on touch screens ---

void ReloaderBase::HandleBattleEnd()
{
	if (IsAutomatic())
	{
		StartAutoReload(-1);
	}
}

void ReloaderBase::HandleDeath(int, BasicBrain&, BasicBrain*)
{
	if (!IsAutomatic())
	{
		return;
	}
	FindEnemies();
	if (m_CachedResult.empty())
	{
		StartTask(AutoReload(-1.0f, ++m_AutoReloadTaskID));
	}
}

// The emptier the magazine, the sooner.
void ReloaderBase::StartAutoReload(int inCount)
{
	const float share = static_cast<float>(inCount) / static_cast<float>(m_WeaponItem->MagazineCapacity);
	const float delay = engine::Lerp(MIN_AUTO_RELOAD_DELAY, MAX_AUTO_RELOAD_DELAY, share);
	StartTask(AutoReload(delay, ++m_AutoReloadTaskID));
}

engine::Task ReloaderBase::AutoReload(float inDelay, int inId)
{
	if (NetworkingUtilities::IsServer())
	{
		co_return;
	}
	if (inDelay > 0.0f)
	{
		const engine::SceneObject& human = *m_PlayerGameData->HumanTransform();
		const engine::Vector3 position = human.Position();
		const engine::Vector3 forward = human.Forward();
		double end = engine::Time::Now() + inDelay;
		while (engine::Time::Now() < end && inId == m_AutoReloadTaskID)
		{
			co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
			if (IsEnemyNear(position, forward))
			{
				end = engine::Time::Now() + inDelay;
			}
		}
	}
	if (inId == m_AutoReloadTaskID)
	{
		SetAnimatorValues(CanReload(), false);
	}
}

void ReloaderBase::FindEnemies()
{
	m_CachedResult.clear();
	if (const TeamAIManager* all = TeamAIManager_Component::Instance())
	{
		const bool isTeam2 = m_PlayerGameData->MultiplayerTeam() == MultiplayerDefs::Team::Team2;
		all->GetMyEnemiesInRange(isTeam2 ? TeamAIDefs::Side::Team2 : TeamAIDefs::Side::Team1, Holder(), ENEMY_RANGE,
		                         m_CachedResult);
	}
}

bool ReloaderBase::IsEnemyNear(const engine::Vector3& inPosition, const engine::Vector3& inForward)
{
	FindEnemies();
	return std::any_of(m_CachedResult.begin(), m_CachedResult.end(), [&](const DistanceInfo& inEnemy) {
		const BasicBrain* brain = inEnemy.Brain();
		const engine::SceneObject* root = brain != nullptr ? brain->Memory().RootTransform.Get() : nullptr;
		const engine::Vector3 way = root != nullptr ? root->Position() - inPosition : engine::Vector3();
		return way.Length() < NEAR_ENEMY || Dot(inForward, way.Normalized()) > STRAIGHT_AHEAD;
	});
}

// --- The reload itself ---

void ReloaderBase::WeaponAnimatorOnReloadStateChanged(Progress inProgress)
{
	SetIsReloading(inProgress == Progress::Began || inProgress == Progress::InProgress);
	if (inProgress == Progress::Ended)
	{
		SetAnimatorValues(false, false);
	}
	else if (inProgress == Progress::Began)
	{
		OnReloadingBegun(true, 0, GetReloadLength());
	}
}

void ReloaderBase::StartReloading()
{
	if (engine::Time::Now() < m_ReloadSoundTimeStamp)
	{
		return;
	}
	m_ReloadSoundTimeStamp = engine::Time::Now() + SECONDS_BETWEEN_SOUNDS;
	if (m_WeaponItem != nullptr)
	{
		m_WeaponItem->ReloadingStarted();
	}
	if (m_AudioSource)
	{
		m_AudioSource->SetPitch(m_ReloadMultiplier);
	}
	PlayClip(m_ReloadSound);
}

void ReloaderBase::PlayClip(const std::shared_ptr<engine::AudioClip>& inClip)
{
	const HumanStatus* status = m_PlayerGameData ? m_PlayerGameData->HumanState() : nullptr;
	if (m_AudioSource && inClip != nullptr && status != nullptr && !status->IsDeath())
	{
		m_AudioSource->Stop();
		m_AudioSource->SetClip(inClip);
		m_AudioSource->Play();
	}
}

void ReloaderBase::ReloadClip(int inCount)
{
	if (m_WeaponItem == nullptr || !m_WeaponSelector || m_WeaponSelector->IsChangingWeapon() || IsDead() ||
	    engine::Time::Now() < m_ReloadClipTimeStamp)
	{
		return;
	}
	m_IgnoreInventoryEvents = true;
	m_WeaponItem->ReloadWeapon(inCount);
	m_IgnoreInventoryEvents = false;
	m_ReloadClipTimeStamp = engine::Time::Now() + SECONDS_BETWEEN_REFILLS;
}

// --- Magazines ---

void ReloaderStandart::HandleEnabled()
{
	ReloaderBase::HandleEnabled();
	Listen(m_WeaponAnimator->OnReloadFinished, &ReloaderStandart::HandleReloadFinished);
}

void ReloaderStandart::WeaponAnimatorOnReloadStateChanged(Progress inProgress)
{
	ReloaderBase::WeaponAnimatorOnReloadStateChanged(inProgress);
	if (inProgress == Progress::Began)
	{
		StartReloading();
	}
}

// --- Shells ---

void ReloaderShotgun::Describe(engine::TypeDescription& outType)
{
	ReloaderBase::Describe(outType);
	outType.Field("m_OnePumpReloadsAmmo", &ReloaderShotgun::m_OnePumpReloadsAmmo);
	outType.Field("m_ReloadOut", &ReloaderShotgun::m_ReloadOut);
	outType.Field("m_ReloadInLength", &ReloaderShotgun::m_ReloadInLength);
}

void ReloaderShotgun::HandleEnabled()
{
	ReloaderBase::HandleEnabled();
	Listen(m_WeaponAnimator->OnHolsterStateChanged, &ReloaderShotgun::HandleHolster);
	Listen(m_WeaponAnimator->OnReloadLoopStateChanged, &ReloaderShotgun::HandleReloadLoop);
	Listen(m_WeaponAnimator->OnReloadOutStateChanged, &ReloaderShotgun::HandleReloadOut);
}

void ReloaderShotgun::HandleDisabled()
{
	ReloaderBase::HandleDisabled();
	m_ReloadingTimestamp = -1.0;
}

float ReloaderShotgun::GetReloadLength() const
{
	const float whole = ReloaderBase::GetReloadLength();
	const float bothEnds = ReloadMultiplier() > 0.0f ? 2.0f * m_ReloadInLength / ReloadMultiplier() : 2.0f;
	// The time of a single shell contains no intro and outro to subtract.
	return whole > bothEnds ? whole - bothEnds : whole;
}

// The item's time is that of a whole magazine, including the intro and the outro, which play as fast as the shells
// between them.
float ReloaderShotgun::ClipTime(const WeaponItem& inItem) const
{
	const float shells = static_cast<float>(std::max<int>(inItem.MagazineCapacity, 1)) * ClipLength();
	return inItem.ReloadTime * ClipLength() / (shells + 2.0f * m_ReloadInLength);
}

// The client's first request, at the beginning of a reload, contains no shell.
void ReloaderShotgun::ReloadOnServer(int inCount)
{
	if (inCount > 0)
	{
		ReloadClip(std::min(inCount, m_OnePumpReloadsAmmo));
	}
}

bool ReloaderShotgun::CanStopReloading() const
{
	return engine::Time::Now() > m_ReloadingTimestamp + SHOTGUN_UNINTERRUPTED_SECONDS;
}

void ReloaderShotgun::WeaponAnimatorOnReloadStateChanged(Progress inProgress)
{
	ReloaderBase::WeaponAnimatorOnReloadStateChanged(inProgress);
	if (inProgress == Progress::Began)
	{
		m_ReloadingTimestamp = engine::Time::Now();
	}
}

// Putting the gun away skips the outro, whose end normally ends the reload.
void ReloaderShotgun::HandleHolster(Progress inProgress)
{
	if (inProgress == Progress::Began && IsReloading())
	{
		m_WeaponAnimator->EndReload();
	}
}

void ReloaderShotgun::HandleReloadLoop(Progress inProgress)
{
	if (inProgress == Progress::Began)
	{
		StartReloading();
	}
	if (inProgress != Progress::Ended)
	{
		return;
	}
	ReloadClip(m_OnePumpReloadsAmmo);
	OnReloadingBegun(true, m_OnePumpReloadsAmmo, GetReloadLength());
	if (!m_WeaponAnimator->InterruptReloading())
	{
		// Dead players get no shells. Otherwise they would continue until the respawn.
		m_WeaponAnimator->SetInterruptReloading(!CanReload() || IsDead() || WantsToFireByItself());
	}
}

void ReloaderShotgun::HandleReloadOut(Progress)
{
	m_ReloadingTimestamp = -1.0;
	if (engine::Time::Now() >= m_ReloadOutSoundTimeStamp)
	{
		m_ReloadOutSoundTimeStamp = engine::Time::Now() + SECONDS_BETWEEN_SOUNDS;
		PlayClip(m_ReloadOut);
	}
}

bool ReloaderShotgun::WantsToFireByItself() const
{
	const AimPointUpdater* aim = IsAutomatic() ? GetPlayerGameData()->AimPointUpdater() : nullptr;
	return aim != nullptr && ((aim->IsAimingAtEnemy() && aim->Distance() < SHOTGUN_HIT_RANGE) ||
	                          (aim->IsAimingNearEnemy() && aim->Distance() < SHOTGUN_NEAR_RANGE));
}
