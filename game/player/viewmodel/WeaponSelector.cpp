#include "game/player/viewmodel/WeaponSelector.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Subscriptions.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/render/Camera.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/input/actions/InputManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/player/viewmodel/AssetLoader_Weapon.h"
#include "game/player/viewmodel/WeaponAnimators.h"
#include "game/player/viewmodel/WeaponController.h"

#include <stdexcept>
#include <utility>

using engine::SceneObject;
using InputSystem::InputManager;
using Slot = WeaponDefs::WeaponSlot;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<WeaponSelector> WEAPON_SELECTOR_REGISTRATION("WeaponSelector");

constexpr int LAST_CARRIED_WEAPON = 99; // higher IDs are masks, abilities and gestures
constexpr float EXPLOSIVE_SELECT_SPEED = 3.0f;
constexpr double DRAW_SECONDS = 0.5;
constexpr double MAX_INPUT_BLOCK = 1.5;
constexpr double MASK_SECONDS = 1.5;
constexpr double SECONDS_AFTER_MASK = 1.0;

WeaponID IdOf(const WeaponController* inController, WeaponID inOtherwise)
{
	return inController != nullptr ? inController->m_WeaponID : inOtherwise;
}

bool IsExplosive(WeaponID inWeapon)
{
	return WeaponDefs::GetWeaponClass(inWeapon) == WeaponDefs::WeaponClass::Explosive;
}

bool UsesAmmo(const WeaponItem& inItem)
{
	return inItem.AmmoType != AmmoBaseType::None && inItem.AmmoType != AmmoBaseType::Paralyser;
}

// Masks are put on when a round begins. Without a match, this is always true.
bool IsRoundRunning()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return !engine::Network::IsRunning() || mode == nullptr || mode->IsRound();
}

} // namespace

// --- Creation and destruction ---

void WeaponSelector::HandleCreated()
{
	m_PlayerData = GetComponentInParents<::PlayerData>();
	m_PlayerGameData = m_PlayerData ? m_PlayerData->GetComponent<::PlayerGameData>() : nullptr;
	if (m_PlayerGameData)
	{
		m_PlayerGameData->SetWeaponSelector(*this);
	}
	const SceneObject& around = Holder().Parent() != nullptr ? *Holder().Parent() : Holder();
	if (auto* camera = around.GetComponentInChildren<engine::Camera>(true))
	{
		m_CameraTransform = camera->Holder();
	}
	m_WeaponLoader = GetComponent<Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon>();
	if (m_WeaponLoader)
	{
		m_WeaponLoader->OnCameraLoaded.Add(this, &WeaponSelector::HandleCameraLoaded);
	}
}

void WeaponSelector::HandleCameraLoaded(SceneObject& inCameraHolder, SceneObject&)
{
	m_WeaponLoader->OnCameraLoaded.Remove(this, &WeaponSelector::HandleCameraLoaded);
	if (m_CameraTransform)
	{
		MoveCameraToHolder(*m_CameraTransform, inCameraHolder);
	}
}

void WeaponSelector::MoveCameraToHolder(SceneObject& outCamera, SceneObject& inHolder)
{
	Extensions::LinkAndResetTransform(outCamera, &inHolder);
}

void WeaponSelector::HandleEnabled()
{
	if (m_PlayerGameData)
	{
		Listen(m_PlayerGameData->OnIsCarryingBag, &WeaponSelector::HandleIsCarryingBag);
		Listen(m_PlayerGameData->OnMaskRequested, &WeaponSelector::DoMaskAction);
		if (HumanStatus* status = m_PlayerGameData->HumanState())
		{
			Listen(status->OnDestruction, &WeaponSelector::HandleDestruction);
			Listen(status->OnReset, &WeaponSelector::HandleReset);
		}
	}
	ListenToButtons();
	SetIsChangingWeapon(false);
	m_Thrown = nullptr;
}

// --- The carried weapons ---

void WeaponSelector::AddWeapon(SceneObject& inWeaponObject, WeaponController* inController, SceneObject& inCameraHolder)
{
	if (inController == nullptr)
	{
		throw std::invalid_argument("inWeapon");
	}
	m_Weapons.push_back({inController, inCameraHolder, inWeaponObject});
	inWeaponObject.SetActive(false);
}

void WeaponSelector::RemoveWeapon(WeaponController* inController)
{
	if (inController == nullptr)
	{
		throw std::invalid_argument("inWeapon");
	}
	const auto isIt = [inController](const WeaponHolder& inHolder) {
		return inHolder.m_WeaponController == inController;
	};
	if (std::erase_if(m_Weapons, isIt) == 0)
	{
		throw std::invalid_argument("Invalid Weapon - Not in List! inWeapon");
	}
}

void WeaponSelector::PurgeAllWeapons()
{
	for (const WeaponHolder& holder : m_Weapons)
	{
		if (holder.m_WeaponSceneObject)
		{
			holder.m_WeaponSceneObject->Destroy();
		}
	}
	m_Weapons.clear();
	SetActiveWeapon(nullptr);
}

WeaponSelector::WeaponHolder* WeaponSelector::Find(const WeaponController* inController)
{
	for (WeaponHolder& holder : m_Weapons)
	{
		if (inController != nullptr && holder.m_WeaponController == inController)
		{
			return &holder;
		}
	}
	return nullptr;
}

template <class Condition>
WeaponController* WeaponSelector::FindFirst(Condition inCondition) const
{
	for (const WeaponHolder& holder : m_Weapons)
	{
		if (holder.m_WeaponController && inCondition(*holder.m_WeaponController))
		{
			return holder.m_WeaponController.Get();
		}
	}
	return nullptr;
}

WeaponController* WeaponSelector::FindInSlot(Slot inSlot, bool inOnlyUsable) const
{
	return FindFirst([&](const WeaponController& inController) {
		return WeaponDefs::GetWeaponSlot(inController.m_WeaponID) == inSlot &&
		       (!inOnlyUsable || IsValidWeaponAndHasAmmo(inController.WeaponItem().get()));
	});
}

WeaponController* WeaponSelector::GetCurrentWeaponController() const
{
	return m_ActiveWeapon.Get();
}

WeaponController* WeaponSelector::FindWeaponController(WeaponID inWeapon) const
{
	return FindFirst([inWeapon](const WeaponController& inController) { return inController.m_WeaponID == inWeapon; });
}

bool WeaponSelector::IsValidWeapon(WeaponID inWeapon) const
{
	if (static_cast<int>(inWeapon) > LAST_CARRIED_WEAPON)
	{
		return false;
	}
	const Slot slot = WeaponDefs::GetWeaponSlot(inWeapon);
	// A player who carries a bag has only one hand free.
	return slot == Slot::Small || (!IsCarryingBag() && (slot == Slot::Big || slot == Slot::Special));
}

bool WeaponSelector::IsValidWeaponAndHasAmmo(const WeaponItem* inItem) const
{
	return inItem != nullptr && IsValidWeapon(inItem->WeaponID) && (!UsesAmmo(*inItem) || inItem->RoundsLeft() > 0);
}

void WeaponSelector::FillExtraAmmoForPrimary(float inMultiplier)
{
	for (const WeaponHolder& holder : m_Weapons)
	{
		const std::shared_ptr<WeaponItem>& item = holder.m_WeaponController->WeaponItem();
		if (item != nullptr && WeaponDefs::GetWeaponSlot(item->WeaponID) == Slot::Big)
		{
			item->FillExtraAmmo(inMultiplier);
		}
	}
}

void WeaponSelector::FillExtraAmmoAndMagazineForPrimary(float inMultiplier)
{
	for (const WeaponHolder& holder : m_Weapons)
	{
		const std::shared_ptr<WeaponItem>& item = holder.m_WeaponController->WeaponItem();
		if (item != nullptr && WeaponDefs::GetWeaponSlot(item->WeaponID) == Slot::Big)
		{
			item->FillExtraAmmoAndMagazine(inMultiplier);
		}
	}
}

// --- Changing ---

bool WeaponSelector::IsDead() const
{
	const HumanStatus* status = m_PlayerGameData ? m_PlayerGameData->HumanState() : nullptr;
	return status != nullptr && status->IsDeath();
}

void WeaponSelector::SetIsChangingWeapon(bool inIsChanging)
{
	m_IsChangingWeapon = inIsChanging;
	if (m_PlayerGameData)
	{
		m_PlayerGameData->SetIsChangingWeapon(inIsChanging);
	}
}

void WeaponSelector::SelectWeapon(WeaponID inWeapon, bool inInstant)
{
	if (inWeapon == m_PlayerGameData->CurrentWeapon() && inWeapon != WeaponID::Hands && m_ActiveWeapon &&
	    !m_IsChangingWeapon)
	{
		return;
	}
	WeaponController* controller = FindWeaponController(inWeapon);
	if (controller == nullptr)
	{
		return;
	}
	m_Thrown = nullptr;
	if (inInstant)
	{
		SelectWeaponInstant(controller);
		return;
	}
	StartTask(SwitchWeapon(controller, IsExplosive(inWeapon) ? EXPLOSIVE_SELECT_SPEED : SELECT_SPEED));
}

void WeaponSelector::SelectWeaponByCategory(Slot inSlot, bool inInstant)
{
	const WeaponController* usable = FindInSlot(inSlot, true);
	const WeaponController* chosen = usable != nullptr ? usable : FindInSlot(inSlot, false);
	if (chosen != nullptr)
	{
		SelectWeapon(chosen->m_WeaponID, inInstant);
	}
	else
	{
		SelectBestWeapon(inInstant);
	}
}

void WeaponSelector::SelectBestWeapon(bool inInstant)
{
	const WeaponController* best = nullptr;
	for (const Slot slot : {Slot::Big, Slot::Small, Slot::Special})
	{
		best = best != nullptr ? best : FindInSlot(slot, true);
	}
	best = best != nullptr ? best : FindFirst([](const WeaponController&) { return true; });
	if (best != nullptr)
	{
		SelectWeapon(best->m_WeaponID, inInstant);
	}
}

void WeaponSelector::HolsterWeapon(bool inInstant)
{
	if (inInstant)
	{
		SelectWeaponInstant(nullptr);
		return;
	}
	StartTask(SwitchWeapon(nullptr, SELECT_SPEED));
}

void WeaponSelector::SetActiveWeapon(WeaponController* inController)
{
	m_ActiveWeapon = inController;
	// Nothing animates empty hands: they would hang in the air.
	if (m_ActiveHands)
	{
		m_ActiveHands->SetActive(inController != nullptr);
	}
	if (inController != nullptr)
	{
		inController->Holder().SetActive(true);
	}
	if (m_PlayerGameData)
	{
		m_PlayerGameData->SetCurrentWeapon(IdOf(inController, WeaponID::Error));
	}
}

engine::Task WeaponSelector::SwitchWeapon(engine::Ref<WeaponController> inController, float inHolsterSpeed)
{
	if (IsDead())
	{
		co_return;
	}
	// Waits until the server accepts commands. Otherwise it would count the next shots for the old weapon.
	const double end = engine::Time::Now() + MAX_INPUT_BLOCK;
	while (m_IsChangingWeapon || (engine::Time::Now() < end && !NetworkingUtilities::AcceptsCommands(*this)))
	{
		co_await engine::NextFrame();
	}
	m_WantedWeapon = IdOf(inController.Get(), WeaponID::Hands);
	SetIsChangingWeapon(true);
	const int id = ++m_ChangeID;
	if (m_ActiveWeapon && m_ActiveWeapon->Holder().IsActive())
	{
		co_await m_ActiveWeapon->HolsterWeapon(inHolsterSpeed, true);
		if (id != m_ChangeID)
		{
			co_return;
		}
		if (m_ActiveWeapon)
		{
			m_ActiveWeapon->Holder().SetActive(false);
		}
	}
	SetActiveWeapon(inController.Get());
	OnWeaponSelected(m_ActiveWeapon.Get());
	m_WantedWeapon = IdOf(inController.Get(), WeaponID::Hands);
	if (m_ActiveWeapon)
	{
		co_await engine::Seconds(DRAW_SECONDS);
	}
	if (id == m_ChangeID)
	{
		SetIsChangingWeapon(false);
	}
}

void WeaponSelector::SelectWeaponInstant(WeaponController* inController)
{
	++m_ChangeID;
	if (m_ActiveWeapon)
	{
		m_ActiveWeapon->Holder().SetActive(false);
	}
	SetActiveWeapon(inController);
	SetIsChangingWeapon(false);
	OnWeaponSelected(inController);
	m_WantedWeapon = IdOf(inController, WeaponID::Hands);
}

engine::Task WeaponSelector::DoExplosiveAction(WeaponController& inController)
{
	auto* animator = dynamic_cast<FirearmWeaponAnimator*>(inController.WeaponAnimator());
	if (m_Thrown || animator == nullptr)
	{
		co_return;
	}
	const engine::Ref<WeaponController> previous = m_ActiveWeapon;
	const engine::Ref<WeaponController> thrown = inController;
	engine::Subscriptions subscription;
	subscription.Add(animator->OnGrenadeThrowStateChanged, this, &WeaponSelector::HandleThrowState);
	m_Thrown = thrown;
	m_IsThrowOver = false;
	co_await SwitchWeapon(thrown, SELECT_SPEED);
	while (!m_IsThrowOver && thrown && m_Thrown == thrown)
	{
		co_await engine::NextFrame();
	}
	// Otherwise the player has picked up a bag meanwhile.
	if (m_Thrown == thrown)
	{
		m_Thrown = nullptr;
		SelectWeaponInstant(previous.Get());
	}
}

void WeaponSelector::HandleThrowState(ReactionDefs::AnimatorStateProgress inProgress)
{
	m_IsThrowOver |= inProgress == ReactionDefs::AnimatorStateProgress::Ended;
}

void WeaponSelector::DoMaskAction()
{
	StartTask(PutMaskOn());
}

engine::Task WeaponSelector::PutMaskOn()
{
	while (!IsRoundRunning())
	{
		co_await engine::NextFrame();
	}
	SelectWeaponByCategory(Slot::Mask, true);
	SetIsChangingWeapon(true);
	co_await engine::Seconds(MASK_SECONDS);
	SetIsChangingWeapon(false);
	BlockShooting(true);
	SelectWeaponByCategory(Slot::Big, false);
	co_await engine::Seconds(SECONDS_AFTER_MASK);
	BlockShooting(false);
}

void WeaponSelector::BlockShooting(bool inBlock)
{
	if (InputManager* input = InputManager::Instance())
	{
		input->BlockShootingWithoutHidingButtons(inBlock, *this);
	}
}

// --- Hands ---

void WeaponSelector::SwitchHands(SceneObject* inHands)
{
	StartTask(ChangeHands(inHands != nullptr ? inHands : m_OriginalHands.Get(), inHands == nullptr));
}

engine::Task WeaponSelector::ChangeHands(engine::Ref<SceneObject> inHands, bool inIsOriginal)
{
	while (m_IsChangingWeapon || m_Thrown)
	{
		co_await engine::NextFrame();
	}
	for (const engine::Ref<SceneObject>& hidden : {m_ActiveHands, m_OriginalHands})
	{
		if (hidden)
		{
			hidden->SetActive(false);
		}
	}
	if (!inHands)
	{
		co_return;
	}
	m_ActiveHands = inHands;
	inHands->SetActive(true);
	inHands->SetSiblingIndex(0);
	const auto type =
	    inIsOriginal ? WeaponAnimatorBase::HandAnimatorType::Regular : WeaponAnimatorBase::HandAnimatorType::Ability;
	for (const WeaponHolder& holder : m_Weapons)
	{
		if (holder.m_WeaponController && holder.m_WeaponController->WeaponAnimator() != nullptr)
		{
			WeaponAnimatorBase& animator = *holder.m_WeaponController->WeaponAnimator();
			animator.EnableAnimator(type);
			animator.SetWantAttack(false);
			animator.SetWantAim(false);
		}
	}
}

// --- Changes of the player's state ---

// Ends everything that the hands do. Otherwise it would continue in the player's next life.
void WeaponSelector::HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	StopTasks();
	BlockShooting(false); // by the mask
	const WeaponID inHand = IdOf(m_ActiveWeapon.Get(), WeaponID::Hands);
	m_WantedWeapon = m_Thrown || IsExplosive(inHand) ? WeaponID::Hands : inHand;
	m_Thrown = nullptr;
	SetIsChangingWeapon(false);
	if (m_ActiveWeapon && m_ActiveWeapon->WeaponAnimator() != nullptr)
	{
		m_ActiveWeapon->WeaponAnimator()->SetDeath(true);
	}
}

void WeaponSelector::HandleReset()
{
	for (const WeaponHolder& holder : m_Weapons)
	{
		const std::shared_ptr<WeaponItem>& item = holder.m_WeaponController->WeaponItem();
		if (item != nullptr && UsesAmmo(*item))
		{
			item->RefillAmmo();
			item->ReloadWeapon(0);
		}
	}
	// Putting on the mask ends with the primary weapon as well.
	if (!m_IsChangingWeapon)
	{
		HolsterWeapon(true);
		SwitchHands(nullptr);
		SelectWeaponByCategory(Slot::Big, true);
	}
}

void WeaponSelector::HandleIsCarryingBag(bool)
{
	if (m_ActiveWeapon && !m_IsBlockedInput)
	{
		SelectWeaponByCategory(Slot::Small, false);
	}
}

bool WeaponSelector::IsCarryingBag() const
{
	return m_PlayerGameData && m_PlayerGameData->IsCarryingBag();
}

void WeaponSelector::ForceBlockInput(bool inBlock)
{
	const bool wasBlocked = std::exchange(m_IsBlockedInput, inBlock);
	// The player may have picked up the bag after the ability had returned the rifle.
	if (wasBlocked && !inBlock && IsEnabled() && IsCarryingBag() && !IsValidWeapon(m_WantedWeapon))
	{
		HandleIsCarryingBag(true);
	}
}
