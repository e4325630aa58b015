#include "game/net/entities/player/NetPlayerProxy.h"

#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/abilities/effects/AbilityBulldozer3PV.h"
#include "game/abilities/runtime/AbilitySynchronizationManager.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/characters/health/DissolvingUtilities.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/entities/combat/ThirdPersonWeapon.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/entities/player/PlayerPose.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/weapons/thirdperson/BendModelAccordingAim.h"
#include "game/weapons/thirdperson/LootBag.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

#include <utility>

using engine::SceneObject;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;
using WeaponDefs::WeaponID;

namespace
{

constexpr Vector3 OUT_OF_SIGHT{0.0f, 1000.0f, 0.0f};
constexpr double SECONDS_TO_LOAD = 1.0;
// Death and respawn act at once, positions later, because they are interpolated.
constexpr double SECONDS_TO_ARRIVE = 0.2;
constexpr double HOLSTER_SECONDS = 0.5;
constexpr double LOWERING_SECONDS = 0.25;

constexpr double MAX_FLASH_DELAY = 0.1;

constexpr int GRENADE_THROWN = 2;
constexpr float GRENADE_SECONDS = 0.5f;
constexpr float SECONDS_IN_HAND = 0.42f; // until the throw, as in its animation

bool IsThrown(WeaponID inWeapon)
{
	return WeaponDefs::GetWeaponSlot(inWeapon) == WeaponDefs::WeaponSlot::Explosive;
}

} // namespace

// --- Spawn and death ---

void NetPlayerProxy::SetUp()
{
	State().AddCallback("WeaponID", this, &NetPlayerProxy::OnWeaponIDChanged);
	State().AddCallback("WeaponShootHandling", this, &NetPlayerProxy::OnWeaponShootHandling);
	State().AddCallback("Shoot", this, &NetPlayerProxy::OnShootReplicated);
	State().AddCallback("Reload", this, &NetPlayerProxy::OnReloadChanged);
	State().AddCallback("POIAction", this, &NetPlayerProxy::OnPOIActionChanged);
	State().AddCallback("IsJump", this, &NetPlayerProxy::OnActionChanged);
	m_Owner.StartTask(HideFor(SECONDS_TO_LOAD));
}

void NetPlayerProxy::Begin(const PlayerToken& inToken)
{
	m_Character = inToken.PlayerCharacter;
	m_CharacterLevel = inToken.ItemLevels[0];
	if (auto* abilities = Body().Root->GetComponent<AbilitySynchronizationManager>())
	{
		abilities->OnAbilityLoaded.Add(this, &NetPlayerProxy::OnAbilityLoaded);
	}
	Body().Root->GetComponent<AssetLoader_3pvModel>()->Load3pvModel(
	    m_Character, inToken.WeaponData, inToken.MaskID, inToken.Armor, inToken.SkinIDs,
	    {this, &NetPlayerProxy::OnPlayer3PVModelLoaded}, {this, &NetPlayerProxy::OnWeapon3PVModelLoaded});
}

void NetPlayerProxy::Handle3PVSendingToSky()
{
	engine::Animator* animator = m_Owner.Animator();
	if (animator == nullptr || Body().Status->IsDeath() == State().IsDeath())
	{
		return;
	}
	if (State().IsDeath())
	{
		// The connection may end meanwhile, and the state with it.
		const auto isDead = [owner = engine::Ref<NetPlayerState>(m_Owner)] {
			return owner && owner->State() != nullptr && owner->State()->IsDeath();
		};
		m_Owner.StartTask(
		    DissolvingUtilities::SendToSkyAndReturn(animator->Holder(), Body().Root, Body().Status, isDead));
	}
	else
	{
		m_Owner.StartTask(HideFor(SECONDS_TO_ARRIVE)); // otherwise it would be seen where the player died
		// Both bodies, because a heavy unit's may have been loaded after the player died.
		const auto& bodies = *Body().Root->GetComponent<AssetLoader_3pvModel>();
		for (SceneObject* body : {bodies.PlayerModel(), bodies.PlayerModelAbility()})
		{
			m_Owner.StartTask(DissolvingUtilities::ReturnFromSky(body, Body().Root));
		}
	}
}

void NetPlayerProxy::OnAbilityLoaded(AbilityBase3PV& inAbility)
{
	auto* heavy = dynamic_cast<AbilityBulldozer3PV*>(&inAbility);
	if (heavy != nullptr && heavy != m_HeavyForm.Get())
	{
		m_HeavyForm = heavy;
		heavy->OnWeaponLoaded.Add(this, &NetPlayerProxy::OnWeapon3PVModelLoaded);
	}
}

// Heavy units have a different body. Returns whether the body was changed.
bool NetPlayerProxy::ChangeBody(WeaponID inWeapon)
{
	if (auto* abilities = m_HeavyForm ? nullptr : Body().Root->GetComponent<AbilitySynchronizationManager>())
	{
		abilities->LoadHeavyForm(inWeapon);
	}
	engine::Animator* animator = m_HeavyForm ? m_HeavyForm->SwitchBodyForWeapon(inWeapon, *Body().Root) : nullptr;
	if (animator != nullptr)
	{
		m_Owner.SetupAnimator(animator);
	}
	return animator != nullptr;
}

engine::Task NetPlayerProxy::HideFor(double inSeconds)
{
	m_IsHidden = true;
	co_await engine::Seconds(inSeconds);
	m_IsHidden = false;
}

bool NetPlayerProxy::HasLeft() const
{
	return m_Owner.State() == nullptr;
}

void NetPlayerProxy::OnPlayer3PVModelLoaded(PlayerDefs::PlayerCharacter, SceneObject& inModel)
{
	if (HasLeft())
	{
		return;
	}
	m_IsHidden = false;
	m_BendModelAccordingAim = Body().Root->GetComponent<BendModelAccordingAim>();
	if (m_BendModelAccordingAim)
	{
		m_BendModelAccordingAim->AddTarget(inModel);
	}
	m_LootBag = inModel.GetComponent<LootBag>();
	auto* animator = inModel.GetComponentInChildren<engine::Animator>(true);
	animator->SetBool("Unarmed", true); // until its first weapon is loaded
	m_Owner.SetupAnimator(animator);
	// The protection of players who rejoin begins before their body is loaded.
	m_Owner.OutlineInvulnerability(m_IsInvulnerable);
}

void NetPlayerProxy::OnWeapon3PVModelLoaded(WeaponID inWeapon, SceneObject& inObject)
{
	if (HasLeft())
	{
		return;
	}
	auto* shooter = inObject.GetComponentInChildren<ShooterBase3PV>(true);
	m_LoadedWeapons3PV.push_back({inWeapon, inObject, shooter});
	const auto* brain = Body().Root->GetComponentInChildren<BaseBrain_Component>(true);
	if (shooter != nullptr && brain != nullptr && brain->GetBrain() != nullptr)
	{
		shooter->SetupShooter(*brain->GetBrain(), Body().Capsule.Get());
	}
	// Before a round the hands are empty, and no state change selects the weapon to show.
	inObject.SetActive(static_cast<int>(inWeapon) == State().WeaponID());
	OnWeaponIDChanged();
}

void NetPlayerProxy::SetInvulnerability(bool inIsActive)
{
	m_IsInvulnerable = inIsActive;
	NetPlayerRole::SetInvulnerability(inIsActive);
}

// --- Frames ---

void NetPlayerProxy::HandleUpdate()
{
	SceneObject& root = *Body().Root;
	root.SetPose(m_IsHidden ? OUT_OF_SIGHT : State().Position(),
	             engine::Quaternion::FromAxis(State().Yaw(), Vector3::Up()));
	if (m_BendModelAccordingAim)
	{
		m_BendModelAccordingAim->SetPitch(State().Pitch());
	}
}

Vector3 NetPlayerProxy::Target() const
{
	return NetStateUtils::GetTarget(*Body().Root, State().ShootOffset(), *ActiveWeapon()->m_Model);
}

void NetPlayerProxy::HandlePhysicsStep()
{
	const Weapon3PVHolder* weapon = m_IsShooting ? ActiveWeapon() : nullptr;
	if (weapon != nullptr && weapon->m_Shooter && weapon->m_Model)
	{
		weapon->m_Shooter->SetTarget(Position(Target()));
	}
}

// --- Changes of the state ---

void NetPlayerProxy::ForceUpdateAnimatorValues()
{
	OnWeaponIDChanged();
	OnShootChanged();
	OnPOIActionChanged();
	if (engine::Animator* animator = m_Owner.Animator())
	{
		animator->SetBool("Death", State().IsDeath());
	}
}

void NetPlayerProxy::OnWeaponIDChanged()
{
	engine::Animator* animator = m_Owner.Animator();
	const auto weapon = static_cast<WeaponID>(State().WeaponID());
	if (animator == nullptr || !NetStateUtils::IsSeenInHands(weapon))
	{
		return;
	}
	if (ChangeBody(weapon))
	{
		return; // SetupAnimator has updated the new animator
	}
	animator->SetBool("Holster", true);
	NetStateUtils::AnimateWeapon(*animator, weapon);
	animator->SetFloat("ReloadSpeedMultiplier",
	                   NetStateUtils::GetReloadSpeedMultiplier(weapon, m_Character, m_CharacterLevel));
	m_Owner.StartTask(HolsterOff());
	const Weapon3PVHolder* old = ActiveWeapon();
	const bool isChange = old != nullptr && old->m_Shooter && old->m_WeaponID != weapon && old->m_Model &&
	                      old->m_Model->IsActive() && !IsThrown(weapon) &&
	                      WeaponDefs::GetWeaponSlot(weapon) != WeaponDefs::WeaponSlot::None &&
	                      WeaponDefs::GetWeaponSlot(weapon) != WeaponDefs::WeaponSlot::HandAnimation;
	if (isChange)
	{
		m_Owner.StartTask(ShowWhenLowered());
		return;
	}
	Show3PVWeapon(weapon);
	HandleAnimatorSpecificAction(weapon);
}

// The old gun goes down in the hands first.
engine::Task NetPlayerProxy::ShowWhenLowered()
{
	co_await engine::Seconds(LOWERING_SECONDS);
	if (!HasLeft() && m_Owner.Animator() != nullptr &&
	    NetStateUtils::IsSeenInHands(static_cast<WeaponID>(State().WeaponID())))
	{
		Show3PVWeapon(static_cast<WeaponID>(State().WeaponID()));
	}
}

engine::Task NetPlayerProxy::HolsterOff()
{
	co_await engine::Seconds(HOLSTER_SECONDS);
	if (engine::Animator* animator = m_Owner.Animator())
	{
		animator->SetBool("Holster", false);
	}
}

void NetPlayerProxy::Show3PVWeapon(WeaponID inWeapon)
{
	bool isSeen = false;
	for (const Weapon3PVHolder& holder : m_LoadedWeapons3PV)
	{
		if (holder.m_Model)
		{
			holder.m_Model->SetActive(holder.m_WeaponID == inWeapon);
		}
		if (holder.m_WeaponID == inWeapon)
		{
			m_ActiveWeapon3PV = inWeapon;
			isSeen = true;
		}
	}
	m_Owner.Animator()->SetBool("Unarmed", !isSeen);
}

const NetPlayerProxy::Weapon3PVHolder* NetPlayerProxy::ActiveWeapon() const
{
	for (const Weapon3PVHolder& holder : m_LoadedWeapons3PV)
	{
		if (holder.m_WeaponID == m_ActiveWeapon3PV)
		{
			return &holder;
		}
	}
	return nullptr;
}

void NetPlayerProxy::HandleAnimatorSpecificAction(WeaponID inWeapon)
{
	if (!IsThrown(inWeapon))
	{
		return;
	}
	m_Owner.StartTask(NetStateUtils::SwitchAnimatorIntegerProperty(m_Owner.Animator(), engine::AnimationHash("Grenade"),
	                                                               GRENADE_THROWN, GRENADE_SECONDS, 0));
	if (const Weapon3PVHolder* weapon = ActiveWeapon())
	{
		m_Owner.StartTask(NetStateUtils::DisableWeaponAfter(weapon->m_Model, SECONDS_IN_HAND));
	}
}

void NetPlayerProxy::OnShootReplicated()
{
	const bool isShooting = State().Shoot();
	// The player has fired a single shot, but its packet got lost or arrived in the same frame as the next one.
	if (std::exchange(m_ReplicatedShoot, isShooting) == false && !isShooting)
	{
		HandleShooter(true);
	}
	OnShootChanged();
}

void NetPlayerProxy::OnShootChanged()
{
	HandleShooter(State().Shoot());
	OnActionChanged();
}

void NetPlayerProxy::HandleShooter(bool inIsShooting)
{
	const Weapon3PVHolder* weapon = ActiveWeapon();
	if (weapon == nullptr || !weapon->m_Shooter || !weapon->m_Model)
	{
		return;
	}
	m_IsShooting = inIsShooting;
	if (inIsShooting)
	{
		weapon->m_Shooter->BeginFire(Position(Target()), ShooterComponent3PV::FireMode::Standart);
	}
	else
	{
		weapon->m_Shooter->StopFire(ShooterComponent3PV::FireMode::Alternative2);
	}
}

void NetPlayerProxy::OnReloadChanged()
{
	const Weapon3PVHolder* weapon = ActiveWeapon();
	// Players load the SPAS12 shell by shell, but its sound is as long as a full reload.
	if (State().Reload() && weapon != nullptr && weapon->m_Shooter && weapon->m_WeaponID != WeaponID::SPAS12)
	{
		weapon->m_Shooter->PlayReloadSound();
	}
	OnActionChanged();
}

void NetPlayerProxy::OnActionChanged()
{
	if (engine::Animator* animator = m_Owner.Animator())
	{
		NetStateUtils::AnimateAction(*animator, State());
	}
}

void NetPlayerProxy::OnWeaponShootHandling()
{
	if (engine::Animator* animator = m_Owner.Animator())
	{
		animator->SetFloat("Shoot_Handling",
		                   State().WeaponShootHandling() > 0.0f ? State().WeaponShootHandling() : 1.0f);
	}
}

void NetPlayerProxy::OnPOIActionChanged()
{
	if (engine::Animator* animator = m_Owner.Animator())
	{
		animator->SetInteger("POI", State().POIAction());
	}
	if (m_LootBag)
	{
		m_LootBag->ShowLootBag(State().IsCarryingBag());
	}
}

void NetPlayerProxy::HandleBulletEvent(CreateBulletEvent& inEvent)
{
	m_Owner.StartTask(FireBullet(inEvent.Position(), inEvent.Direction()));
}

engine::Task NetPlayerProxy::FireBullet(Vector3 inPosition, Vector3 inDirection)
{
	const double end = engine::Time::Now() + MAX_FLASH_DELAY;
	while (!m_IsShooting && engine::Time::Now() < end)
	{
		co_await engine::NextFrame();
	}
	const Weapon3PVHolder* weapon = ActiveWeapon();
	auto* shooter = weapon != nullptr ? dynamic_cast<ShooterBase3PV*>(weapon->m_Shooter.Get()) : nullptr;
	if (shooter != nullptr && WeaponDefs::GetWeaponClass(shooter->WeaponID()) != WeaponDefs::WeaponClass::Explosive)
	{
		shooter->CreateBullet(inPosition, engine::Quaternion::LookRotation(inDirection));
	}
}
