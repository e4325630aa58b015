#include "game/net/entities/combat/ProjectileStateBase.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/net/schema/tokens/ProjectileStateToken.h"
#include "game/weapons/bullets/Bullet.h"

using engine::Vector3;

namespace
{

constexpr float MIRROR_RANGE = 500.0f;
constexpr float MIRROR_FALLOFF = 999.0f;
constexpr float FARTHEST_DRIFT = 2.0f;
// Fraction of the distance to the owner's position that each update covers.
constexpr float CORRECTION_FRACTION = 0.1f;
// A copy that waits for its hit to be confirmed has missed if the owner's projectile differs by more than this.
constexpr float MIN_SAME_ROTATION = 0.9f;
constexpr float SAME_PLACE = 1.0f;

} // namespace

void ProjectileStateBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Bullet", &ProjectileStateBase::m_Bullet);
}

void ProjectileStateBase::HandleCreated()
{
	if (engine::Network::IsRunning())
	{
		RegisterEvents();
		return;
	}
	// Without a network it is an ordinary projectile.
	SetEnabled(false);
	Holder().RemoveComponent(Entity());
	Holder().RemoveComponent(*this);
}

void ProjectileStateBase::RegisterEvents()
{
	m_Bullet->OnActivated.Add(this, &ProjectileStateBase::HandleActivated);
	m_Bullet->OnDeactivated.Add(this, &ProjectileStateBase::HandleDeactivated);
	m_Bullet->OnBulletHit.Add(this, &ProjectileStateBase::HandleBulletHit);
	if (m_Bullet->IsActivated())
	{
		HandleActivated(*m_Bullet);
	}
}

// --- The owner ---

void ProjectileStateBase::HandleActivated(PooledComponentBase&)
{
	if (!m_IsOwner)
	{
		return;
	}
	// A projectile that was created for this throw is attached already, but without a token.
	if (Entity().IsAttached() && Entity().AttachToken() == nullptr)
	{
		Entity().Detach();
	}
	if (!Entity().IsAttached())
	{
		Entity().Attach(GetProjectileStateToken());
	}
}

void ProjectileStateBase::HandleDeactivated(PooledComponentBase&)
{
	if (Entity().IsOwner())
	{
		Entity().Detach();
	}
}

void ProjectileStateBase::HandleBulletHit(Bullet&, const DestructionDefs::RaycastHit*, bool)
{
	if (Entity().IsOwner())
	{
		State()->SetHit(true);
	}
}

void ProjectileStateBase::SimulateOwner()
{
	State()->SetPosition(Holder().Position());
	State()->SetRotation(Holder().Rotation());
	State()->SetSpeed(m_Bullet->Properties().Speed);
	if (const auto* body = GetComponent<engine::RigidBody>())
	{
		State()->SetVelocity(body->Velocity());
	}
}

engine::TokenHandle ProjectileStateBase::MakeToken(const Vector3& inVelocity) const
{
	const engine::NetEntity* owner = NetworkingEventSupport::GetNetEntityFromBrain(m_Bullet->OwnerBrain());
	if (owner == nullptr)
	{
		return nullptr;
	}
	const BulletProperties& properties = m_Bullet->Properties();
	return std::make_shared<GrenadeProjectileStateToken>(owner, properties.SecondaryDamage, properties.SecondaryForce,
	                                                     Holder().Position(), Holder().Rotation(), inVelocity,
	                                                     m_Bullet->WeaponID());
}

// --- The other peers ---

void ProjectileStateBase::Attached()
{
	m_IsOwner = Entity().IsOwner();
	if (m_IsOwner)
	{
		State()->SetHit(false);
		return;
	}
	m_Bullet->IsNonOwnerAndSynchronized = true;
	m_Bullet->SetBulletProperties(
	    {.Speed = State()->Speed(), .MaxDistance = MIRROR_RANGE, .FalloffDistanceMax = MIRROR_FALLOFF});
	m_Bullet->SetBulletPosition(State()->Position(), State()->Rotation());
	m_Bullet->Activate();
	State()->AddCallback("Position", this, &ProjectileStateBase::OnPositionChanged_NonOwner);
	State()->AddCallback("Hit", this, &ProjectileStateBase::OnHitChanged_NonOwner);
}

void ProjectileStateBase::Detached()
{
	m_Bullet->IsNonOwnerAndSynchronized = false;
	if (!m_IsOwner)
	{
		m_Bullet->Deactivate(false);
	}
}

void ProjectileStateBase::OnPositionChanged_NonOwner()
{
	if (m_Bullet->WaitingForSynchronizedHit)
	{
		CheckWaitingHit();
	}
	if (!State()->Hit())
	{
		SetPosition();
	}
}

void ProjectileStateBase::CheckWaitingHit()
{
	const bool isElsewhere =
	    engine::Dot(Holder().Rotation(), State()->Rotation()) < MIN_SAME_ROTATION || IsOffBy(SAME_PLACE);
	if (isElsewhere)
	{
		m_Bullet->WaitingForSynchronizedHit = false;
		m_Bullet->IsSynchronizedHit = false;
	}
}

void ProjectileStateBase::OnHitChanged_NonOwner()
{
	if (!State()->Hit())
	{
		return;
	}
	m_Bullet->WaitingForSynchronizedHit = false;
	m_Bullet->IsSynchronizedHit = true;
	TakeOwner(false);
	SetPosition();
}

bool ProjectileStateBase::IsOffBy(float inDistance) const
{
	return (Holder().Position() - State()->Position()).SquaredLength() > inDistance * inDistance;
}

void ProjectileStateBase::SetPosition()
{
	if (IsOffBy(FARTHEST_DRIFT))
	{
		Holder().SetPose(State()->Position(), State()->Rotation());
	}
}

void ProjectileStateBase::FollowVelocity()
{
	const Vector3 position = State()->Position();
	if (position != Vector3::Zero())
	{
		Holder().SetPosition(engine::Lerp(Holder().Position(), position, CORRECTION_FRACTION));
	}
	auto* body = GetComponent<engine::RigidBody>();
	if (State()->Velocity() != Vector3::Zero() && body != nullptr && !body->IsKinematic())
	{
		body->SetVelocity(State()->Velocity());
	}
}

void ProjectileStateBase::TakePhysics(const GrenadeProjectileStateToken& inToken)
{
	Holder().SetPose(inToken.Position, inToken.Rotation);
	if (auto* body = GetComponent<engine::RigidBody>())
	{
		body->SetVelocity(inToken.Velocity);
	}
}

void ProjectileStateBase::TakeOwner(bool inMustHaveOne)
{
	const auto* token = dynamic_cast<const ProjectileStateToken*>(Entity().AttachToken().get());
	if (token == nullptr || !token->ContainsOwner)
	{
		return;
	}
	BasicBrain* brain = NetworkingEventSupport::GetBrainFromNetEntity(token->Owner.Get());
	// Late joiners receive knives before they have built the bodies of the throwers.
	const bool hasBody = NetworkingEventSupport::GetSceneObjectFromNetEntity(token->Owner.Get()) != nullptr;
	if (brain == nullptr && hasBody && inMustHaveOne)
	{
		engine::Log::Error("CANNOT GET BRAIN FROM NET ENTITY!");
	}
	m_Bullet->SetOwnerBrain(brain);
}
