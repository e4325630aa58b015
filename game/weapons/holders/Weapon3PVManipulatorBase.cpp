#include "game/weapons/holders/Weapon3PVManipulatorBase.h"

#include "engine/core/ComponentType.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/characters/records/BasicBrain.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

using engine::Vector3;

namespace Fetchwell::AssetLoading::AssetLoaders
{

namespace
{
const engine::Registration<Weapon3PVManipulatorBaked> BAKED_MANIPULATOR("Weapon3PVManipulatorBaked");
constexpr auto STANDART_FIRE = ShooterComponent3PV::FireMode::Standart;
} // namespace

void Weapon3PVManipulatorBase::SetOwner(BasicBrain* inBrain, engine::CharacterController* inBody)
{
	m_Brain = inBrain;
	m_CharacterController = inBody;
}

void Weapon3PVManipulatorBase::BeginFire(engine::SceneObject* inTarget)
{
	if (m_CurrentShooter && m_IsWeaponLinked && inTarget != nullptr)
	{
		m_CurrentShooter->BeginFire(*inTarget, STANDART_FIRE);
	}
}

void Weapon3PVManipulatorBase::BeginFire(const Vector3& inTarget)
{
	if (m_CurrentShooter && m_IsWeaponLinked && inTarget != Vector3::Zero())
	{
		m_CurrentShooter->BeginFire(Position(inTarget), STANDART_FIRE);
	}
}

void Weapon3PVManipulatorBase::StopFire()
{
	if (m_CurrentShooter)
	{
		m_CurrentShooter->StopFire(STANDART_FIRE);
	}
}

void Weapon3PVManipulatorBase::UpdateTargetPosition(const Vector3& inTarget)
{
	if (m_CurrentShooter && m_IsWeaponLinked && inTarget != Vector3::Zero())
	{
		m_CurrentShooter->SetTarget(Position(inTarget));
	}
}

void Weapon3PVManipulatorBase::SetTargetTransform(engine::SceneObject* inTarget)
{
	const bool isClient = !NetworkingUtilities::HasAuthority();
	if (isClient && m_TargetTransform == inTarget)
	{
		return;
	}
	m_TargetTransform = inTarget;
	if (!m_CurrentShooter)
	{
		return;
	}
	if (!isClient && m_CurrentShooter->Target() != nullptr)
	{
		// The target keeps its position history, because a bot's aim lags behind.
		Position& target = *m_CurrentShooter->Target();
		target.UseAimLatency = true;
		target.Set(inTarget, false);
		return;
	}
	Position target = inTarget != nullptr ? Position(*inTarget) : Position();
	target.UseAimLatency = !isClient;
	m_CurrentShooter->SetTarget(target);
}

bool Weapon3PVManipulatorBase::IsFiring() const
{
	return m_CurrentShooter && m_CurrentShooter->IsFiring();
}

bool Weapon3PVManipulatorBase::CanShoot() const
{
	return m_CurrentShooter && m_CurrentShooter->CanShoot();
}

bool Weapon3PVManipulatorBase::CanReload() const
{
	return m_CurrentShooter && m_CurrentShooter->CanReload();
}

bool Weapon3PVManipulatorBase::IsReloading() const
{
	return m_CurrentShooter && m_CurrentShooter->IsReloading();
}

bool Weapon3PVManipulatorBase::IsMagazineLow() const
{
	return m_CurrentShooter && m_CurrentShooter->IsMagazineLow();
}

void Weapon3PVManipulatorBaked::HandleCreated()
{
	const auto* brain = GetComponent<BaseBrain_Component>();
	SetOwner(brain != nullptr ? brain->GetBrain() : nullptr, GetComponent<engine::CharacterController>());
	m_IsWeaponLinked = true;
	m_CurrentShooter = GetComponent<ShooterBase3PV>();
}

} // namespace Fetchwell::AssetLoading::AssetLoaders
