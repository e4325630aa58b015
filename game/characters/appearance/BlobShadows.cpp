#include "game/characters/appearance/BlobShadows.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Renderer.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"

using engine::Vector3;

namespace
{

const engine::Registration<ShadowSwitcher> SHADOW_SWITCHER_REGISTRATION("ShadowSwitcher");
const engine::Registration<PlayerShadowManager> PLAYER_SHADOW_MANAGER_REGISTRATION("PlayerShadowManager");

constexpr float RAGDOLL_RAY = 2.0f;
constexpr float JUMP_RAY = 7.0f;
constexpr Vector3 ABOVE_GROUND{0.0f, 0.1f, 0.0f};

constexpr float PLAYER_ABOVE_GROUND = 0.05f;
constexpr double SECONDS_UNSEEN = 2.0;

} // namespace

void ShadowSwitcher::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ObjectStatus", &ShadowSwitcher::m_ObjectStatus);
	outType.Field("m_BlobShadow", &ShadowSwitcher::m_BlobShadow);
	outType.Field("m_RagdollTransform", &ShadowSwitcher::m_RagdollTransform);
}

// A model may be attached to its character only after it was created.
void ShadowSwitcher::HandleStarted()
{
	m_OriginalTransformLocalPosition = m_BlobShadow ? m_BlobShadow->LocalPosition() : Vector3();
	m_ObjectStatus = m_ObjectStatus ? m_ObjectStatus.Get() : GetComponentInParents<ObjectStatus>();
	if (m_ObjectStatus && !NetworkingUtilities::IsServer())
	{
		m_ObjectStatus->OnReset.Add(this, &ShadowSwitcher::HandleRevival);
		m_ObjectStatus->OnDestruction.Add(this, &ShadowSwitcher::HandleDestruction);
	}
}

void ShadowSwitcher::HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	if (!m_BlobShadow || !m_RagdollTransform)
	{
		engine::Log::InternalError("m_BlobShadow or m_RagdollTransform is not set on " + Holder().Name());
		return;
	}
	m_IsDead = true;
}

void ShadowSwitcher::HandleRevival()
{
	m_IsDead = false;
	if (m_BlobShadow)
	{
		m_BlobShadow->SetLocalPosition(m_OriginalTransformLocalPosition);
	}
}

void ShadowSwitcher::HandleLateUpdate()
{
	if (!m_BlobShadow || !m_RagdollTransform || !m_ObjectStatus || NetworkingUtilities::IsServer())
	{
		return;
	}
	if (!m_IsDead)
	{
		LowerToGround();
	}
	else if (const auto hit = engine::PhysicsWorld::Raycast({m_RagdollTransform->Position(), -Vector3::Up()},
	                                                        RAGDOLL_RAY, Physics::StaticObjects))
	{
		m_BlobShadow->SetPosition(hit->Point + ABOVE_GROUND);
	}
}

void ShadowSwitcher::LowerToGround()
{
	m_BlobShadow->SetLocalPosition(m_OriginalTransformLocalPosition);
	const Vector3 feet = m_BlobShadow->Position();
	if (const auto hit =
	        engine::PhysicsWorld::Raycast({feet + ABOVE_GROUND, -Vector3::Up()}, JUMP_RAY, Physics::StaticObjects))
	{
		m_BlobShadow->SetPosition({feet.X, hit->Point.Y + m_OriginalTransformLocalPosition.Y, feet.Z});
	}
}

// --- PlayerShadowManager ---

void PlayerShadowManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_blobShadow", &PlayerShadowManager::m_blobShadow);
	outType.Field("m_projectorShadow", &PlayerShadowManager::m_projectorShadow);
}

void PlayerShadowManager::HandleCreated()
{
	if (m_projectorShadow)
	{
		m_projectorShadow->SetActive(false);
	}
	m_currentShadow = m_blobShadow;
	m_Player = Holder().Parent();
	m_timeOutOfView = engine::Time::Now() + SECONDS_UNSEEN;
}

void PlayerShadowManager::HandleEnabled()
{
	if (auto* renderer = GetComponent<engine::Renderer>())
	{
		Listen(renderer->OnWillRender, &PlayerShadowManager::HandleWillRender);
	}
	StartTask(HideUnseen());
}

void PlayerShadowManager::HandleUpdate()
{
	if (!m_blobShadow || !m_blobShadow->IsActive() || !m_Player)
	{
		return;
	}
	const Vector3 player = m_Player->Position();
	if (const auto hit = engine::PhysicsWorld::Raycast({player + ABOVE_GROUND, -m_Player->Up()}, JUMP_RAY,
	                                                   ~Physics::Bit(Physics::Player)))
	{
		Holder().SetPosition({player.X, hit->Point.Y + PLAYER_ABOVE_GROUND, player.Z});
	}
}

void PlayerShadowManager::HandleWillRender()
{
	m_timeOutOfView = engine::Time::Now() + SECONDS_UNSEEN;
	m_currentShadow->SetActive(true);
}

engine::Task PlayerShadowManager::HideUnseen()
{
	while (true)
	{
		if (engine::Time::Now() >= m_timeOutOfView)
		{
			m_currentShadow->SetActive(false);
		}
		co_await engine::Seconds(1.0f);
	}
}
