#include "game/net/entities/combat/DeployableStates.h"

#include "engine/core/Fields.h"
#include "engine/core/Unicode.h"
#include "engine/net/Network.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"
#include "game/abilities/deployables/SentryGunProjectile.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/effects/HealingObject.h"
#include "game/abilities/runtime/AbilityValues.h"
#include "game/ai/controllers/SentryGunController.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/backend/title/TitleRecords.h"
#include "game/characters/health/CharacterDestroyer.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/core/text/TextBase.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "game/hud/markers/IndicatorManagerHUD.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/net/entities/combat/NetBody.h"
#include "game/net/entities/combat/NetDamage.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/weapons/holders/Weapon3PVManipulatorBase.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

#include <algorithm>

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorBaked;

namespace
{

const engine::Registration<ProjectileStateSimpleAbility>
    PROJECTILE_STATE_SIMPLE_ABILITY_REGISTRATION("ProjectileStateSimpleAbility");
const engine::Registration<ProjectileStateHealAbility>
    PROJECTILE_STATE_HEAL_ABILITY_REGISTRATION("ProjectileStateHealAbility");
const engine::Registration<NetTripMineState> NET_TRIP_MINE_STATE_REGISTRATION("NetTripMineState");
const engine::Registration<NetSentryGunState> NET_SENTRY_GUN_STATE_REGISTRATION("NetSentryGunState");

constexpr float DEPLOYABLE_NUMBER_HEIGHT = 0.5f;
constexpr float NAME_HEIGHT = 0.8f;
constexpr float GUN_AIM_DISTANCE = 10.0f;
constexpr float MIN_SENT_HEALTH = -1.0f;

} // namespace

// --- All deployables ---

void ProjectileStateSimpleAbility::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Projectile", &ProjectileStateSimpleAbility::m_Projectile);
}

void ProjectileStateSimpleAbility::HandleCreated()
{
	if (!engine::Network::IsRunning())
	{
		SetEnabled(false);
		return;
	}
	m_Projectile->OnExplosion.Add(this, &ProjectileStateSimpleAbility::HandleExplosion);
	m_Projectile->OnDelayedDeactivation.Add(this, &ProjectileStateSimpleAbility::HandleDelayedDeactivation);
}

const AbilityToken* ProjectileStateSimpleAbility::Token() const
{
	return dynamic_cast<const AbilityToken*>(Entity().AttachToken().get());
}

void ProjectileStateSimpleAbility::Attached()
{
	State()->Transform().SetObject(&Holder());
	if (Entity().IsOwner())
	{
		State()->SetHit(false);
		return;
	}
	m_Projectile->SetIsNonOwnerAndSynchronized(true);
	State()->AddCallback("Hit", this, &ProjectileStateSimpleAbility::HandleHitChanged);
	if (auto* body = GetComponent<engine::RigidBody>())
	{
		body->SetKinematic(true);
	}
}

void ProjectileStateSimpleAbility::HandleHitChanged()
{
	if (State()->Hit())
	{
		m_Projectile->Explode(true);
	}
}

void ProjectileStateSimpleAbility::HandleExplosion()
{
	if (Entity().IsOwner())
	{
		State()->SetHit(true);
	}
}

void ProjectileStateSimpleAbility::HandleDelayedDeactivation()
{
	if (Entity().IsOwner())
	{
		engine::Network::Destroy(Holder());
	}
}

void ProjectileStateHealAbility::Describe(engine::TypeDescription& outType)
{
	ProjectileStateSimpleAbility::Describe(outType);
	outType.Field("m_HealingObject", &ProjectileStateHealAbility::m_HealingObject);
}

void ProjectileStateHealAbility::Attached()
{
	ProjectileStateSimpleAbility::Attached();
	if (m_HealingObject && !Entity().IsOwner() && Token() != nullptr)
	{
		m_HealingObject->SetSide(Token()->Side);
	}
}

// --- Damageable deployables ---

void DeployedTargetState::HandleCreated()
{
	ProjectileStateSimpleAbility::HandleCreated();
	m_Status = GetComponent<ObjectStatus>();
}

void DeployedTargetState::Attached()
{
	ProjectileStateSimpleAbility::Attached();
	NetworkingEventSupport::Link(Entity(), Holder());
	if (!Entity().IsOwner())
	{
		m_Status->m_RemoveHPSPWhenDamaged = false;
		return;
	}
	m_Status->OnDamageReceived.Add(this, &DeployedTargetState::HandleDamage);
	if (GameModeAIManager* bots = GameModeAIManager::Instance())
	{
		bots->UpdateAISceneObject(Entity(), Holder());
	}
}

BasicBrain* DeployedTargetState::SetupBrain()
{
	const auto* component = Holder().GetComponentInChildren<BaseBrain_Component>(true);
	BasicBrain* brain = component != nullptr ? component->GetBrain() : nullptr;
	TeamAIManager* sides = TeamAIManager_Component::Instance();
	if (brain != nullptr && Token() != nullptr)
	{
		brain->Side = Token()->Side;
	}
	if (brain != nullptr && sides != nullptr && Token() != nullptr)
	{
		sides->ChangeBrainSide(*brain, NetStateUtils::GetAISide(Token()->Team));
	}
	return brain;
}

void DeployedTargetState::Detached()
{
	ProjectileStateSimpleAbility::Detached();
	if (m_Status)
	{
		m_Status->OnDamageReceived.Remove(this, &DeployedTargetState::HandleDamage);
	}
	if (auto* destroyer = GetComponent<CharacterDestroyer>())
	{
		destroyer->MoveUpAndDestroy();
	}
}

void DeployedTargetState::HandleDamage(float inDamage, float, float, DestructionDefs::DamageType inType,
                                       const HitInfo* inHit, bool)
{
	NetStateUtils::SendDamageEvent(Holder(), &Entity(), inDamage, inType, inHit);
}

void DeployedTargetState::HandleDamageEvent(Player_DamageEvent& inEvent)
{
	const Vector3 point = Holder().Position() + inEvent.Offset();
	SoundParticleManager::CreateSoundAndParticle(SoundParticleTable::Material::Mechanical,
	                                             DestructionDefs::DamageType::ShotBig, point,
	                                             Quaternion::LookRotation(inEvent.Offset().Normalized()));
	NetStateUtils::CreateDamageIndicator(Holder(), inEvent, point, DEPLOYABLE_NUMBER_HEIGHT);
}

// --- Trip mine ---

void NetTripMineState::Attached()
{
	DeployedTargetState::Attached();
	SetupBrain();
	if (Token() != nullptr)
	{
		static_cast<TripMineProjectile&>(*m_Projectile).SetLightColor(Token()->Side);
	}
	if (const AbilityCustomData* figures = AbilityValues::Find(AbilityType::TripMine))
	{
		static_cast<TripMineProjectile&>(*m_Projectile).SetSoundRange(static_cast<float>(figures->Amount));
	}
	m_Status->Restart();
}

void NetTripMineState::SimulateOwner()
{
	Entity().State<IB_TripMineState>()->SetIsDeath(m_Status->IsDeath());
}

void NetTripMineState::HandleDamage(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
                                    const HitInfo* inHit, bool inIsTransferred)
{
	const bool isOwnExplosion = inHit != nullptr && inHit->m_Source.Get() == &Holder();
	if (m_Status->ActualHP() != m_Status->MaximumHP() && !isOwnExplosion)
	{
		DeployedTargetState::HandleDamage(inDamage, inShield, inHealth, inType, inHit, inIsTransferred);
	}
}

// --- Sentry gun ---

IB_SentryGunState* NetSentryGunState::Gun() const
{
	return Entity().State<IB_SentryGunState>();
}

void NetSentryGunState::HandleCreated()
{
	DeployedTargetState::HandleCreated();
	m_SentryGunController = GetComponent<SentryGunController>();
	m_WeaponManipulator = GetComponent<Weapon3PVManipulatorBaked>();
	m_Shooter = GetComponent<ShooterBase3PV>();
}

void NetSentryGunState::HandleDestroyed()
{
	DeployedTargetState::HandleDestroyed();
	AimPointUpdater::RemoveSpecialTarget(&Holder());
}

void NetSentryGunState::Attached()
{
	DeployedTargetState::Attached();
	const AbilityToken* token = Token();
	IndicatorManagerHUD* names = IndicatorManagerHUD::Instance();
	if (names != nullptr && token != nullptr)
	{
		const std::string name = engine::ToUpper(TextLocalization::TextBase::Get("Item_Name_SentryGun"));
		names->CreatePlayerIndicator(Holder(), name, token->Side, *m_Status, NAME_HEIGHT);
	}
	if (BasicBrain* brain = SetupBrain())
	{
		auto* body = GetComponent<engine::CharacterController>();
		m_WeaponManipulator->SetOwner(brain, nullptr);
		m_Shooter->SetupShooter(*brain, body);
	}
	m_Status->Restart();
	if (!Entity().IsOwner())
	{
		SetUpClientCopy(token);
	}
}

void NetSentryGunState::SetUpClientCopy(const AbilityToken* inToken)
{
	m_ShootingTransform = SceneObject::Create("_ShootingTransform_" + Holder().Name());
	m_ShootingTransform->SetParent(m_SentryGunController->GunHolders().front().Get(), engine::KeepPose::Reset);
	m_ShootingTransform->SetLocalPosition(Vector3::Forward() * GUN_AIM_DISTANCE);
	m_WeaponManipulator->SetTargetTransform(m_ShootingTransform.Get());
	if (inToken != nullptr)
	{
		AimPointUpdater::AddSpecialTarget(&Holder(), inToken->Side);
	}
	Gun()->AddCallback("IsShooting", this, &NetSentryGunState::HandleShootingChanged);
	Gun()->AddCallback("HasAmmo", this, &NetSentryGunState::HandleAmmoChanged);
	Gun()->AddCallback("MaxHP", this, &NetSentryGunState::HandleHealthChanged);
	Gun()->AddCallback("ActualHP", this, &NetSentryGunState::HandleHealthChanged);
}

void NetSentryGunState::Detached()
{
	DeployedTargetState::Detached();
	if (m_ShootingTransform)
	{
		m_ShootingTransform->Destroy();
	}
	if (IndicatorManagerHUD* names = IndicatorManagerHUD::Instance())
	{
		names->DestroyIndicator(Holder());
	}
}

void NetSentryGunState::SimulateOwner()
{
	Gun()->SetMuzzleRotation(m_SentryGunController->GunHolders().front()->Rotation());
	Gun()->SetIsShooting(m_WeaponManipulator->IsFiring());
	Gun()->SetIsDeath(m_Status->IsDeath());
	Gun()->SetHasAmmo(!m_WeaponManipulator->CanReload());
	Gun()->SetActualHP(std::max(MIN_SENT_HEALTH, m_Status->ActualHP()));
	Gun()->SetMaxHP(m_Status->MaximumHP());
}

void NetSentryGunState::HandleLateUpdate()
{
	if (!Entity().IsAttached() || Entity().IsOwner())
	{
		return;
	}
	for (const engine::Ref<SceneObject>& holder : m_SentryGunController->GunHolders())
	{
		if (holder)
		{
			holder->SetRotation(Gun()->MuzzleRotation());
		}
	}
}

void NetSentryGunState::HandleShootingChanged()
{
	if (Gun()->IsShooting())
	{
		m_WeaponManipulator->BeginFire(m_ShootingTransform.Get());
	}
	else
	{
		m_WeaponManipulator->StopFire();
	}
}

void NetSentryGunState::HandleAmmoChanged()
{
	static_cast<SentryGunProjectile&>(*m_Projectile).DoSmoke(Gun()->HasAmmo());
}

void NetSentryGunState::HandleHealthChanged()
{
	// No state has arrived yet.
	if (Gun()->MaxHP() <= 0.0f)
	{
		return;
	}
	if (m_Status->IsDeath() && !Gun()->IsDeath())
	{
		m_Status->Restart();
	}
	m_Status->SetHPDoDamage(Gun()->ActualHP() / Gun()->MaxHP() * m_Status->MaximumHP());
}

void NetSentryGunState::HandleBulletEvent(CreateBulletEvent& inEvent)
{
	m_Shooter->CreateBullet(inEvent.Position(), Quaternion::LookRotation(inEvent.Direction()));
}
