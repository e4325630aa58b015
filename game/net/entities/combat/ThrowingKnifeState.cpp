#include "game/net/entities/combat/ThrowingKnifeState.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/Hitbox.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/net/entities/combat/NetBody.h"
#include "game/net/entities/player/RewindLimit.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/tokens/ProjectileStateToken.h"
#include "game/weapons/bullets/ThrowingKnifeBullet.h"
#include "game/weapons/bullets/ThrowingKnifeManager.h"
#include "game/weapons/explosives/BallisticUtilities.h"

#include <algorithm>

using engine::Vector3;
using SoundParticleTable::Material;

namespace
{

const engine::Registration<ThrowingKnifeState> KNIFE_STATE_REGISTRATION("ThrowingKnifeState");

constexpr float FARTHEST_KNIFE_DRIFT = 4.0f;
constexpr float KNIFE_RANGE = 500.0f;
// A ray reaches a little beyond the next point, so that no wall fits in between.
constexpr float REACH_BEYOND_POINT = 1.07f;
// Metres between a reported hit and the knife's trajectory.
constexpr float FARTHEST_FROM_FLIGHT = 1.0f;
// Metres between a reported hit and the target's hitboxes. Clients draw bodies some centimetres off, and runners
// between two frames.
constexpr float FARTHEST_FROM_BODY = 0.4f;
// Metres between a reported hit on the head and its centre. With a delay of 300 ms, honest ones are 0.13 off.
constexpr float FARTHEST_FROM_HEAD = 0.3f;
// Seconds by which the report of a hit may be late, beyond the time of flight. Otherwise cheaters could use knives as
// traps.
constexpr double MAX_REPORT_DELAY = 2.0;
// In metres per second. Players throw at 23 to 27.
constexpr float FASTEST_THROW = 30.0f;

// Because of the latency, a runner is elsewhere on this peer than where the thrower has hit them.
Vector3 PlaceOnPart(const BodyPartStatus& inPart, const Vector3& inHit)
{
	// The parts of other players don't crouch, but the bones of their model do.
	auto* model = inPart.Holder().Root().GetComponentInChildren<RagdollController>();
	const engine::SceneObject* bone = model != nullptr ? model->GetBoneTransform(inPart.BoneType()) : nullptr;
	const auto* box = (bone != nullptr ? *bone : inPart.Holder()).GetComponent<engine::Hitbox>();
	return box != nullptr ? box->FindNearest(inHit) : inHit;
}

bool HasWallBetween(const Vector3& inOne, const Vector3& inOther)
{
	const Vector3 way = inOther - inOne;
	return way != Vector3::Zero() && engine::PhysicsWorld::Raycast({inOne, way}, way.Length(), Physics::StaticObjects);
}

} // namespace

ThrowingKnifeBullet& ThrowingKnifeState::Knife() const
{
	return static_cast<ThrowingKnifeBullet&>(*m_Bullet);
}

void ThrowingKnifeState::RegisterEvents()
{
	ProjectileStateBase::RegisterEvents();
	Knife().OnKnifeHit.Add(this, &ThrowingKnifeState::HandleKnifeHit);
}

engine::TokenHandle ThrowingKnifeState::GetProjectileStateToken() const
{
	return MakeToken(Knife().Velocity());
}

// --- The throw ---

void ThrowingKnifeState::Attached()
{
	Knife().SetIsOwner(Entity().IsOwner());
	ProjectileStateBase::Attached();
	const auto* token = dynamic_cast<const GrenadeProjectileStateToken*>(Entity().AttachToken().get());
	if (token == nullptr)
	{
		return;
	}
	CheckStart(*token);
	if (!m_IsOwner)
	{
		TakeOwner(true);
		Knife().SetWeaponID(token->BulletWeaponID);
		SetKnifeProperties();
		Knife().SetVelocity(token->Velocity);
		TakePhysics(*token);
		Knife().AddRelativeTorque();
	}
}

void ThrowingKnifeState::Detached()
{
	m_MessageSent = false;
	m_HasDealtDamage = false;
	m_IsValidStartPosition = false;
	m_IsOriginVisible = false;
	m_EarlyHit = nullptr;
	ProjectileStateBase::Detached();
}

void ThrowingKnifeState::CheckStart(const GrenadeProjectileStateToken& inToken)
{
	m_OwnerRootTransform = NetworkingEventSupport::GetSceneObjectFromNetEntity(inToken.Owner.Get());
	if (!m_OwnerRootTransform)
	{
		return;
	}
	m_StartPosition = inToken.Position;
	m_StartVelocity = inToken.Velocity;
	if (m_IsOwner || !NetworkingUtilities::IsServer())
	{
		return;
	}
	m_ThrownAt = engine::Time::Now();
	m_IsValidStartPosition = IsPlausibleThrow(inToken);
	if (m_IsValidStartPosition)
	{
		StartTask(WaitUntilStartIsVisible());
	}
	const auto* data = m_OwnerRootTransform->GetComponent<HumanData>();
	if (m_IsValidStartPosition && data != nullptr)
	{
		Knife().SetWeaponLevel(
		    data->InventoryItemLevels()[static_cast<std::size_t>(ClassBuild::LevelIndices::Throwable)]);
	}
}

// On the server: whether a client can have thrown this knife.
bool ThrowingKnifeState::IsPlausibleThrow(const GrenadeProjectileStateToken& inToken) const
{
	const engine::NetEntity* thrower = inToken.Owner.Get();
	const bool isItsOwnThrower =
	    thrower->Controller() != nullptr && thrower->Controller() == Entity().OwningConnection();
	if (!isItsOwnThrower || inToken.BulletWeaponID != WeaponDefs::WeaponID::ThrowingKnife ||
	    inToken.Velocity.Length() > FASTEST_THROW)
	{
		return false;
	}
	ThrowingKnifeManager* manager = ThrowingKnifeManager::Instance();
	const float distance = engine::Distance(inToken.Position, m_OwnerRootTransform->Position());
	const auto* status = m_OwnerRootTransform->GetComponent<HumanStatus>();
	return status != nullptr && !status->IsDeath() && distance < MaxDistanceDiff && manager != nullptr &&
	       manager->CanThrow(*thrower) && ConsumeKnife();
}

engine::Task ThrowingKnifeState::WaitUntilStartIsVisible()
{
	const double end = engine::Time::Now() + NetStateUtils::MAX_BODY_DELAY;
	while (m_OwnerRootTransform && !m_IsOriginVisible && engine::Time::Now() <= end)
	{
		const auto* thrower = m_OwnerRootTransform->GetComponent<PlayerGameData>();
		m_IsOriginVisible = thrower != nullptr && NetStateUtils::IsShotOriginVisible(*thrower, m_StartPosition);
		if (m_IsOriginVisible && m_EarlyHit)
		{
			ServerDealDamage(*m_EarlyHit);
		}
		co_await engine::NextFrame();
	}
}

// Takes a knife from the thrower's inventory. Returns false if there is none left.
bool ThrowingKnifeState::ConsumeKnife() const
{
	const auto* data = m_OwnerRootTransform->GetComponent<PlayerData>();
	const std::shared_ptr<WeaponItem> knives =
	    data != nullptr && data->CharacterInventory() != nullptr
	        ? data->CharacterInventory()->GetWeapon(WeaponDefs::WeaponID::ThrowingKnife, false)
	        : nullptr;
	if (knives == nullptr || knives->AmmoCount() < 1)
	{
		return false;
	}
	knives->ConsumeThrowable();
	return true;
}

void ThrowingKnifeState::SetKnifeProperties()
{
	const auto description = ItemFactory::Weapons::GetWeaponDescription(Knife().WeaponID());
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(Knife().WeaponID())));
	const auto damage = [&](float inBase) {
		return LevelStats::GetWeaponDmg(Knife().WeaponLevel(), static_cast<int>(inBase), rarity);
	};
	Knife().SetBulletProperties({.Speed = State()->Speed(),
	                             .MaxDistance = KNIFE_RANGE,
	                             .DamageMax = damage(description->m_DamageMax),
	                             .DamageMin = damage(description->m_DamageMin),
	                             .FalloffDistanceMin = description->m_FalloffMin,
	                             .FalloffDistanceMax = description->m_FalloffMax,
	                             .CriticalDamageMultiplier = description->m_HeadshotMult});
}

void ThrowingKnifeState::OnPositionChanged_NonOwner()
{
	ProjectileStateBase::OnPositionChanged_NonOwner();
	FollowVelocity();
}

void ThrowingKnifeState::SetPosition()
{
	if (IsOffBy(FARTHEST_KNIFE_DRIFT))
	{
		Holder().SetPosition(State()->Position());
	}
}

// --- The hit ---

void ThrowingKnifeState::HandleKnifeHit(const KnifeHitInfo& inHit)
{
	// All copies, this one included, stick when the event arrives, which raises OnKnifeHit again.
	if (!Entity().IsOwner() || std::exchange(m_MessageSent, true))
	{
		return;
	}
	const auto material = static_cast<int>(inHit.m_Material);
	if (!inHit.m_TargetTransform)
	{
		const auto event = Player_ThrowingKnifeStaticHitEvent::Create(engine::EventTargets::Everyone);
		event->SetKnife(&Entity());
		event->SetPosition(inHit.m_HitPoint);
		event->SetMaterial(material);
		engine::Network::Send(event);
		return;
	}
	const auto event = Player_ThrowingKnifeDynamicHitEvent::Create(engine::EventTargets::Everyone);
	event->SetKnife(&Entity());
	event->SetPosition(inHit.m_HitPoint);
	event->SetTarget(NetworkingEventSupport::GetNetEntityFromTransform(inHit.m_TargetTransform.Get()));
	event->SetMaterial(material);
	event->SetBoneType(static_cast<int>(inHit.m_BoneType));
	engine::Network::Send(event);
}

void ThrowingKnifeState::Stick(const Vector3& inPosition, int inMaterial)
{
	Knife().StickKnife(inPosition, true);
	Knife().CreateParticle(static_cast<Material>(inMaterial), inPosition);
}

void ThrowingKnifeState::HandleStaticHitEvent(Player_ThrowingKnifeStaticHitEvent& inEvent)
{
	Stick(inEvent.Position(), inEvent.Material());
}

void ThrowingKnifeState::HandleDynamicHitEvent(Player_ThrowingKnifeDynamicHitEvent& inEvent)
{
	const engine::SceneObject* body = NetworkingEventSupport::GetSceneObjectFromNetEntity(inEvent.Target().Get());
	auto* status = body != nullptr ? body->GetComponent<ObjectStatus>() : nullptr;
	const auto* human = dynamic_cast<const HumanStatus*>(status);
	const BodyPartStatus* part =
	    human != nullptr ? human->GetChildBodyBone(static_cast<engine::BodyBone>(inEvent.BoneType())) : nullptr;
	Stick(part != nullptr && !m_IsOwner ? PlaceOnPart(*part, inEvent.Position()) : inEvent.Position(),
	      inEvent.Material());
	if (status != nullptr)
	{
		ServerCheckHit(*status, inEvent);
	}
	// The player who was hit would see the knife from inside their own head.
	const PlayerData* self = PlayerData::CurrentClient();
	const bool isInSelf = self != nullptr && &self->Holder() == body;
	if (part != nullptr && !isInSelf)
	{
		Knife().PseudoLink(&part->Holder());
	}
	else
	{
		Knife().DeactivateRenderers();
	}
}

void ThrowingKnifeState::ServerCheckHit(ObjectStatus& outStatus, const Player_ThrowingKnifeDynamicHitEvent& inEvent)
{
	// A knife hits only once, however often its thrower reports it.
	if (!NetworkingUtilities::IsServer() || std::exchange(m_HasDealtDamage, true))
	{
		return;
	}
	m_HitPosition = inEvent.Position();
	m_HitBone = static_cast<engine::BodyBone>(inEvent.BoneType());
	const bool isBelievable =
	    m_IsOwner || (m_IsValidStartPosition && PassesPosition(m_HitPosition) &&
	                  engine::Distance(outStatus.Holder().Position(), m_HitPosition) < MaxDistanceDiff &&
	                  WasAtPosition(outStatus, m_HitPosition) &&
	                  IsCurveClear(m_HitPosition, engine::Distance(m_StartPosition, m_HitPosition)));
	if (!m_IsOwner && m_HitBone == engine::BodyBone::Head && !WasHeadAt(outStatus, m_HitPosition))
	{
		m_HitBone = engine::BodyBone::Chest;
	}
	if (isBelievable && (m_IsOwner || m_IsOriginVisible))
	{
		ServerDealDamage(outStatus);
	}
	else if (isBelievable)
	{
		// The thrower can hit a target right behind a corner before their body on the server can see it.
		m_EarlyHit = outStatus;
	}
}

void ThrowingKnifeState::ServerDealDamage(ObjectStatus& outStatus)
{
	// The thrower has hit the target where they saw it. The effects of the hit belong where it is now; the current
	// frame is not recorded yet.
	const auto* boxes = outStatus.GetComponent<engine::HitboxBody>();
	const std::optional<Vector3> onBody =
	    boxes != nullptr ? engine::HitboxHistory::FindNearest(*boxes, m_HitPosition, engine::Network::ServerFrame() - 1)
	                     : std::nullopt;
	Knife().ApplyDamage(outStatus, onBody.value_or(m_HitPosition), m_HitBone,
	                    engine::Distance(m_StartPosition, m_HitPosition), m_OwnerRootTransform.Get());
}

// Lag compensation: whether the thrower can have seen a part of the target at that position, with no wall between.
bool ThrowingKnifeState::WasAtPosition(const ObjectStatus& inTarget, const Vector3& inPlace) const
{
	const auto* boxes = inTarget.GetComponent<engine::HitboxBody>();
	if (boxes == nullptr)
	{
		// Sentry guns and mines don't move.
		const auto* collider = inTarget.GetComponentInChildren<engine::BoxCollider>();
		return !HasWallBetween(inPlace, collider != nullptr ? collider->Holder().TransformPoint(collider->Center())
		                                                    : inTarget.Holder().Position());
	}
	const int oldest = OldestSeenFrame();
	for (int frame = engine::Network::ServerFrame(); frame >= oldest; --frame)
	{
		const std::optional<Vector3> part = engine::HitboxHistory::FindNearest(*boxes, inPlace, frame);
		if (part && engine::Distance(*part, inPlace) < FARTHEST_FROM_BODY && !HasWallBetween(inPlace, *part))
		{
			return true;
		}
	}
	return false;
}

// Whether the thrower can have seen the target's head there. Otherwise every hit could be reported as a headshot.
bool ThrowingKnifeState::WasHeadAt(const ObjectStatus& inTarget, const Vector3& inPlace) const
{
	const auto* boxes = inTarget.GetComponent<engine::HitboxBody>();
	const int oldest = OldestSeenFrame();
	for (int frame = engine::Network::ServerFrame(); boxes != nullptr && frame >= oldest; --frame)
	{
		const std::optional<Vector3> head =
		    engine::HitboxHistory::FindPosition(*boxes, engine::Hitbox::BodyPart::Head, frame);
		if (head && engine::Distance(*head, inPlace) < FARTHEST_FROM_HEAD)
		{
			return true;
		}
	}
	return false;
}

// The oldest frame that the thrower can have seen when the knife hit.
int ThrowingKnifeState::OldestSeenFrame() const
{
	const engine::Connection* client = Entity().OwningConnection();
	return OldestRewindFrame(FrameSource::Shot, client != nullptr ? client->Ping() : 0.0);
}

// Whether the knife's trajectory passes that position, and not too long ago.
bool ThrowingKnifeState::PassesPosition(const Vector3& inPlace) const
{
	constexpr int STEPS = 4; // iterations towards the time of closest approach
	const Vector3 way = inPlace - m_StartPosition;
	Vector3 fall;
	float time = 0.0f;
	for (int i = 0; i < STEPS; ++i)
	{
		time = std::max(engine::Dot(way - fall, m_StartVelocity) / m_StartVelocity.SquaredLength(), 0.0f);
		fall = engine::PhysicsWorld::GRAVITY * (0.5f * time * time);
	}
	return engine::Distance(way, m_StartVelocity * time + fall) < FARTHEST_FROM_FLIGHT &&
	       engine::Time::Now() < m_ThrownAt + time + MAX_REPORT_DELAY;
}

// Whether no wall blocks the arc from the start to there.
bool ThrowingKnifeState::IsCurveClear(const Vector3& inEnd, float inDistance) const
{
	const float speed = Knife().GetSuggestedImpulseMultiplied(inDistance);
	const float step = Knife().GetRaySize();
	const std::vector<Vector3> points =
	    BallisticUtilities::GetPointsOnCurve(m_StartPosition, inEnd, inDistance / step, speed);
	for (std::size_t i = 0; i + 1 < points.size(); ++i)
	{
		const Vector3 way = points[i + 1] - points[i];
		const auto hit =
		    engine::PhysicsWorld::Raycast({points[i], way}, way.Length() * REACH_BEYOND_POINT, Physics::StaticObjects);
		if (hit && engine::Distance(m_StartPosition, hit->Point) < inDistance)
		{
			return false;
		}
	}
	return true;
}
