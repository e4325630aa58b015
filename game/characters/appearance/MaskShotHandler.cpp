#include "game/characters/appearance/MaskShotHandler.h"

#include "engine/core/ComponentType.h"
#include "engine/net/NetEntity.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/appearance/MaskLoadedHandler.h"
#include "game/characters/health/DissolvingUtilities.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/models/IMaskLoader.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/core/scene/Extensions.h"
#include "game/net/schema/CombatEvents.h"

using engine::Vector3;

namespace
{

const engine::Registration<MaskShotHandler> MASK_SHOT_HANDLER_REGISTRATION("MaskShotHandler");

constexpr float MASK_IMPULSE = 6.0f;
constexpr float MASK_SPIN = 4.0f;
constexpr double HEAD_SHOT_SECONDS = 0.5;

} // namespace

void MaskShotHandler::HandleCreated()
{
	m_MaskLoader = GetComponent<IMaskLoader>();
}

void MaskShotHandler::HandleEnabled()
{
	if (m_MaskLoader)
	{
		Listen(m_MaskLoader->OnMaskLoaded, &MaskShotHandler::HandleMaskLoaded);
	}
}

void MaskShotHandler::HandleMaskLoaded(engine::SceneObject& inMask)
{
	m_MaskGO = inMask;
	m_MaskTransformParent = inMask.Parent();
	m_RigidBody = inMask.GetComponent<engine::RigidBody>();
	m_Collider = inMask.GetComponent<engine::Collider>();
	m_TailGO = MaskLoadedHandler::FindTail(Holder());
}

void MaskShotHandler::HandleDamageEvent(const Player_DamageEvent& inEvent)
{
	if (inEvent.IsHead())
	{
		ShootOff(inEvent.Source().Get());
	}
}

void MaskShotHandler::CheckHeadShot(const Player_DamageEvent& inEvent)
{
	m_WasHeadShot = inEvent.IsHead();
	m_Entity = inEvent.IsHead() ? inEvent.Source().Get() : nullptr;
	if (inEvent.IsHead())
	{
		StartTask(ForgetHeadShot());
	}
}

engine::Task MaskShotHandler::ForgetHeadShot()
{
	co_await engine::Seconds(HEAD_SHOT_SECONDS);
	ResetHeadShot();
}

void MaskShotHandler::HandleDeath()
{
	if (m_WasHeadShot)
	{
		ShootOff(m_Entity.Get());
	}
	ResetHeadShot();
}

void MaskShotHandler::ResetHeadShot()
{
	m_WasHeadShot = false;
	m_Entity = nullptr;
}

void MaskShotHandler::SwitchPhysics(bool inIsOn)
{
	if (m_RigidBody)
	{
		m_RigidBody->SetKinematic(!inIsOn);
	}
	if (m_Collider)
	{
		m_Collider->SetEnabled(inIsOn);
	}
}

void MaskShotHandler::ShootOff(const engine::NetEntity* inAttacker)
{
	if (!m_MaskGO || m_MaskGO->Parent() == nullptr || !m_MaskGO->IsActive())
	{
		return;
	}
	m_MaskGO->SetParent(nullptr);
	SwitchPhysics(true);
	Push(inAttacker);
	MaskLoadedHandler::ShowTail(m_TailGO.Get());
	StartTask(DissolvingUtilities::SendToSky(m_MaskGO, nullptr));
}

void MaskShotHandler::Push(const engine::NetEntity* inAttacker)
{
	const BasicBrain* attacker = NetworkingEventSupport::GetBrainFromNetEntity(inAttacker);
	const engine::SceneObject* root = attacker != nullptr ? attacker->Memory().RootTransform.Get() : nullptr;
	if (root == nullptr || !m_RigidBody)
	{
		return;
	}
	const Vector3 away = (Holder().Position() - root->Position()).Normalized();
	m_RigidBody->AddForce((away + Vector3::Up()).Normalized() * MASK_IMPULSE, engine::ForceMode::Impulse);
	m_RigidBody->AddTorque(away * MASK_SPIN, engine::ForceMode::Impulse);
}

void MaskShotHandler::Restart()
{
	if (!m_MaskGO)
	{
		return;
	}
	SwitchPhysics(false);
	const Vector3 scale = m_MaskGO->LocalScale();
	Extensions::LinkAndResetTransform(*m_MaskGO, m_MaskTransformParent.Get());
	m_MaskGO->SetLocalScale(scale);
	MaskLoadedHandler::HideTail(m_TailGO.Get());
}
