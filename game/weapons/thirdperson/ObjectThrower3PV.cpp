#include "game/weapons/thirdperson/ObjectThrower3PV.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/match/modes/GameModeBase.h"
#include "game/weapons/bullets/ThrowingKnifeBullet.h"
#include "game/weapons/explosives/BallisticUtilities.h"
#include "game/weapons/explosives/GrenadeBullet.h"

#include <stdexcept>

using engine::SceneObject;
using engine::Vector3;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<ObjectThrower3PV> OBJECT_THROWER_3PV_REGISTRATION("ObjectThrower3PV");

constexpr double TIME_BETWEEN_THROWS = 5.0;
constexpr float BOTS_FUSE = 1.3f;
constexpr float BOTS_GRENADE_SPEED = 1.5f;
constexpr float SPEED_WHILE_LYING = 0.1f;

} // namespace

void ObjectThrower3PV::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_FragGrenadeBullet", &ObjectThrower3PV::m_FragGrenadeBullet);
	outType.Field("m_FlashGrenadeBullet", &ObjectThrower3PV::m_FlashGrenadeBullet);
	outType.Field("m_KnifeBullet", &ObjectThrower3PV::m_KnifeBullet);
	outType.Operation("Launch", &ObjectThrower3PV::Launch);
}

void ObjectThrower3PV::HandleDestroyed()
{
	if (m_BulletPool != nullptr)
	{
		m_BulletPool->DestroyPool();
	}
}

void ObjectThrower3PV::SetThrowable(WeaponID inThrowable, int inItemLevel)
{
	m_ItemLevel = inItemLevel;
	if (m_BulletPool != nullptr && inThrowable != m_ThrowableId)
	{
		m_BulletPool->DestroyPool();
		m_BulletPool = nullptr;
	}
	m_ThrowableId = inThrowable;
	CreatePool();
}

bool ObjectThrower3PV::IsGrenade(WeaponID inThrowable)
{
	return inThrowable != WeaponID::ThrowingKnife &&
	       WeaponDefs::GetWeaponSlot(inThrowable) == WeaponDefs::WeaponSlot::Explosive;
}

GrenadeThrow::Multipliers ObjectThrower3PV::GetDamageAndExplosionMultiplier(GrenadeThrow::ObjectType inObjectType)
{
	if (inObjectType != GrenadeThrow::ObjectType::Grenade && inObjectType != GrenadeThrow::ObjectType::BloodSpit)
	{
		throw std::out_of_range("inObjectType");
	}
	return {.Damage = 1.0f, .ExplosionForce = 0.0f};
}

const engine::Template& ObjectThrower3PV::Projectile() const
{
	return m_ThrowableId == WeaponID::ThrowingKnife  ? m_KnifeBullet
	       : m_ThrowableId == WeaponID::FlashGrenade ? m_FlashGrenadeBullet
	                                                 : m_FragGrenadeBullet;
}

void ObjectThrower3PV::CreatePool()
{
	const engine::Template& projectile = Projectile();
	if (m_BulletPool != nullptr || !projectile || !NetworkingUtilities::IsServer())
	{
		return;
	}
	// Clients only see network entities.
	const bool isEntity =
	    NetworkingUtilities::IsMultiplayerRunning() && engine::EntityTemplates::IdOf(projectile.Path()) != 0;
	m_BulletPool = SceneObjectPool<Bullet>::CreatePool(
	    1, {projectile}, nullptr, nullptr, nullptr, [projectile, isEntity]() -> SceneObject* {
		    return isEntity ? &engine::Network::Instantiate(projectile).Holder() : projectile.Instantiate();
	    });
}

void ObjectThrower3PV::Launch()
{
	const double now = engine::Time::Now();
	// The throwing animation may still be running when the round ends.
	if (now < m_NextThrow || !NetworkingUtilities::HasAuthority() || !GameModeBase::AllowsShooting())
	{
		return;
	}
	CreatePool();
	if (!m_CachedHumanBrain)
	{
		SceneObject* const parent = Holder().Parent();
		const auto* component = (parent != nullptr ? *parent : Holder()).GetComponentInChildren<BaseBrain_Component>();
		m_CachedHumanBrain = component != nullptr ? dynamic_cast<HumanBrain*>(component->GetBrain()) : nullptr;
	}
	const auto item = ItemFactory::Weapons::GetWeaponDescription(m_ThrowableId);
	if (item == nullptr || !m_CachedHumanBrain || m_BulletPool == nullptr)
	{
		return;
	}
	const HumanMemory& memory = m_CachedHumanBrain->HumanMemory();
	const auto* target = dynamic_cast<HumanBrain*>(memory.Targets.RecommendedTarget.Get());
	if (target == nullptr || !memory.RootTransform || !memory.ChestTransform)
	{
		return;
	}
	// Grenades are thrown at the feet, knives at the body.
	const SceneObject* aim = m_ThrowableId == WeaponID::ThrowingKnife ? target->HumanMemory().ChestTransform.Get()
	                                                                  : target->HumanMemory().RootTransform.Get();
	Bullet* const projectile = aim != nullptr ? m_BulletPool->Acquire() : nullptr;
	if (projectile == nullptr)
	{
		return;
	}
	m_NextThrow = now + TIME_BETWEEN_THROWS;
	projectile->SetOwnerBrain(m_CachedHumanBrain.Get());
	projectile->SetWeaponID(m_ThrowableId);
	projectile->SetWeaponLevel(m_ItemLevel);

	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(m_ThrowableId)));
	const float damage = LevelStats::GetThrownEffect(m_ThrowableId, m_CachedHumanBrain->Level(),
	                                                 static_cast<int>(item->m_DamageMax), rarity);
	if (auto* grenade = dynamic_cast<GrenadeBullet*>(projectile))
	{
		grenade->SetProperties(0.0f, 0.0f, damage, item->m_FalloffMin, item->m_FalloffMax, 0.0f, damage, 0.0f);
		ThrowGrenade(*grenade, aim->Position());
	}
	else if (auto* knife = dynamic_cast<ThrowingKnifeBullet*>(projectile))
	{
		constexpr float SPEED = 20.0f;
		constexpr float RANGE = 500.0f;
		knife->SetProperties(SPEED, RANGE, damage, item->m_FalloffMin, item->m_FalloffMax, 0.0f, damage, 1.0f, 1.0f);
		ThrowKnife(*knife, aim->Position());
	}
}

float ObjectThrower3PV::SpeedFactor() const
{
	return m_CachedHumanBrain->HumanMemory().Status.IsInRagdoll ? SPEED_WHILE_LYING : 1.0f;
}

float ObjectThrower3PV::DistanceTo(const Vector3& inTarget) const
{
	return engine::Distance(inTarget, m_CachedHumanBrain->HumanMemory().RootTransform->Position());
}

void ObjectThrower3PV::ThrowGrenade(GrenadeBullet& outGrenade, const Vector3& inTarget) const
{
	const float speed = outGrenade.GetSuggestedImpulse(DistanceTo(inTarget)) * BOTS_GRENADE_SPEED * SpeedFactor();
	outGrenade.EnablePhysics(true);
	outGrenade.SetBulletPosition(m_CachedHumanBrain->HumanMemory().ChestTransform->Position(), engine::Quaternion());
	outGrenade.SetAutoExplode(BOTS_FUSE);
	outGrenade.ApplyImpulse(inTarget, speed, true);
	outGrenade.Activate();
	outGrenade.DeactivateSafetyLock();
}

void ObjectThrower3PV::ThrowKnife(ThrowingKnifeBullet& outKnife, const Vector3& inTarget) const
{
	const HumanMemory& memory = m_CachedHumanBrain->HumanMemory();
	const Vector3 start = memory.ChestTransform->Position();
	const float speed = outKnife.GetSuggestedImpulseMultiplied(DistanceTo(inTarget)) * SpeedFactor();
	outKnife.Throw(start, memory.RootTransform->Rotation(),
	               BallisticUtilities::BallisticVelocity(start, inTarget, speed));
}
