#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/CharacterController.h"
#include "game/abilities/effects/AbilityBulldozer3PV.h"
#include "game/abilities/runtime/AbilitySynchronizationManager.h"
#include "game/ai/controllers/EnemyInitializer.h"
#include "game/ai/paths/AnimatorLink.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/appearance/MaskShotHandler.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/appearance/Outlines.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/HumanData.h"
#include "game/characters/records/HumanGameData.h"
#include "game/defs/characters/EnemyDefs.h"
#include "game/net/entities/combat/NetDamage.h"
#include "game/net/entities/combat/NetHumanState.h"
#include "game/net/entities/combat/ThirdPersonWeapon.h"
#include "game/net/schema/CombatEvents.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "game/weapons/thirdperson/BendModelAccordingAim.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

#include <algorithm>
#include <cmath>

using engine::Quaternion;
using engine::Vector3;

void NetHumanState::DoNonOwnerStuff()
{
	IB_SoldierStateWithGrenade& state = *State();
	state.AddCallback("WeaponID", this, &NetHumanState::OnWeaponIDChanged);
	state.AddCallback("Shoot", this, &NetHumanState::OnShootChanged);
	state.AddCallback("Reload", this, &NetHumanState::OnReloadChanged);
	for (const char* property : {"IsDeath", "SPActual", "SPMax", "HPNormalized"})
	{
		state.AddCallback(property, this, &NetHumanState::OnSPHPNormalizedChanged);
	}
	// Only the server applies damage.
	m_HumanStatus->m_RemoveHPSPWhenDamaged = false;
	for (ObjectStatus* part : m_Transform->GetComponentsInChildren<ObjectStatus>(true))
	{
		part->m_RemoveHPSPWhenDamaged = false;
	}
}

void NetHumanState::OnEnemySpawnedOnClient()
{
	m_ShootingTransform = engine::SceneObject::Create("_ShootingTransform_" + Holder().Name());
	const auto* const initializer = m_Transform->GetComponent<EnemyInitializer>();
	if (m_WeaponManipulator)
	{
		m_WeaponManipulator->SetTargetTransform(m_ShootingTransform.Get());
		if (initializer != nullptr)
		{
			m_WeaponManipulator->SetOwner(initializer->Brain(),
			                              m_Transform->GetComponent<engine::CharacterController>());
		}
	}
	State()->AddCallback("ShootOffset", this, &NetHumanState::OnShootOffsetChanged);
	OnShootOffsetChanged();
}

void NetHumanState::HandleUpdate()
{
	if (m_Transform && !m_IsOwner && Entity().IsAttached())
	{
		const Vector3 move = State()->Position() - m_Transform->Position();
		m_Transform->SetPose(State()->Position(), Quaternion::FromEuler({0.0f, State()->Yaw(), 0.0f}));
		if (m_Animator)
		{
			m_Animator->SetInteger("Obstacle", BarAnimationLink::GetVaultObstacleAt(State()->Position()));
			m_Animator->SetBool("Fall", FallLink::IsFallingAt(State()->Position()));
			m_Animator->SetSpeed(ClimbingSpeed(move));
		}
	}
	if (m_Transform && m_Animator && Entity().IsAttached())
	{
		AnimateDrillUse();
	}
}

// Playback speed of the vault animation. It begins late, when the character is already over the obstacle. The character
// moves evenly, so its speed and the remaining distance give its true progress, and the animation catches up with that.
float NetHumanState::ClimbingSpeed(const Vector3& inMove) const
{
	constexpr float HASTE = 12.0f;
	constexpr float FASTEST = 1.5f;
	const float progress = m_Animator->GetFloat("TraverseProgress");
	const float wayLeft = BarAnimationLink::GetRemainingVaultDistance(State()->Position(), inMove);
	const engine::AnimatorStateInfo next = m_Animator->NextState(0);
	const float seconds = next.FullPathHash != 0 ? next.Length : m_Animator->CurrentState(0).Length;
	const float wayOfClimb = inMove.Length() / std::max(engine::Time::Delta(), 0.001f) * seconds;
	if (progress <= 0.0f || wayLeft <= 0.0f || wayOfClimb <= wayLeft)
	{
		return 1.0f;
	}
	return std::clamp(1.0f + HASTE * (1.0f - wayLeft / wayOfClimb - progress), 0.25f, FASTEST);
}

bool NetHumanState::HasAim() const
{
	constexpr float NO_AIM2 = 0.1f; // squared metres
	return State()->ShootOffset().SquaredLength() >= NO_AIM2;
}

void NetHumanState::OnShootOffsetChanged()
{
	constexpr float AHEAD = 10.0f;
	if (m_ShootingTransform && m_Transform)
	{
		m_ShootingTransform->SetPosition(m_Transform->Position() +
		                                 (HasAim() ? State()->ShootOffset() : m_Transform->Forward() * AHEAD));
	}
}

// Aims the upper body after the animation. Dead characters and ragdolls stay as they fell.
void NetHumanState::HandleLateUpdate()
{
	constexpr float SECONDS_TO_TURN = 0.1f;
	const engine::SceneObject* const chest = m_Chest.Get();
	if (!m_Transform || !m_Animator || chest == nullptr || State() == nullptr || m_HumanStatus->IsDeath())
	{
		return;
	}
	const Vector3 aim = HasAim() ? EnemyDefs::GetAimDirection(*chest, m_Transform->Position() + State()->ShootOffset())
	                             : m_Transform->Forward();
	// Smoothed, because the server's aim jumps from one enemy to the next.
	m_Aim = engine::Lerp(m_Aim, aim, 1.0f - std::exp(-engine::Time::Delta() / SECONDS_TO_TURN));
	if (auto* human = m_Transform->GetComponent<HumanAnimator>())
	{
		// The server bends the body, too, so that its hitboxes match what clients see.
		m_IsOwner ? human->BendTowards(m_Aim) : human->ForceAimInDirection(m_Aim);
	}
	// The replacement body of a heavy unit.
	if (auto* heavy = m_Transform->GetComponent<BendModelAccordingAim>())
	{
		heavy->SetPitch(std::asin(std::clamp(m_Aim.Y, -1.0f, 1.0f)) * engine::RADIANS_TO_DEGREES);
	}
}

void NetHumanState::OnWeaponIDChanged()
{
	// A respawning character gets its weapon once it is alive: only then can a heavy unit's body replace its own.
	if (!m_Animator || State() == nullptr || State()->WeaponID() == 0 || m_IsOwner || m_HumanStatus->IsDeath())
	{
		return;
	}
	const auto weapon = static_cast<WeaponDefs::WeaponID>(State()->WeaponID());
	if (ChangeBody(weapon))
	{
		return; // SetupAnimator has updated the new animator
	}
	NetStateUtils::AnimateWeapon(*m_Animator, weapon);
	FitReloadClip(weapon);
	for (const engine::Ref<ShooterBase3PV>& shooter : m_LoadedWeapons3PV)
	{
		if (shooter)
		{
			const bool isShown = shooter->WeaponID() == weapon;
			shooter->Holder().SetActive(isShown);
			if (isShown)
			{
				m_ActiveWeapon3PV = shooter;
				m_Animator->SetBool("Unarmed", false);
			}
		}
	}
}

// --- Heavy armour ----------------------------------------------------------------------------------------------------

void NetHumanState::OnAbility3PVLoaded(AbilityBase3PV& inAbility)
{
	auto* heavy = dynamic_cast<AbilityBulldozer3PV*>(&inAbility);
	if (heavy != nullptr && heavy != m_HeavyForm.Get())
	{
		m_HeavyForm = heavy;
		// Each change of bodies sets up its shooter again.
		heavy->OnWeaponLoaded.Add(
		    [self = engine::Ref(this)](WeaponDefs::WeaponID inWeaponID, engine::SceneObject& inWeapon) {
			    if (self)
			    {
				    self->HandleWeaponLoaded(inWeapon, inWeaponID);
			    }
		    });
	}
}

bool NetHumanState::ChangeBody(WeaponDefs::WeaponID inWeapon)
{
	if (auto* abilities = m_HeavyForm ? nullptr : m_Transform->GetComponent<AbilitySynchronizationManager>())
	{
		abilities->LoadHeavyForm(inWeapon);
	}
	engine::Animator* const animator = m_HeavyForm ? m_HeavyForm->SwitchBodyForWeapon(inWeapon, *m_Transform) : nullptr;
	if (animator == nullptr)
	{
		return false;
	}
	if (auto* human = m_Transform->GetComponent<AnimatorBase>())
	{
		human->SetNewAnimator(animator);
	}
	SetupAnimator(animator);
	animator->SetBool("Death", State()->IsDeath());
	return true;
}

// Fire effects of a heavy unit's gun. Its bullets arrive as events.
void NetHumanState::HandleHeavyFire()
{
	const bool isHeavy = m_ActiveWeapon3PV && WeaponDefs::IsHeavyUnitsWeapon(m_ActiveWeapon3PV->WeaponID());
	if (isHeavy && State()->Shoot() && m_ShootingTransform)
	{
		m_ActiveWeapon3PV->BeginFire(*m_ShootingTransform, ShooterComponent3PV::FireMode::Standart);
	}
	else if (isHeavy)
	{
		m_ActiveWeapon3PV->StopFire(ShooterComponent3PV::FireMode::Alternative2);
	}
}

void NetHumanState::OnShootChanged()
{
	if (m_Animator)
	{
		m_Animator->SetBool("Shoot", State()->Shoot());
	}
	HandleHeavyFire();
}

void NetHumanState::OnReloadChanged()
{
	if (m_Animator)
	{
		m_Animator->SetBool("Reload", State()->Reload());
		m_Animator->SetBool("Full", !State()->Reload());
	}
}

void NetHumanState::OnSPHPNormalizedChanged()
{
	if (!m_Transform || !m_HumanData)
	{
		return;
	}
	NetStateUtils::HandleSPHPChange(*State(), *m_HumanStatus, m_MaskShotHandler.Get(), m_HumanData->CurrentCharacter(),
	                                *m_Transform, false);
	if (m_Animator)
	{
		m_Animator->SetBool("Death", State()->IsDeath());
	}
}

// --- Events ----------------------------------------------------------------------------------------------------------

void NetHumanState::HandleBulletEvent(CreateBulletEvent& inEvent)
{
	if (m_ActiveWeapon3PV)
	{
		m_ActiveWeapon3PV->CreateBullet(inEvent.Position(), Quaternion::LookRotation(inEvent.Direction()));
	}
}

void NetHumanState::HandleDamageEvent(Player_DamageEvent& inEvent)
{
	constexpr float DAMAGE_NUMBER_HEIGHT = 1.5f;
	if (!m_Transform)
	{
		return;
	}
	const Vector3 point = m_Transform->Position() + inEvent.Offset();
	NetStateUtils::CreateEffects(*m_HumanStatus, inEvent, point,
	                             Quaternion::LookRotation(inEvent.Offset().Normalized()), false);
	NetStateUtils::CreateDamageIndicator(*m_Transform, inEvent, point, DAMAGE_NUMBER_HEIGHT);
	NetStateUtils::RecordDamageEvent(*m_HumanStatus, inEvent);
	if (m_MaskShotHandler && State()->IsDeath())
	{
		m_MaskShotHandler->HandleDamageEvent(inEvent);
	}
	else if (m_MaskShotHandler)
	{
		m_MaskShotHandler->CheckHeadShot(inEvent);
	}
}

// Searches again, because armour and weapons may have loaded since.
void NetHumanState::FindOutlines()
{
	if (m_Transform)
	{
		NetStateUtils::SetUpOutlineMeshes(*m_Transform, m_OutlineMeshes);
	}
}

void NetHumanState::HandleInvulnerabilityEvent(Player_InvulnerabilityEvent& inEvent)
{
	FindOutlines();
	for (const engine::Ref<OutlineMesh>& outline : m_OutlineMeshes)
	{
		if (outline)
		{
			outline->SetInvulnerability(inEvent.IsActive());
		}
	}
}

void NetHumanState::HandleFlashEvent(Player_FlashEvent& inEvent)
{
	StartTask(NetStateUtils::HandleFlash(inEvent.Duration(), m_Animator, m_Flashes));
}

void NetHumanState::HandleJammerEvent(Player_JammerEvent& inEvent)
{
	StartTask(NetStateUtils::HideOutlines(m_Transform, m_ActiveOutlineMeshes, inEvent.Duration(), m_JammerTaskID));
}
